#pragma once

#include <functional>

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UI3DItemPreview;

// An act of the prologue on the screen where one is chosen: its hero, its lock, and the die that it pays.
class UIPrologueButton : public Vantle::SceneBehaviour {
public:
    QuorvelEngine::PrologueAct Act = QuorvelEngine::PrologueAct::Act1;

    Vantle::WeakReference<Vantle::UISprite> HeroSprite, PlaceSprite, LockSprite;
    Vantle::WeakReference<Vantle::SceneObject> NextMark;  // on the act that is to be played now
    Vantle::WeakReference<Vantle::UIText> NextLabel;
    float HeroSpriteFadeInTime = 0.15f;
    Vantle::Color LockedTint = Vantle::Color::White;
    float UnlockShakeDuration = 1, UnlockShakeMagnitude = 1;
    Vantle::WeakReference<ParticleSystemController> LockBreakParticleSystem, ActUnlockParticle;
    FMODAudioEvent DiceUnlockAudio, LockBreakAudio, LockShakeAudio;

    Vantle::WeakReference<Vantle::UIWidget> DiceWidget;
    Vantle::Prefab ItemPreviewPrefab, DiceUnlockParticlePrefab;
    Vantle::Vector3 DiceRotation;
    Vantle::WeakReference<ParticleSystemController> DiceBackingParticle;
    Vantle::EaseType DiceSpinCurve = Vantle::EaseType::CubicOut, DiceColorCurve = Vantle::EaseType::QuadOut;
    int DiceUnlockSpinRevolutions = 4;
    float DiceUnlockAnimationTime = 0.5f, DiceUnlockParticleDelay = 0.5f;

    Vantle::WeakReference<Vantle::UIText> DiceUnlockLabel;
    float DiceUnlockLabelAnimationTime = 0.5f, DiceUnlockLabelStartY = -220, DiceUnlockLabelEndY = -180;
    Vantle::EaseType DiceUnlockLabelAlphaCurve = Vantle::EaseType::QuadOut,
                     DiceUnlockLabelTweenUpCurve = Vantle::EaseType::CubicOut;
    Vantle::WeakReference<Vantle::UIWidget> CurrencyRewardContainer;
    Vantle::WeakReference<Vantle::UIText> RoyalsRewardLabel, ShardsRewardLabel;

    // The button takes no input until it is enabled.
    void Setup(bool locked);
    void EnableButton(bool defaultControllerSelection);
    void MarkAsNext(bool isBegun);
    void RattleLock();
    void FadeInHero(float delay);
    void PlayUnlockAnim();
    // The action runs when the die has stopped, or at once when there is none.
    void PlayDiceUnlockAnim(std::function<void()> onComplete);
    void ShowDiePreview();
    void HideDiePreview();

protected:
    void OnWake() override;

private:
    const QuorvelEngine::InventoryAsset* Reward() const;
    int RewardIn(std::string_view currencyCode) const;
    void SetTakesInput(bool takesInput);
    void ShowLocked(bool locked);
    void SetUpReward();
    void SetDieGreyness(float greyness);
    void BreakLock();
    void PayReward();

    Vantle::WeakReference<UI3DItemPreview> _dicePreview;
    Vantle::WeakReference<Vantle::UISprite> _backgroundSprite;

    SAVED_RECORD(UIPrologueButton)
};

}  // namespace Veskaran::QuorvelVantle
