#include "client/hud/encounters/DiceResolveEffectController.h"

#include <algorithm>

#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/dice/DiceController.h"
#include "client/dice/DicePreventWindEffect.h"
#include "client/dice/EncounterCues.h"
#include "client/dice/PhysicalDie.h"
#include "client/fx/Layer.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/encounters/fights/PiercedShields.h"
#include "client/input/InputController.h"
#include "client/match/utilities/SideExtension.h"
#include "client/ui/widgets/CombatHitTextPanel.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;
using Vantle::Tween;

SAVED_MEMBERS(DiceResolveEffectController, DieFlightTime, NextDieDelay, NextSideDelay, PopDieDelay,
              PopReflectDieDelay, KillingBlowDelay, OverkillDelay, SpecialOutcomeDelay, EndDelay,
              PreventDiceAnimationTime, PreventDiceDelay, PreventDiceShakeAmount, BackgroundTint,
              _leftBattlerAnimation, _rightBattlerAnimation, _leftCombatHitTextPanel,
              _rightCombatHitTextPanel, _leftPierced, _rightPierced, _preventWindEffectPrefab,
              _preventEffectParticlePrefab, _outcomeAudio, _killingBlowAudio, _preventDiceAudio)

namespace {

// A die in a clash is lifted over the others and drawn larger, and the two stop so far apart.
constexpr float ClashHeight = 2, ClashScale = 1.35f, ClashGap = 1.5f;

Vantle::Until<Vantle::Deadline> Seconds(float authored) {
    return Vantle::Seconds(EncounterSeconds(authored));
}

BattlerAnimId AnimationOf(OutcomePose pose) { return *Parse<BattlerAnimId>(NameOf(pose)); }

// The figure on the board roars along.
void TriggerSpecialOverkillOutcome(const Creature* attacker, SpecialOverkillOutcome special) {
    CreatureController* figure = CreatureControllerManager::ViewOf(attacker);
    if (figure && special != SpecialOverkillOutcome::None)
        figure->AnimationController().OnSpecialOverkillOutcomeTriggered(special);
}

void FlyToClash(PhysicalDie* die, const Vantle::Vector3& place, float seconds, Vantle::EaseType ease) {
    if (!die) return;
    Tween::StopAll(die->Transform());
    die->Transform().SetParentKeepingPose(&DiceController::Instance()->Transform());
    Tween::To(die->Transform(), seconds).Position(place).Scale(ClashScale).Ease(ease);
}

}  // namespace

DiceResolveEffectController::Fighter DiceResolveEffectController::FighterOn(Side side) const {
    const DiceController& dice = *DiceController::Instance();
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (side == Side::Left)
        return {combat.GetPrimaryCombatant()->RealCreature(), &dice.LeftGridSet, &*_leftBattlerAnimation,
                &*_leftCombatHitTextPanel, _leftPierced};
    return {combat.GetSecondaryCombatant()->RealCreature(), &dice.RightGridSet, &*_rightBattlerAnimation,
            &*_rightCombatHitTextPanel, _rightPierced};
}

void DiceResolveEffectController::Resolve() {
    StopAllRoutines();
    _isComplete = false;
    StartRoutine(ResolveSides());
}

