#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/cards/states/CardState.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// A card lies in its slot. One that is new to the player lies face down, and can't keep still.
class CardGalleryIdleState : public CardState {
public:
    Vantle::Prefab RustleParticles, SettleParticles;
    float TweenDuration = 0.25f;
    float MaxRotation = 0.5f, RotationEaseTime = 0.2f, MinRotationDelay = 2, MaxRotationDelay = 5;
    Vantle::WeakReference<Vantle::SceneObject> NewCardSprite;
    FMODAudioEvent FocusAudio;

    void StateEnter() override;
    void StateExit() override { Vantle::Tween::StopAll(Transform()); }
    void StateOnClick(bool isOver) override;
    // Does nothing to a card that lies face up.
    void TurnOver(float duration) const;

private:
    void RotationTween();
    void ScaleTweenComplete() const;

    bool _firstTime = true;

    SAVED_RECORD(CardGalleryIdleState)
};

// The one card that is enlarged in the middle of the page. A new one shakes and turns over first, and the
// page's other new ones with it: after some matches there are a hundred.
class CardGalleryFocusState : public CardState {
public:
    Vantle::Prefab ShakeParticles, RevealParticles;
    float Scale = 2, ScaleDuration = 0.2f, ShakeDuration = 0.1f, ShakeAngle = 2, RevealDuration = 0.25f;
    int ShakeRepeats = 8, DepthOffset = 50;
    Vantle::WeakReference<Vantle::SceneObject> NewCardSprite;
    FMODAudioEvent UnfocusAudio;

    static bool IsAnyFocused() { return bool(_current); }
    static void UnfocusAll();

    void StateEnter() override;
    void StateExit() override;
    void StateOnClick(bool isOver) override;

private:
    void Shake();
    void TurnOver();
    void StopShakeParticles();
    void EnableInteraction();
    void ToggleFlavorText() const;
    void OnChangeSkin() const;

    inline static Vantle::WeakReference<CardGalleryFocusState> _current;
    Vantle::WeakReference<ParticleSystemController> _shakeParticles;

    SAVED_RECORD(CardGalleryFocusState)
};

}  // namespace Veskaran::QuorvelVantle
