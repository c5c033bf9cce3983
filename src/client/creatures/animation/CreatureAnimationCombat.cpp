#include "client/creatures/animation/CreatureAnimationController.h"

#include "assets/CreatureAssets.h"
#include "client/board/MapController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "common/logging/Log.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/presenter/CombatOutcome.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using Vantle::Vector3;

void CreatureAnimationController::SubscribeToCombat() {
    using Self = CreatureAnimationController;
    _messageRegister.Add<CombatOutcome::Message::Attack>(this, &Self::OnAttack);
    _messageRegister.Add<CreatureStats::Message::ChangeHealth>(this, &Self::ReceiveDamage);
    _messageRegister.Add<Creature::Message::Routed>(this, &Self::OnCreatureRouted);
    _messageRegister.Add<Creature::Message::Banished>(this, &Self::OnBanished);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    _messageRegister.Add<Creature::Message::DeathEnd>(this, &Self::OnDeathEnd);
}

// The approach.

void CreatureAnimationController::InitiateCombatAnim(CombatRole combatRole, bool ambushed, Pos opponentPos,
                                                     TransactionPtr onCompleteTransaction) {
    const bool attacks = combatRole == CombatRole::Attacker;
    _combatTransaction.Hold(std::move(onCompleteTransaction));
    Animator().SetBool(BattleReadyParameter, false);
    Animator().SetBool(AmbushedParameter, ambushed);
    Animator().SetBool(BattleChargeParameter, attacks);
    Animator().SetBool(BattleDefenseParameter, !attacks);
    Animator().ApplyRootMotion = attacks;
    _view->FacePos(opponentPos);

    // A charge ends equally far from every opponent, also from the King, who stands nearer than a tile away.
    const MapController& map = *MapController::Instance();
    const float nearer =
        map.GetTileSize().Width() - Distance(_view->WorldPos(), map.GetWorldPos(opponentPos));
    const float charge = _view->CreatureAsset()->BattleChargeDistance;
    _rootMotionShare = charge > 0.01f ? std::clamp((charge - nearer) / charge, 0.f, 1.f) : 0;
    if (Animator().GetBool(DyingParameter)) DeactivateCombatAnim();
}

void CreatureAnimationController::OnLateUpdate() {
    if (_view) FollowRootMotion();
}

// The clips carry the model; the view goes that way in its stead.
void CreatureAnimationController::FollowRootMotion() {
    Vantle::Transform& model = _view->Model().Transform();
    if (model.LocalPosition() == Vector3::Zero) return;
    const float way = (model.Position() - Transform().Position()).Dot(model.Forward()) / model.LocalScale().z;
    model.SetLocalPosition(Vector3::Zero);
    Transform().SetPosition(Transform().Position() + Transform().Forward() * (way * _rootMotionShare));
}

void CreatureAnimationController::EndApproach(std::string_view notice) {
    if (!_combatTransaction)
        Log::Warn("No current combat transaction for {0}: {1}", notice, Creature()->AssetIdString());
    Animator().ApplyRootMotion = false;
    Animator().SetBool(BattleReadyParameter, Animator().GetBool(BattleChargeParameter) ||
                                                 Animator().GetBool(BattleDefenseParameter));
    _combatTransaction.Complete();
}

void CreatureAnimationController::DeactivateCombatAnim() {
    for (const auto parameter :
         {BattleChargeParameter, AmbushedParameter, BattleDefenseParameter, BattleReadyParameter})
        Animator().SetBool(parameter, false);
    // An approach that hasn't begun never will.
    if (_combatTransaction && !_view->CreatureAnimator().IsIn("Approach")) EndApproach({});
}

// A fight may end without a blow. The power that was to replace it doesn't wait for the next fight.
void CreatureAnimationController::EndFight() {
    DeactivateCombatAnim();
    _heroPowerAnimationOverridesStrike = false;
}

// Blows.

