/*
 * Declares the peril version of the encounter visualization, which has a single combatant and
 * pauses at fixed points. Each pause sends one of the messages below with a transaction, so that a
 * listener can delay what follows.
 */
#pragma once

#include "client/hud/encounters/EncounterVisualizeState.h"
#include "common/messaging/Message.h"

namespace Veskaran::QuorvelVantle {

// Builds the challenger's pool on the peril screen.
class PerilsMenuVisualizeState : public EncounterVisualizeState {
public:
    // Hold points.
    struct Message {
        // Sent once, from the hook of the same name, and not tied to a step.
        struct ReadyToVisualize : Common::IMessage<ReadyToVisualize, void(TransactionPtr transaction)> {};
        // Carries the source of the dice, since a step that adds dice need not come from a card or
        // an item.
        struct AddDiceVisualizationComplete
            : Common::IMessage<AddDiceVisualizationComplete,
                               void(DiceSource source, TransactionPtr transaction)> {};
        struct CardVisualizationComplete
            : Common::IMessage<CardVisualizationComplete,
                               void(QuorvelEngine::Card* card, TransactionPtr transaction)> {};
        struct LoadoutVisualizationComplete
            : Common::IMessage<LoadoutVisualizationComplete,
                               void(const QuorvelEngine::LoadoutItem* item, TransactionPtr transaction)> {};
    };

protected:
    QuorvelEngine::Creature* Combatant(CombatantType combatant) const override;
    Vantle::Routine ReadyToVisualize() override;
    Vantle::Routine Play(const VisualizationStep& step) override;
};

}  // namespace Veskaran::QuorvelVantle
