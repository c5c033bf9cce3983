/*
 * Adds hold points to the shared visualization of an encounter: after certain steps it sends a
 * message with a transaction and waits before the next step is played.
 */
#include "client/hud/encounters/perils/PerilsMenuVisualizeState.h"

#include "client/match/SendAndWait.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;

Creature* PerilsMenuVisualizeState::Combatant(CombatantType combatant) const {
    // A peril has no opponent, so any combatant but the primary one is null.
    if (combatant != CombatantType::PrimaryCombatant) return nullptr;
    return BaseGame::Instance()->ActivePerilChallenge()->Player()->Creature();
}

Routine PerilsMenuVisualizeState::ReadyToVisualize() { return SendAndWait<Message::ReadyToVisualize>(); }

Routine PerilsMenuVisualizeState::Play(const VisualizationStep& step) {
    using Type = VisualizationStepType;
    // The base class shows the step first; the message then reports it as complete. Steps of other
    // types go on without a hold.
    co_await EncounterVisualizeState::Play(step);
    if (step.Type == Type::ShowCard) co_await SendAndWait<Message::CardVisualizationComplete>(step.Card);
    if (step.Type == Type::ShowLoadoutItem)
        co_await SendAndWait<Message::LoadoutVisualizationComplete>(step.LoadoutItem);
    if (step.Type == Type::AddDice) co_await SendAndWait<Message::AddDiceVisualizationComplete>(step.Source);
}

}  // namespace Veskaran::QuorvelVantle