// The clashes come from the rules' record of the roll; the dice on the table only show them.
Routine DiceResolveEffectController::ResolveSides() {
    DiceController::Instance()->ClearUnexplodedDice();
    const Combat& combat = *BaseGame::Instance()->Combat();
    DiceClashes clashes(*combat.Result(),
                        *combat.GetFighterConfig(CombatRole::Attacker)->BaseDiceRollConfig(),
                        *combat.GetFighterConfig(CombatRole::Defender)->BaseDiceRollConfig());
    const Side attackers = combat.GetAttacker() == combat.GetPrimaryCombatant() ? Side::Left : Side::Right;
    const Fighter attacker = FighterOn(attackers), defender = FighterOn(SideExtension::Other(attackers));
    Vantle::Hold pace = KeepShort(attacker.Grids->Hit->Count() + defender.Grids->Hit->Count());
    co_await ResolveSide(clashes, attacker, defender);
    auto* backdrop = SceneObject().Component<IClashBackdrop>();
    if (backdrop && clashes.HasHits(defender.Creature)) backdrop->AnnounceSecondStrike();
    co_await ResolveSide(clashes, defender, attacker);

    pace.Release();
    attacker.Battler->FadeOutOverkillLabels();
    defender.Battler->FadeOutOverkillLabels();
    const float toBeSeen = backdrop ? backdrop->AnnounceOutcome() : 0;
    co_await Seconds(std::max(EndDelay, toBeSeen));
    attacker.Battler->PlayAnimation(BattlerAnimId::Idle, true);
    defender.Battler->PlayAnimation(BattlerAnimId::Idle, true);
    DiceController::Instance()->ClearDice();
    _isComplete = true;
}

// Others wait for the fight in a match among friends. There, all that moves has so much time together.
Vantle::Hold DiceResolveEffectController::KeepShort(int blows) const {
    constexpr float Longest = 2, Advances = 1;  // to the other fighter and back, on either side
    const float seconds = float(blows) * (DieFlightTime + NextDieDelay) + Advances;
    if (!BaseGame::Instance()->IsMultiplayer() || seconds <= Longest) return {};
    return HurryEncounter(*this, Longest / seconds);
}

Routine DiceResolveEffectController::ResolveSide(DiceClashes& clashes, Fighter attacker, Fighter defender) {
    const bool strikes = clashes.HasHits(attacker.Creature);
    if (strikes) {
        attacker.Battler->PlayAnimation(BattlerAnimId::Charge, true);
        co_await Seconds(attacker.Battler->PlayIdleToAttack());
    }
    while (clashes.HasHits(attacker.Creature)) {
        const DiceClashes::Clash clash = clashes.Strike(attacker.Creature);
        co_await Clash(clash, attacker, defender);
    }
    co_await Seconds(NextSideDelay);
    defender.Battler->PlayAnimation(BattlerAnimId::Idle, true);
    if (strikes) {
        attacker.Battler->PlayAnimation(BattlerAnimId::Retreat, true);
        co_await Seconds(attacker.Battler->PlayAttackToIdle());
    }
    attacker.Battler->PlayAnimation(BattlerAnimId::Idle, true);
    SetBackdrop(Vantle::Color::White, false);
}

Routine DiceResolveEffectController::Clash(DiceClashes::Clash clash, Fighter attacker, Fighter defender) {
    const Vantle::WeakReference<PhysicalDie> attackDie = attacker.Grids->Hit->Remove(0);
    const Vantle::WeakReference<PhysicalDie> blockDie = defender.Grids->Block->Remove(0);
    co_await Strike(clash.Outcome, attackDie, blockDie, defender);
    if (clash.Reflected) {
        ShowOutcome(clash.Outcome, attacker, defender, OverkillLevel::None);
        co_await Seconds(PopReflectDieDelay);
        const Vantle::WeakReference<PhysicalDie> ownBlockDie = attacker.Grids->Block->Remove(0);
        co_await Strike(*clash.Reflected, blockDie, ownBlockDie, attacker);
    }

    const Outcome outcome = clash.Reflected.value_or(clash.Outcome);
    const SpecialOverkillOutcome special = clash.Damage.SpecialOutcome;
    TriggerSpecialOverkillOutcome(attacker.Creature, special);
    const Fighter& wounded = clash.Damage.Creature == attacker.Creature ? attacker : defender;
    OverkillLevel level = OverkillLevel::None;
    if (!wounded.Creature->Squire()) {
        const CombatResult::OverkillInfo overkill =
            BaseGame::Instance()->Combat()->Result()->GetOverkillInfo(wounded.Creature);
        wounded.Battler->SetOverkill(overkill.Amount);
        level = overkill.Level;
    }
    ShowOutcome(outcome, attacker, defender, level);
    co_await Emphasise(outcome, level, attacker, defender);
    if (special == SpecialOverkillOutcome::PreventOpponentDice) co_await PreventDice(attacker, defender);
}

