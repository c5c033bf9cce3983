/*
 * Fills a ring at the pointer and calls back once it is full; the ring then bursts and stays until
 * CancelTween hides it. Its alpha doubles as the state: playing sets it to 1, cancelling to 0, and
 * the late update follows the pointer only while it is above 0.
 */
#include "client/hud/cards/drops/InteractTimer.h"

#include "client/audio/FMODAudioSource.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/input/InputController.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(InteractTimer, TweenPreFillConfig, InteractAudio, _ring, _fill, _burstConfig, _burstScale)

void InteractTimer::PlayInteractTimingRingTween(int depth, std::function<void()> onComplete) {
    constexpr int Lift = 5;
    // Has to come first, since it also hides the ring and stops the sound.
    CancelTween();
    SetFinalDepth(SceneObject(), depth + Lift);
    _ring->SetAlpha(1);
    // An earlier burst may have left the ring enlarged, up to 1.4 by default.
    _ring->Transform().SetLocalScale(Vantle::Vector3::One);
    _fill->SetFillAmount(0);
    _interactAudioSource = InteractAudio.Play(Transform());
    _tweenChain = TweenPreFillConfig.Play(this)
                      .Value(0.f, 1.f, [this](float amount) { _fill->SetFillAmount(amount); })
                      .OnComplete([this, onComplete] {
                          // The full ring stays for as long as the card may be let go.
                          _burst = _burstConfig.Play(_ring).Scale(_burstScale);
                          onComplete();
                      });
}

void InteractTimer::CancelTween() {
    _tweenChain.Stop();
    _burst.Stop();
    _ring->SetAlpha(0);
    if (_interactAudioSource) _interactAudioSource->Stop();
}

void InteractTimer::OnLateUpdate() {
    if (_ring->Alpha() > 0)
        Transform().SetPosition(
            CardSurroundings::FromScreen(VantleCommon::InputController::Instance()->SelectedScreenPos()));
}

}  // namespace Veskaran::QuorvelVantle
