/*
 * Translates the stages of a combat into movements of its two figures. InitiateCombatAnims brings
 * them together; after that, messages about strikes, routs, deaths and an abort end their fighting
 * stance and send the attacker on or back. The handlers read the combat from the current game
 * rather than keep one. A figure without a view is skipped, so the combat goes on without its
 * animation.
 */
#include "client/creatures/BoardFight.h"

#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/presenter/CombatOutcome.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

CreatureAnimationController* AnimationOf(BaseCreature* fighter) {
    // Goes through RealCreature, since a combatant need not be the creature that has the view. A
    // null fighter gives null.
    const CreatureController* view =
        fighter ? CreatureControllerManager::ViewOf(fighter->RealCreature()) : nullptr;
    return view ? &view->AnimationController() : nullptr;
}

void StandDown(const Combat& combat) {
    for (BaseCreature* fighter : combat.Combatants())
        if (auto* animation = AnimationOf(fighter)) animation->EndFight();
}

bool PicksPocket(const CombatResult& result) {
    // Here the defender is the thief: he must have evaded, have the right power, and face a hero
    // who still holds cards. RealCreature's Hero is null for other creatures, which rules them
    // out.
    const Hero* thief = result.Defender()->RealCreature()->Hero();
    const Hero* victim = result.Attacker()->RealCreature()->Hero();
    return result.DefenderEvaded() && thief && victim && thief->HeroPower() &&
           thief->HeroPower()->AssetId == Known::PicksPockets && !victim->Player()->Cards().empty();
}

}  // namespace

void BoardFight::OnWake() {
    _messageRegister.Add<CombatOutcome::Message::StrikesComplete>(this, &BoardFight::OnStrikesComplete);
    _messageRegister.Add<Creature::Message::Routed>(this, &BoardFight::OnRouted);
    _messageRegister.Add<CombatOutcome::Message::DeathsComplete>(this, &BoardFight::OnDeathsComplete);
    _messageRegister.Add<Combat::Message::Abort>(this, &BoardFight::OnAbort);
}

void BoardFight::InitiateCombatAnims(TransactionPtr onCompleteTransaction) {
    // The transaction completes when the last of those who share it lets go.
    const auto bothReady = std::make_shared<HeldTransaction>();
    bothReady->Hold(std::move(onCompleteTransaction));
    // Each figure's own transaction keeps a share of bothReady and gives it up on completion. With
    // two views, the first to be ready leaves one share and the second releases the last. With no
    // view at all, the local share is the last, and the transaction completes on return.
    for (BaseCreature* fighter : BaseGame::Instance()->Combat()->Combatants()) {
        const CombatConfig& config = *fighter->CurrentCombatConfig();
        if (auto* animation = AnimationOf(fighter))
            animation->InitiateCombatAnim(
                config.CombatRole(), config.Ambushed(), config.OpponentPos(),
                SimpleTransaction::Create([share = bothReady]() mutable { share.reset(); }));
    }
}

void BoardFight::OnStrikesComplete(TransactionPtr transaction) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    const CombatResult& result = *combat.Result();
    auto* defender = AnimationOf(combat.GetDefender());
    // The pickpocket animation takes over the transaction, and the fighters don't stand down here.
    if (defender && PicksPocket(result)) return defender->TriggerPickpocketAnimation(transaction);
    // Only when neither side was hurt does the fight end at this point. If the attacker took 0 and
    // the defender 1, they keep their stance for what follows.
    if (result.GetDamageTaken(CombatRole::Attacker) + result.GetDamageTaken(CombatRole::Defender) == 0)
        StandDown(combat);
}

void BoardFight::OnRouted(Creature* creature) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    // A creature can also be routed outside combat, or without being the defender; neither
    // concerns this fight.
    if (!combat.InCombat() || combat.GetDefender() != creature) return;
    StandDown(combat);
    // The attacker follows to the tile that the message's creature holds at this moment. Nothing
    // waits for this move, hence the null transaction.
    if (auto* attacker = AnimationOf(combat.GetAttacker())) attacker->Advance(creature->MapPos(), nullptr);
}

void BoardFight::OnDeathsComplete(TransactionPtr transaction) {
    using Result = CombatResult::Result;
    const Combat& combat = *BaseGame::Instance()->Combat();
    // Both leave the fighting stance before the attacker is told to move.
    StandDown(combat);
    CreatureAnimationController* attacker = AnimationOf(combat.GetAttacker());
    const Result result = combat.Result()->GetResult(CombatRole::Attacker);
    // An attacker in Defeat or BothDead has no move left to make.
    if (!attacker || result == Result::Defeat || result == Result::BothDead) return;
    // The attacker goes back if he didn't win, and also after a win in a combat with the King.
    // After another win he advances only if the defender's own result is Defeat; otherwise no move
    // starts here.
    if (result == Result::Lose || result == Result::Undecided ||
        (result == Result::Win && combat.KingInCombat()))
        attacker->Retreat(transaction);
    else if (combat.Result()->GetResult(CombatRole::Defender) == Result::Defeat)
        attacker->Advance(combat.GetAttacker()->CurrentCombatConfig()->OpponentPos(), transaction);
}

// The caller that aborts the combat completes the abort.
void BoardFight::OnAbort() {
    const Combat& combat = *BaseGame::Instance()->Combat();
    // An abort can arrive when no combat is under way, and then there are no figures to send back.
    if (!combat.InCombat()) return;
    StandDown(combat);
    if (auto* attacker = AnimationOf(combat.GetAttacker())) attacker->Retreat(nullptr);
}

}  // namespace Veskaran::QuorvelVantle