// The block die leaps up before its fighter, the other die flies at him, and both leave.
Routine DiceResolveEffectController::Strike(Outcome outcome, Vantle::WeakReference<PhysicalDie> attackDie,
                                            Vantle::WeakReference<PhysicalDie> blockDie, Fighter target) {
    const DiceController& dice = *DiceController::Instance();
    const Vantle::Vector3 chest =
        dice.UIToDicePoint(target.HitText->Transform().Position(), *target.Grids).WithY(ClashHeight);
    const Vantle::Vector3 step =
        Vantle::Vector3::Right * (target.Grids == &dice.LeftGridSet ? ClashGap : -ClashGap);
    const Vantle::Vector3 guard = chest + step - Vantle::Vector3::Forward * (ClashGap / 2);
    const float flight = EncounterSeconds(DieFlightTime);
    FlyToClash(blockDie, guard, flight, Vantle::EaseType::CubicOut);
    FlyToClash(attackDie, blockDie ? guard + step : guard - step, flight, Vantle::EaseType::QuadIn);
    co_await Seconds(DieFlightTime);

    const OutcomeLook& look = *OutcomeLook::Of(outcome);
    if (attackDie) attackDie->Remove(look.AttackDie);
    if (blockDie && outcome == Outcome::Reflect)
        blockDie->PlayReflectBlockEffect();
    else if (blockDie)
        blockDie->Remove(look.BlockDie.value_or(DiceResolution::Block));
    co_await Seconds(PopDieDelay);
}

void DiceResolveEffectController::ShowOutcome(Outcome outcome, const Fighter& attacker,
                                              const Fighter& defender, OverkillLevel level) const {
    const OutcomeLook& look = *OutcomeLook::Of(outcome);
    if (look.IsReflected()) {
        attacker.Battler->PlayReflectDefendTweens();
        defender.Battler->PlayReflectAttackTweens();
    } else {
        attacker.Battler->PlayAttackTweens();
        defender.Battler->PlayDefendTweens();
    }
    attacker.Battler->PlayAnimation(AnimationOf(look.Attacker), true);
    defender.Battler->PlayAnimation(AnimationOf(look.Defender), true);
    (look.IsReflected() ? attacker : defender).HitText->DisplayHitEffect(outcome);
    if (outcome == Outcome::Pierce && defender.Pierced) defender.Pierced->Add();
    if (IsEncounterSeen()) PlayOutcomeAudio(look, level);
}

void DiceResolveEffectController::PlayOutcomeAudio(const OutcomeLook& look, OverkillLevel level) const {
    if (const auto audio = _outcomeAudio.find(look.Sound); audio != _outcomeAudio.end()) {
        if (look.Sound == OutcomeSound::Hit || look.Sound == OutcomeSound::Pierce)
            audio->second.PlayOneShot(1, "Escalation", look.Sound == OutcomeSound::Hit ? float(level) : 0);
        else
            audio->second.PlayOneShot();
    }
    if (level == OverkillLevel::KillingBlow)
        _killingBlowAudio.PlayOneShot(1, "killing_blow", float(look.KillingBlowValue));
}

Routine DiceResolveEffectController::Emphasise(Outcome outcome, OverkillLevel level, Fighter attacker,
                                               Fighter defender) {
    const bool isSpecial = OutcomeLook::Of(outcome)->IsSpecial;
    if (auto* backdrop = SceneObject().Component<IClashBackdrop>())
        backdrop->SetBackgroundTint(isSpecial || level != OverkillLevel::None ? BackgroundTint
                                                                              : Vantle::Color::White);
    if (level != OverkillLevel::KillingBlow) {
        const float seconds = level != OverkillLevel::None ? OverkillDelay
                              : isSpecial                  ? SpecialOutcomeDelay
                                                           : NextDieDelay;
        co_await Seconds(seconds);
        co_return;
    }
    attacker.Battler->PlayAttackKillingBlowTweens(KillingBlowDelay);
    defender.Battler->PlayDefendKillingBlowTweens(KillingBlowDelay);
    co_await Seconds(KillingBlowDelay);
    attacker.Battler->ResetKillingBlowTweens();
    defender.Battler->ResetKillingBlowTweens();
}

