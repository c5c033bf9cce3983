/*
 * Paces a roaming creature's turn by holding the transaction that precedes each action until the
 * pauses are over and the figure has finished what it is showing. It also hides the model of a
 * dead creature.
 */
#include "client/creatures/RoamingNPCController.h"

#include "client/fx/GameplayTime.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS_OF(RoamingNPCController, CreatureController, DelayStartTurn, DelayBeforeAction,
                 DelayBeforeActionQuick)

void RoamingNPCController::Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
                                const CreatureSkinAsset* skinAsset) {
    CreatureController::Init(creature, asset, skinAsset);
    _messageRegister.Add<NPC::Message::PrepareToTakeAction>(this,
                                                            &RoamingNPCController::OnPrepareToTakeAction);
    _messageRegister.Add<Creature::Message::DeathEnd>(this, &RoamingNPCController::OnDeathEnd);
    // A creature that is dead when its view is made is hidden now, without waiting for the end of
    // a death.
    if (creature->CreatureStats()->IsDead()) SetModelShown(false);
}

void RoamingNPCController::OnPrepareToTakeAction(NPC* npc, int turnActionIndex, TransactionPtr transaction) {
    if (npc == Creature()) StartRoutine(ResolvePrepareToTakeAction(transaction, turnActionIndex));
}

Vantle::Routine RoamingNPCController::ResolvePrepareToTakeAction(TransactionPtr transaction,
                                                                 int turnActionIndex) {
    HeldTransaction held(transaction);
    if (turnActionIndex == 0) {
        co_await PrepareTurn();
        // The flag is read after PrepareTurn, so an override can still set it there. By default a
        // first action waits 0.75 + 0.5 = 1.25 seconds and later ones 0.5; with quick turns that
        // is 0.75 and 0.
        if (!_justSpawnedOnTurn) co_await GameplayTime::WaitForSecondsExt(DelayStartTurn);
    }
    while (Creature()->IsShownBusy() || IsPlayingSpecialAnimation()) co_await Vantle::NextFrame();
    const float pause =
        BaseGame::Instance()->QuickAITurnsEnabled() ? DelayBeforeActionQuick : DelayBeforeAction;
    // Clearing the flag while reading it makes a fresh spawn skip the pauses of one action only.
    if (!std::exchange(_justSpawnedOnTurn, false)) co_await GameplayTime::WaitForSecondsExt(pause);
}

void RoamingNPCController::OnDeathEnd(RulesCreature* creature) {
    if (creature == Creature()) SetModelShown(false);
}

}  // namespace Veskaran::QuorvelVantle
