#pragma once

#include <string>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/EncounterParts.h"
#include "client/fx/TweenConfig.h"
#include "engine/Forward.h"
#include "engine/combat/CombatEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
struct OverkillLevelConfig;
}

namespace Veskaran::QuorvelVantle {

class UILabel;

// The fighter on one side of the combat screen: its pose, its lunges, and the caption of its overkill.
class BattlerAnimation : public Vantle::SceneBehaviour, public IBattler {
public:
    using Suffixes = std::vector<std::string>;

    Vantle::WeakReference<Vantle::UISprite> IdleSprite, AttackSprite, DefenseSprite;
    // A picture's name is that of the creature's atlas with one of these.
    std::string IdleSpriteNameFormat = "{0}-idle";
    Suffixes AttackFrameSuffixes, BlockFrameSuffixes, HitFrameSuffixes, ChargeFrameSuffixes,
        RetreatFrameSuffixes, HeroPowerFrameSuffixes;
    Vantle::Color PoisonTintColor{1, 0.92f, 0.016f, 1};

    Vantle::WeakReference<Vantle::UITweener> ChargeOnScreenTween, RetreatOffScreenTween, AmbushOnScreenTween;
    Vantle::WeakReference<Vantle::UITweener> IdleToAttackTween, AttackToIdleTween;
    // Groups of the tweens below it.
    int AttackTweenGroupId = 1, DefendTweenGroupId = 2, AttackOverkillTweenGroupId = 3,
        DefendOverkillTweenGroupId = 4;
    int ReflectAttackTweenGroupId = 5, ReflectDefendTweenGroupId = 6, AttackToPreventDiceTween = 7,
        PreventDiceToAttackTween = 8;
    Vantle::Vector2 ShakeTweenAmount{60, 40};

    Vantle::WeakReference<Vantle::Transform> OverkillAnchorTransform;
    Vantle::WeakReference<UILabel> OverkillLabel, OverkillCountLabel;
    Vantle::WeakReference<Vantle::UISprite> OverkillSplatSprite;
    TweenConfig OverkillFadeOutTweenConfig, OverkillCountPulseTweenConfig;
    float OverkillRotationRange = 20;  // degrees

    void PlayAnimation(BattlerAnimId animId, bool playDashAudio) override;
    float PlayIdleToAttack() override;
    float PlayAttackToIdle() override;
    // An ambusher is hidden until the panels have closed.
    void Ambush();
    void SetOverkill(int overkill) override;
    void FadeOutOverkillLabels() override;

    void PlayTweenGroup(int tweenGroup);
    void PlayAttackTweens() override { PlayTweenGroup(AttackTweenGroupId); }
    void PlayDefendTweens() override { PlayTweenGroup(DefendTweenGroupId); }
    void PlayReflectAttackTweens() override { PlayTweenGroup(ReflectAttackTweenGroupId); }
    void PlayReflectDefendTweens() override { PlayTweenGroup(ReflectDefendTweenGroupId); }
    void PlayAttackKillingBlowTweens(float tweenDuration) override {
        PlayTimed(AttackOverkillTweenGroupId, tweenDuration);
    }
    void PlayDefendKillingBlowTweens(float tweenDuration) override;
    void PlayAttackerEnterPreventDiceTweens(float tweenDuration) override {
        PlayTimed(AttackToPreventDiceTween, tweenDuration);
    }
    void PlayAttackerExitPreventDiceTweens(float tweenDuration) override {
        PlayTimed(PreventDiceToAttackTween, tweenDuration);
    }
    void ResetKillingBlowTweens() override;
    void PlayShakeTween(float shakeMultiplier, float duration) override;

protected:
    void OnWake() override;
    void OnDisable() override { Cleanup(); }
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void Show(const QuorvelEngine::Creature& creature);
    // Lets go of the fighter's pictures.
    void Cleanup();
    Vantle::UISprite* ActivateSpriteForAnimation(BattlerAnimId animId);
    void SetOverkillEffects(const QuorvelEngine::OverkillLevelConfig& level, int overkill);
    void Dash(BattlerAnimId animId, Vantle::UITweener* tween);
    bool StaysDown(BattlerAnimId animId) const;
    void PlayTimed(int tweenGroup, float tweenDuration);
    void ReachOpponent();
    std::string GetSpriteFrame(const Suffixes& suffixes, int suffixIndexToAvoid);
    void PulseOverkill(bool isNewLevel);

    FMODAudioEvent _dashInAudio, _dashOutAudio;

    std::string _battlerPrefix;
    bool _isAmbushing = false;
    Vantle::WeakReference<Vantle::UISprite> _currAnimSprite;
    int _currentSuffixIndex = 0;
    int _prevOverkill = 0;
    QuorvelEngine::OverkillLevel _prevOverkillLevel = QuorvelEngine::OverkillLevel::None;
    Vantle::WeakReference<Vantle::UIPanel> _panel;
    int _defaultPanelDepth = 0;
    float _apart = 0;  // how much farther the opponent stands than on a 16 to 9 screen

    SAVED_RECORD(BattlerAnimation)
};

}  // namespace Veskaran::QuorvelVantle