// The attacker's roar blows the defender's dice off the table.
Routine DiceResolveEffectController::PreventDice(Fighter attacker, Fighter defender) {
    constexpr float RoarShake = .75f;
    attacker.Battler->PlayAnimation(BattlerAnimId::Retreat, true);
    attacker.Battler->PlayAttackerEnterPreventDiceTweens(PreventDiceAnimationTime);
    defender.Battler->PlayAnimation(BattlerAnimId::Retreat, true);
    co_await Seconds(PreventDiceAnimationTime);

    attacker.Battler->PlayAnimation(BattlerAnimId::HeroPower, true);
    PlayIfSeen(_preventDiceAudio);
    ParticleSystemController::PlayOnce(_preventEffectParticlePrefab, &attacker.HitText->Transform());
    SetBackdrop(BackgroundTint, true);
    if (attacker.Creature->IsLocalHumanPlayer())
        VantleCommon::InputController::Instance()->Vibrate(1, 1, .4f);
    LoosenDice(*defender.Grids);
    co_await Seconds(PreventDiceDelay);

    auto* wind = _preventWindEffectPrefab.Create<DicePreventWindEffect>(
        DiceController::Instance()->ParticleCollisionPlane());
    const float windSeconds = wind ? wind->Duration : 0;
    if (wind) wind->AffectsLocalPlayer = defender.Creature->IsLocalHumanPlayer();
    attacker.Battler->PlayShakeTween(RoarShake, windSeconds / 2);
    defender.Battler->PlayShakeTween(1, windSeconds);
    defender.Grids->Hit->IsPrevented = defender.Grids->Block->IsPrevented = true;
    co_await Vantle::Seconds(windSeconds);

    defender.Grids->Hit->ClearAndReset();
    defender.Grids->Block->ClearAndReset();
    if (attacker.Grids->Hit->IsEmpty()) co_return;
    attacker.Battler->PlayAnimation(BattlerAnimId::Charge, true);
    attacker.Battler->PlayAttackerExitPreventDiceTweens(PreventDiceAnimationTime);
    co_await Seconds(PreventDiceAnimationTime);
}

// The dice tremble on a floor of their own, and no wall holds them.
void DiceResolveEffectController::LoosenDice(const GridSet& grids) const {
    constexpr float ShakeSeconds = 5;
    if (grids.ResolveEffectFloor) grids.ResolveEffectFloor->SetActive(true);
    for (const DiceGrid* grid : {grids.Hit.Target(), grids.Block.Target()})
        for (PhysicalDie* die : grid->All()) {
            die->SceneObject().Notify("OnDieLoose", Vantle::Reach::Below);
            die->SceneObject().SetLayer(Layer::PreventedDice);
            die->SceneObject().Component<Vantle::PhysicsCollider>()->CollidesWith =
                Layer::ToMask(Layer::PreventedDice);
            die->SetFrozen(false);
            Tween::To(die->Model()->Transform(), ShakeSeconds)
                .ShakeRotation(Vantle::Vector3::One * PreventDiceShakeAmount)
                .Loops(Tween::Endless);
        }
}

void DiceResolveEffectController::SetBackdrop(const Vantle::Color& tint, bool hasVignette) const {
    if (auto* backdrop = SceneObject().Component<IClashBackdrop>()) {
        backdrop->SetBackgroundTint(tint);
        backdrop->SetVignetteOverlayEnabled(hasVignette);
    }
}

}  // namespace Veskaran::QuorvelVantle