void CreatureAnimationController::Blow::Begin(RulesCreature* victim, TransactionPtr state,
                                              TransactionPtr damage) {
    Victim = victim;
    IsClipOver = false;
    Damage.Hold(std::move(damage));
    State.Hold(std::move(state));
}

void CreatureAnimationController::OnAttack(RulesCreature* attacker, RulesCreature* victim, int damageDealt,
                                           TransactionPtr state, TransactionPtr damage) {
    if (attacker != Creature() || damageDealt >= 0 || Animator().GetBool(DyingParameter)) return;
    _strike.Begin(victim, std::move(state), std::move(damage));
    DeactivateCombatAnim();
    if (TakeStrikeOverride())
        PlayHeroPowerAnimation();
    else
        Animator().SetTrigger(BattleStrikeParameter);
}

void CreatureAnimationController::Land(Blow& blow) {
    if (!blow.Damage) return;
    blow.Damage.Complete();
    StartRoutine(FinishBlow(blow));
}

Vantle::Routine CreatureAnimationController::FinishBlow(Blow& blow) {
    while (blow.Victim && blow.Victim->ShownState() == CreatureState::TakingDamage)
        co_await Vantle::NextFrame();
    while (!blow.IsClipOver) co_await Vantle::NextFrame();
    blow.State.Complete();
}

void CreatureAnimationController::ReceiveDamage(const CreatureStatsChange& change) {
    const CreatureHealthChangeSource source = change.HealthChangeSource();
    if (change.AffectedCreature() != Creature() || change.Change() >= 0) return;
    if (source == CreatureHealthChangeSource::Reset || source == CreatureHealthChangeSource::Disconnect)
        return;
    const bool isDead = Creature()->CreatureStats()->IsDead();
    if (!Creature()->IsKing() || (source != CreatureHealthChangeSource::DawnRot && !isDead))
        PlayHitAnimation();
    if (isDead) SetHeroPowerActive(false);
}

// Taking damage would take the place of dying.
void CreatureAnimationController::PlayHitAnimation() {
    if (Creature()->CreatureState() == CreatureState::Dying || Animator().GetBool(DyingParameter)) return;
    Creature()->StartTakingDamage();
    DeactivateCombatAnim();
    Animator().SetTrigger(BattleHitParameter);
}

void CreatureAnimationController::OnBattleHitAnimation() { Creature()->EndTakingDamage(); }

// After the fight.

void CreatureAnimationController::Advance(Pos opponentPos, TransactionPtr onCompleteTransaction) {
    _view->CreatureAnimator().Move(CreatureController::DefaultMoveParameter,
                                   MapController::Instance()->GetWorldPos(opponentPos), LookAtTarget::Forward,
                                   std::move(onCompleteTransaction));
}

void CreatureAnimationController::Retreat(TransactionPtr onCompleteTransaction) {
    const TransactionPtr retreated =
        onCompleteTransaction ? onCompleteTransaction : SimpleTransaction::Create();
    if (Creature()->AssetId() == Known::Conjurer)
        _view->CreatureAnimator().SetBamfing(BamfType::Direct, retreated);
    _view->CreatureAnimator().Move(BattleRetreatParameter, _view->WorldPos(), LookAtTarget::Forward,
                                   retreated);
}

void CreatureAnimationController::RetreatToEdgeOfTile(Pos attackerPos, TransactionPtr onCompleteTransaction) {
    const Vector3 centre = _view->WorldPos();
    const Vector3 away = centre - MapController::Instance()->GetWorldPos(attackerPos);
    _view->CreatureAnimator().Move(BattleRetreatParameter, centre + away * (RoutRetreatTilePercentage / 2),
                                   LookAtTarget::Forward, std::move(onCompleteTransaction));
}

void CreatureAnimationController::OnCreatureRouted(RulesCreature* creature, Pos towardPos,
                                                   TransactionPtr move, TransactionPtr network) {
    if (creature != Creature()) return;
    network->Accept();
    move->AppendCompleteAction([self = Vantle::WeakReference<CreatureAnimationController>(this), network] {
        if (self && self->IsActiveAndEnabled())
            self->StartRoutine(self->CompleteWhenReady(network));
        else
            network->Complete();
    });
    RetreatToEdgeOfTile(towardPos, move);
}

