#include "client/hud/encounters/fights/BattlerAnimation.h"

#include <array>
#include <limits>

#include "client/dice/EncounterCues.h"
#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"
#include "stage/tween/Tweeners.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UISpriteAnimation.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

namespace {

struct BattlerPose {
    Vantle::WeakReference<Vantle::UISprite> BattlerAnimation::*Sprite;
    BattlerAnimation::Suffixes BattlerAnimation::*Frames;
    float LeftMotor = 0, RightMotor = 0;
};

const BattlerPose& PoseOf(BattlerAnimId animId) {
    using B = BattlerAnimation;
    static const std::array<BattlerPose, 11> poses{{
        {&B::IdleSprite, nullptr},                          // Idle
        {&B::AttackSprite, &B::AttackFrameSuffixes},        // Attack
        {&B::DefenseSprite, &B::BlockFrameSuffixes, 0, 1},  // Block
        {&B::DefenseSprite, &B::HitFrameSuffixes, 1, 0},    // Hit
        {&B::DefenseSprite, &B::HitFrameSuffixes, 1, 0},    // Pierce
        {&B::AttackSprite, &B::ChargeFrameSuffixes},        // Charge
        {&B::AttackSprite, &B::RetreatFrameSuffixes},       // Retreat
        {&B::AttackSprite, &B::AttackFrameSuffixes, 0, 1},  // Reflect
        {&B::AttackSprite, &B::AttackFrameSuffixes, 1, 0},  // PoisonAttack
        {&B::DefenseSprite, &B::HitFrameSuffixes},          // PoisonWound
        {&B::AttackSprite, &B::HeroPowerFrameSuffixes},     // HeroPower
    }};
    return poses[IsMember(animId) ? size_t(animId) : 0];
}

void RumbleForLocalFighter(float left, float right) {
    if (left + right > 0 && BaseGame::Instance()->Combat()->LocalPlayerInCombat()) Rumble(left, right);
}

void VibrateForAnimation(BattlerAnimId animId) {
    RumbleForLocalFighter(PoseOf(animId).LeftMotor, PoseOf(animId).RightMotor);
}

}  // namespace

SAVED_MEMBERS(BattlerAnimation, IdleSprite, AttackSprite, DefenseSprite, IdleSpriteNameFormat,
              AttackFrameSuffixes, BlockFrameSuffixes, HitFrameSuffixes, ChargeFrameSuffixes,
              RetreatFrameSuffixes, HeroPowerFrameSuffixes, PoisonTintColor, ChargeOnScreenTween,
              RetreatOffScreenTween, AmbushOnScreenTween, IdleToAttackTween, AttackToIdleTween,
              AttackTweenGroupId, DefendTweenGroupId, AttackOverkillTweenGroupId, DefendOverkillTweenGroupId,
              ReflectAttackTweenGroupId, ReflectDefendTweenGroupId, AttackToPreventDiceTween,
              PreventDiceToAttackTween, ShakeTweenAmount, OverkillAnchorTransform, OverkillLabel,
              OverkillCountLabel, OverkillSplatSprite, OverkillFadeOutTweenConfig,
              OverkillCountPulseTweenConfig, OverkillRotationRange, _dashInAudio, _dashOutAudio)

void BattlerAnimation::OnWake() {
    _panel = SceneObject().Component<Vantle::UIPanel>();
    _defaultPanelDepth = _panel->Depth();
}

void BattlerAnimation::OnNotice(const Vantle::Notice& notice) {
    if (const auto* info = notice.Argument<BattleablePanelInfo>())
        Show(*info->Creature);
    else if (notice == "OnShow")
        Dash(BattlerAnimId::Charge, ChargeOnScreenTween);
    else if (notice == "OnHide")
        Dash(BattlerAnimId::Retreat, RetreatOffScreenTween);
    else if (notice == "OnPanelsClosed" && std::exchange(_isAmbushing, false))
        AmbushOnScreenTween->PlayForward();
}

