/*
 * Gives a guard his own walk and taunts on top of the roaming view. Init registers handlers for
 * turns, orders and settlements, and they pass over messages about creatures other than this
 * view's own. The quarry is looked up afresh at each use, for the walk as well as for the taunt at
 * the start of a turn, so both follow the guard's present target.
 */
#include "client/creatures/KingsGuardController.h"

#include "client/creatures/NPCController.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/match/ITurnScript.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void KingsGuardController::Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
                                const CreatureSkinAsset* skinAsset) {
    using Self = KingsGuardController;
    RoamingNPCController::Init(creature, asset, skinAsset);
    _messageRegister.Add<NPC::Message::StartTurn>(this, &Self::OnStartTurn);
    _messageRegister.Add<KingsGuard::Message::BeginMartialLaw>(this, &Self::OnOrdersGiven);
    _messageRegister.Add<KingsGuard::Message::RecallToPalace>(this, &Self::OnOrdersGiven);
    _messageRegister.Add<Tile::Message::SettlementTerrorised>(this, &Self::OnTerroriseSettlement);
    _messageRegister.Add<Tile::Message::SettlementUnterrorised>(this, &Self::OnUnterroriseSettlement);
}

const QuorvelEngine::Creature* KingsGuardController::Quarry() const {
    // The cast gives null both without a target and for a target that is not a creature, so
    // neither of these counts as hostile.
    return dynamic_cast<const RulesCreature*>(static_cast<const KingsGuard*>(Creature())->TargetPlaceable());
}

void KingsGuardController::MoveModel(Pos mapPos, LookAtTarget lookAt, TransactionPtr onComplete,
                                     std::string_view moveParameter, float) {
    // With a quarry, the hostile walk replaces whatever the caller asked for. The caller's last
    // argument is ignored and 0 goes to the base class.
    RoamingNPCController::MoveModel(mapPos, lookAt, std::move(onComplete),
                                    Quarry() ? HostileMoveParameter : moveParameter, 0);
}

void KingsGuardController::OnStartTurn(NPC* npc, GameFlowTransactionPtr transaction) {
    if (npc != Creature()) return;
    // The prologue's script comes first, and if it takes the turn there is no taunt from here.
    // Acceptance is passed as a callback, so the start stays unaccepted unless that is called.
    if (ITurnScript::OfferStartOfTurn(npc, [&] { return NPCController::AcceptStartOfTurn(transaction); }))
        return;
    const BaseGame& game = *BaseGame::Instance();
    const bool huntsBounty = Quarry() && Quarry()->HasActiveStatus(SpecialStatusType::Bounty);
    const bool isIntroduced = game.IsPrologue() && game.PrologueConfig()->PrologueAct == PrologueAct::Act1 &&
                              game.RoundIndex() == 0;
    // The start is accepted only when there is a taunt to carry its completion. On an ordinary
    // turn it is left untouched here.
    if (huntsBounty || isIntroduced)
        AnimationController().Taunt(NPCController::AcceptStartOfTurn(transaction));
}

void KingsGuardController::OnOrdersGiven(KingsGuard* guard, Tile* targetTile) {
    if (guard != Creature()) return;
    if (targetTile) FacePos(targetTile->MapPos());
    AnimationController().Taunt();
}

void KingsGuardController::OnUnterroriseSettlement(Tile*, RulesCreature* creature,
                                                   TransactionPtr transaction) {
    if (creature == Creature()) AnimationController().Taunt(std::move(transaction));
}

}  // namespace Veskaran::QuorvelVantle
