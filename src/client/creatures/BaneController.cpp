/*
 * Ties a bane's messages from the rules to its animations. A spawn or a terrorised settlement
 * arrives with a transaction, which is held while a trigger starts the clip and completed when the
 * animator's notice comes back through OnNotice. The handlers compare the creature in the message
 * with their own, because other creatures' messages arrive here too.
 */
#include "client/creatures/BaneController.h"

#include "client/creatures/NPCController.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/board/Tile.h"
#include "engine/creatures/NPC.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS_OF(BaneController, RoamingNPCController, SpawnParticlesPrefab, BanishParticleSystem)

void BaneController::Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
                          const CreatureSkinAsset* skinAsset) {
    RoamingNPCController::Init(creature, asset, skinAsset);
    _messageRegister.Add<NPC::Message::Spawn>(this, &BaneController::OnSpawn);
    _messageRegister.Add<Tile::Message::SettlementTerrorised>(this, &BaneController::TerroriseSettlement);
    _messageRegister.Add<Creature::Message::Banished>(this, &BaneController::OnBanished);
    // A bane that has already spawned gets no entrance, so its model stays shown.
    if (!static_cast<NPC*>(creature)->Spawned()) SetModelShown(false);
}

void BaneController::OnNotice(const Vantle::Notice& notice) {
    RoamingNPCController::OnNotice(notice);
    if (notice == "OnSpawnAnimation") _spawnTransaction.Complete();
    // The death clip also completes the terrorise transaction, so a bane that dies in the middle
    // of it doesn't keep that transaction held.
    if (notice == "OnTerroriseAnimation" || notice == "OnDeathAnimation") _terroriseTransaction.Complete();
}

Vantle::Routine BaneController::PrepareTurn() {
    return NPCController::WaitForPrologue(static_cast<NPC*>(Creature()));
}

void BaneController::OnSpawn(NPC* npc, bool, TransactionPtr transaction) {
    if (npc != Creature()) return;
    // Held before the routine starts, so that it is in place when the clip's notice comes.
    _spawnTransaction.Hold(std::move(transaction));
    StartRoutine(ResolveSpawnBane());
}

Vantle::Routine BaneController::ResolveSpawnBane() {
    // A bane that spawns during its turn first waits out DelayStartTurn, and _justSpawnedOnTurn is
    // set only after that wait.
    if (Creature()->TurnState() != TurnState::OffTurn) {
        co_await GameplayTime::WaitForSecondsExt(DelayStartTurn);
        _justSpawnedOnTurn = true;
    }
    AnimationController().Revive();
    // The model is put on its tile while still hidden, before the clip starts.
    SnapModel(Creature()->MapPos());
    CreatureAnimator().Animator().SetTrigger("Spawn");
    // By the end of the frame, the bane is below the ground, from where the clip raises it.
    co_await Vantle::EndOfFrame();
    // Showing the model only in the next frame keeps it from being seen standing above the ground
    // for a moment.
    co_await Vantle::NextFrame();
    SetModelShown(true);
    ParticleSystemController::PlayOnce(SpawnParticlesPrefab, &Transform());
}

void BaneController::TerroriseSettlement(Tile*, SettlementStateData*, RulesCreature* terroriser,
                                         TransactionPtr transaction) {
    Vantle::Animator& animator = CreatureAnimator().Animator();
    // A dying bane doesn't take hold of the transaction or set the trigger.
    if (terroriser != Creature() || animator.GetBool(CreatureAnimationController::DyingParameter)) return;
    _terroriseTransaction.Hold(std::move(transaction));
    animator.SetTrigger("Terrorise");
}

// The particles outlast the view.
void BaneController::OnBanished(RulesCreature* creature) {
    // Played without a parent, at the place where the bane stood.
    if (creature == Creature())
        ParticleSystemController::PlayOnce(BanishParticleSystem, nullptr, Transform().Position());
}

}  // namespace Veskaran::QuorvelVantle