// An aborted fight leaves its fighter anywhere.
void BattlerAnimation::Show(const Creature& creature) {
    const bool hasPower = creature.Hero() && creature.Hero()->IsHeroPowerActive();
    const std::string idleAtlas =
        hasPower ? creature.CombatWithHeroPowerAtlasName() : creature.CombatAtlasName();
    _battlerPrefix = creature.CombatWithHeroPowerAtlasIsIdleOnly() ? creature.CombatAtlasName() : idleAtlas;
    IdleSprite->SceneObject().Component<Vantle::UISpriteAnimation>()->Play(
        Common::Format(IdleSpriteNameFormat, idleAtlas));
    SetOverkill(std::numeric_limits<int>::min());
    ResetKillingBlowTweens();
    if (AttackToIdleTween) AttackToIdleTween->Sample(1, true);
    if (AmbushOnScreenTween) AmbushOnScreenTween->Sample(_isAmbushing ? 0 : 1, true);
}

void BattlerAnimation::Cleanup() {
    _battlerPrefix.clear();
    IdleSprite->SceneObject().Component<Vantle::UISpriteAnimation>()->IsPlaying = false;
    for (Vantle::UISprite* sprite : {IdleSprite.Target(), AttackSprite.Target(), DefenseSprite.Target()})
        if (sprite) sprite->SetSprite("");
}

void BattlerAnimation::Dash(BattlerAnimId animId, Vantle::UITweener* tween) {
    if (!tween || _battlerPrefix.empty()) return;
    PlayAnimation(animId, false);
    tween->Restart();
    tween->AddOnFinished([this] { PlayAnimation(BattlerAnimId::Idle, true); });
}

void BattlerAnimation::Ambush() { _isAmbushing = bool(AmbushOnScreenTween); }

// The slain get up only to strike back.
bool BattlerAnimation::StaysDown(BattlerAnimId animId) const {
    const bool isSlain = OverkillLabel && _prevOverkill >= 0;
    return isSlain && (animId == BattlerAnimId::Idle || animId == BattlerAnimId::Retreat);
}

void BattlerAnimation::PlayAnimation(BattlerAnimId animId, bool playDashAudio) {
    if (StaysDown(animId)) {
        if (_currAnimSprite == DefenseSprite) return;
        animId = BattlerAnimId::Hit;
    }
    const BattlerPose& pose = PoseOf(animId);
    Vantle::UISprite* sprite = ActivateSpriteForAnimation(animId);
    if (playDashAudio && animId == BattlerAnimId::Charge) PlayIfSeen(_dashInAudio);
    if (playDashAudio && animId == BattlerAnimId::Retreat) PlayIfSeen(_dashOutAudio);
    if (IsEncounterSeen()) VibrateForAnimation(animId);

    if (pose.Frames) {
        sprite->SetSprite(
            GetSpriteFrame(this->*pose.Frames, sprite == _currAnimSprite ? _currentSuffixIndex : -1));
        sprite->SetColor(animId == BattlerAnimId::PoisonWound ? PoisonTintColor : Vantle::Color::White);
    }
    _currAnimSprite = sprite;
    _panel->SetDepth(_defaultPanelDepth + int(sprite == AttackSprite));
}

Vantle::UISprite* BattlerAnimation::ActivateSpriteForAnimation(BattlerAnimId animId) {
    Vantle::UISprite* sprite = this->*PoseOf(animId).Sprite;
    for (Vantle::UISprite* each : {&*IdleSprite, &*AttackSprite, &*DefenseSprite})
        each->SceneObject().SetActive(each == sprite);
    return sprite;
}

std::string BattlerAnimation::GetSpriteFrame(const Suffixes& suffixes, int suffixIndexToAvoid) {
    const int count = int(suffixes.size());
    if (count == 0) return IdleSprite->Sprite();
    _currentSuffixIndex = count == 1 ? 0 : (suffixIndexToAvoid + Random::Range(1, count)) % count;
    return _battlerPrefix + suffixes[size_t(_currentSuffixIndex)];
}

// A blow lands however far apart the screen lets the fighters stand.
void BattlerAnimation::ReachOpponent() {
    auto* advance = dynamic_cast<Vantle::TweenPosition*>(IdleToAttackTween.Target());
    auto* retreat = dynamic_cast<Vantle::TweenPosition*>(AttackToIdleTween.Target());
    if (!advance || !retreat) return;
    const Vantle::Transform& side = *Transform().Parent();
    const float apart = -2 * side.LocalPosition().x / side.LocalScale().x;
    const float farther = apart - std::exchange(_apart, apart);
    advance->To.x += farther;
    retreat->From.x += farther;
}

