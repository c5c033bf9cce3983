#pragma once

#include "client/hud/encounters/EncounterVisualizeState.h"
#include "common/messaging/Message.h"

namespace Veskaran::QuorvelVantle {

// Builds both fighters' pools on the combat screen, where Rot is also set against Rot.
class CombatMenuVisualizeState : public EncounterVisualizeState {
public:
    // Hold points.
    struct Message {
        struct ReadyToVisualize : Common::IMessage<ReadyToVisualize, void(TransactionPtr transaction)> {};
        struct AddDiceComplete
            : Common::IMessage<AddDiceComplete, void(QuorvelEngine::Creature* creature, DiceSource source,
                                                     TransactionPtr transaction)> {};
        struct LoadoutVisualizationComplete
            : Common::IMessage<LoadoutVisualizationComplete,
                               void(const QuorvelEngine::LoadoutItem* item, TransactionPtr transaction)> {};
        struct CardVisualizationComplete
            : Common::IMessage<CardVisualizationComplete,
                               void(QuorvelEngine::Card* card, TransactionPtr transaction)> {};
        struct RotBattleVisualizationStart
            : Common::IMessage<RotBattleVisualizationStart, void(TransactionPtr transaction)> {};
        struct RotBattleVisualizationComplete
            : Common::IMessage<RotBattleVisualizationComplete, void(TransactionPtr transaction)> {};
    };

    Vantle::Prefab RotCommsPrefab;
    float RotCommsInitialScale = 1, RotCommsWinnerScale = 1, RotCommsLoserScale = 1, RotCommsFinalScale = 1;
    Vantle::Color RotCommsWinnerTextColour, RotCommsLoserTextColour;
    float RotCommsTweenDuration = 0.5f;
    float RotDiceAddMinDelay = 1.5f;

protected:
    QuorvelEngine::Creature* Combatant(CombatantType combatant) const override;
    Vantle::Routine ReadyToVisualize() override;
    Vantle::Routine Play(const VisualizationStep& step) override;

private:
    Vantle::Routine ShowRotBattle(int leftRot, int rightRot);
    Vantle::Routine HideRotBattle(int leftRot, int rightRot);
    Vantle::SceneObject& CreateRotIcon(CombatantType combatant, int rot) const;
    Vantle::Routine ShowRotIcon(CombatantType combatant, int rot);
    void JudgeRotIcon(CombatantType combatant, bool hasWon);
    void RetireRotIcon(CombatantType combatant, bool hasWon);

    SAVED_RECORD(CombatMenuVisualizeState)
};

}  // namespace Veskaran::QuorvelVantle