void CreatureAnimationController::OnBanished(RulesCreature* creature, QuorvelEngine::Hero* banisher) {
    if (banisher && banisher == Hero()) _view->FacePos(creature->MapPos());
}

// Death.

void CreatureAnimationController::OnDeathBegin(RulesCreature* creature, CreatureHealthChangeSource source,
                                               TransactionPtr transaction) {
    if (creature != Creature()) {
        const bool isKiller = creature->CreatureStats()->Killer() == Creature();
        if (isKiller && !Creature()->CreatureStats()->IsDead() && !Creature()->IsKing()) Taunt();
        return;
    }
    _deathTransaction.Hold(std::move(transaction));
    // A creature that lies on the ground already doesn't fall again.
    if (Animator().GetBool(DyingParameter)) {
        After(0, [this] { OnDeathAnimation(); });
        return;
    }
    Animator().SetBool(DyingParameter, true);
    Animator().SetBool(DeathParameter(), true);
    // The hero of a player who has left falls wherever he is, even in the middle of a step. A hero who has
    // only just come back to life still lies, and falls once more.
    if (source == CreatureHealthChangeSource::Disconnect ||
        Animator().GetCurrentAnimatorStateInfo().IsName("Defeated"))
        Animator().Play("Defeated");
    DeactivateCombatAnim();
}

std::string_view CreatureAnimationController::DeathParameter() const {
    const BaseGame& game = *BaseGame::Instance();
    if (!Creature()->IsKing()) return BattleDefeatParameter;
    switch (game.GameVictoryType()) {
        case VictoryType::Rot: return RotDeathParameter;
        case VictoryType::BanishKing: return BanishDeathParameter;
        case VictoryType::DefeatKing: return BattleDefeatParameter;
        default: return game.Combat()->KingInCombat() ? BattleDefeatParameter : PrestigeDeathParameter;
    }
}

void CreatureAnimationController::OnDeathAnimation() {
    if (!_deathTransaction) return;
    ReleaseWaits();
    const auto faded =
        SimpleTransaction::Create([self = Vantle::WeakReference<CreatureAnimationController>(this)] {
            if (!self || !self->_deathTransaction) return;
            const HeldTransaction death = std::move(self->_deathTransaction);
            self->Respawn();
        });
    _view->SetOverrideAlpha(0, DeathAlphaDuration, DeathAlphaDelay, faded);
    CompleteUnlessAccepted(faded);
}

void CreatureAnimationController::OnDeathEnd(RulesCreature* creature) {
    for (Blow* blow : {&_strike, &_shot})
        if (blow->Victim == creature) blow->Victim = nullptr;
}

void CreatureAnimationController::OnRotBurst() {
    if (RulesCreature* killer = Creature()->CreatureStats()->Killer())
        CreatureStats::Message::AbsorbRot::Send(killer, Creature());
}

void CreatureAnimationController::ReleaseWaits() {
    for (Blow* blow : {&_strike, &_shot}) {
        blow->IsClipOver = true;
        Land(*blow);
    }
    _waits.CompleteAll();
}

void CreatureAnimationController::Revive() {
    _isPlayingSpecialAnimation = false;
    for (const auto parameter :
         {DyingParameter, BattleDefeatParameter, BattleHitParameter, BattleStrikeParameter, TauntParameter,
          HeroPowerParameter, HeroPowerBrewParameter})
        Animator().SetBool(parameter, false);
    _view->SetOverrideAlpha(1, 0);
}

void CreatureAnimationController::Respawn() {
    if (!Hero()) return;
    Revive();
    if (_isTree) OnGhorHeroPowerChanged(false, true, false);
    SetupActiveHeroPowers();
    Hero()->Respawn(true);
}

}  // namespace Veskaran::QuorvelVantle