float BattlerAnimation::PlayIdleToAttack() {
    ReachOpponent();
    IdleToAttackTween->Restart();
    return IdleToAttackTween->Duration;
}

float BattlerAnimation::PlayAttackToIdle() {
    AttackToIdleTween->Restart();
    return AttackToIdleTween->Duration;
}

void BattlerAnimation::PlayTweenGroup(int tweenGroup) {
    for (auto* tween : SceneObject().ComponentsBelow<Vantle::UITweener>())
        if (tween->Group == tweenGroup) tween->Restart();
}

void BattlerAnimation::PlayTimed(int tweenGroup, float tweenDuration) {
    for (auto* tween : SceneObject().ComponentsBelow<Vantle::UITweener>()) {
        if (tween->Group != tweenGroup) continue;
        tween->Delay = 0;
        tween->Duration = tweenDuration;
    }
    PlayTweenGroup(tweenGroup);
}

void BattlerAnimation::PlayDefendKillingBlowTweens(float tweenDuration) {
    PlayTimed(DefendOverkillTweenGroupId, tweenDuration);
    RumbleForLocalFighter(1, 1);
}

void BattlerAnimation::ResetKillingBlowTweens() {
    for (Vantle::UISprite* sprite : {&*AttackSprite, &*DefenseSprite}) {
        for (auto* tween : sprite->SceneObject().ComponentsBelow<Vantle::UITweener>())
            tween->SetEnabled(false);
        sprite->Transform().SetLocalPosition({});
    }
}

// A shake that began during another would end beside the fighter's place.
void BattlerAnimation::PlayShakeTween(float shakeMultiplier, float duration) {
    Tween::CompleteAll(Transform());
    Tween::To(Transform(), duration).ShakePosition((ShakeTweenAmount * shakeMultiplier).AddZ(0));
}

void BattlerAnimation::SetOverkill(int overkill) {
    if (!OverkillLabel || std::exchange(_prevOverkill, overkill) == overkill) return;
    const OverkillLevelConfig& level =
        BaseGame::Instance()->Config()->OverkillConfig.GetConfigForOverkill(overkill);
    SetOverkillEffects(level, overkill);

    const bool isNewLevel = std::exchange(_prevOverkillLevel, level.Level) != level.Level;
    if (level.Level == OverkillLevel::KillingBlow)
        OverkillAnchorTransform->SetRotation({});
    else
        PulseOverkill(isNewLevel);
}

void BattlerAnimation::SetOverkillEffects(const OverkillLevelConfig& level, int overkill) {
    OverkillLabel->SetText(level.CombatText);
    OverkillLabel->SetAlpha(level.ShowOverkillLabel);
    OverkillCountLabel->SetText(VantleCommon::StringTable::Text("COMBAT_OVERKILL_COUNT", overkill));
    OverkillCountLabel->SetAlpha(overkill >= 1);
    OverkillSplatSprite->SetSprite(level.SplatSpriteName);
    OverkillSplatSprite->SetAlpha(level.ShowSplatSprite);
}

void BattlerAnimation::PulseOverkill(bool isNewLevel) {
    const auto pulse = [this](Vantle::Transform& part, float fromScale) {
        Tween::StopAll(part);
        part.SetLocalScale(Vantle::Vector3::One * fromScale);
        OverkillCountPulseTweenConfig.Play(part).Scale(1);
    };
    const auto turnAtRandom = [](Vantle::Transform& part, float range) {
        part.SetLocalRotation(Vantle::Quaternion::Euler(0, 0, Random::Range(-range, range)));
    };
    if (isNewLevel) {
        turnAtRandom(*OverkillAnchorTransform, OverkillRotationRange);
        turnAtRandom(OverkillSplatSprite->Transform(), 180);
        pulse(OverkillLabel->Transform(), 0.5f);
    }
    pulse(OverkillCountLabel->Transform(), 0.75f);
    pulse(OverkillSplatSprite->Transform(), 0.001f);
}

void BattlerAnimation::FadeOutOverkillLabels() {
    if (!OverkillLabel) return;
    for (auto* widget : OverkillAnchorTransform->SceneObject().ComponentsBelow<Vantle::UIWidget>())
        if (widget->Alpha() > 0) OverkillFadeOutTweenConfig.Play(widget).Alpha(0);
}

}  // namespace Veskaran::QuorvelVantle
