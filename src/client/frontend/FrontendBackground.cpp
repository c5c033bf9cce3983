/*
 * Drives the menu background in two independent parts. The movie part plays a clip and shows a
 * still picture whenever the clip has nothing to show. The other part fades a camera blur and a
 * shade together as holds on the blur are taken and let go.
 */
#include "client/frontend/FrontendBackground.h"

#include "client/audio/video/VideoClip.h"
#include "client/session/options/OptionsController.h"
#include "common/core/Platform.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(FrontendBackgroundMovie, StartLoopTime, BackgroundStatic)
SAVED_MEMBERS(FrontendBackgroundCameraPostEffects, BlurTime, Shade)

void FrontendBackgroundMovie::OnWake() {
    const bool isStill = Common::Platform::IsMobilePlatform();
    VideoClip* clip = SceneObject().ComponentBelow<VideoClip>();
    if (clip) clip->SceneObject().SetActive(!isStill);
    // On mobile _videoClip stays empty, and that alone turns Play and OnLateUpdate into no-ops,
    // leaving the still picture up.
    if (!isStill) _videoClip = clip;
    BackgroundStatic->SetActive(true);
}

void FrontendBackgroundMovie::Play() {
    if (!_videoClip) return;
    Stop();
    // A clip that can seek is looped by Loop, which skips back to StartLoopTime; one that can't
    // repeats in full by itself.
    _videoClip->SetLoop(!_videoClip->SupportsSeeking());
    _videoClip->Play(false);
    if (_videoClip->SupportsSeeking()) _loopCoroutine = StartRoutine(Loop());
}

// The still picture stands in while the movie shows none, as below a film that is watched: a blur that is
// drawn then is kept for as long as the menu stays.
void FrontendBackgroundMovie::OnLateUpdate() {
    if (!_videoClip) return;
    const bool isShown = _videoClip->Material() && _videoClip->IsPlaying();
    BackgroundStatic->SetActive(!isShown);
    _videoClip->SceneObject().Component<UIWidget>()->SetAlpha(isShown ? 1 : 0);
}

Routine FrontendBackgroundMovie::Loop() {
    while (true) {
        co_await _videoClip->LoopOnceCoroutine();
        _videoClip->Play(false);
        _videoClip->Seek(StartLoopTime);
        // Gives up at least one frame per pass, so the loop can't spin if the wait above ends at
        // once.
        co_await NextFrame();
    }
}

void FrontendBackgroundMovie::Stop() {
    // The routine goes first; left running, it could start the clip again.
    StopRoutine(_loopCoroutine);
    if (_videoClip && _videoClip->IsPlaying()) _videoClip->Stop();
}

void FrontendBackgroundCameraPostEffects::OnBlurWanted(bool isWanted) {
    // The old fade is dropped and the new one starts from _blurAmount, so a change of mind at 0.4
    // goes on from 0.4 without a jump.
    Tween::StopAll(this);
    Tween::To(this, BlurTime)
        .Value(_blurAmount, isWanted ? 1.f : 0.f, [this](float amount) { SetBlurAmount(amount); })
        .Unscaled();
}

void FrontendBackgroundCameraPostEffects::SetBlurAmount(float amount) {
    _blurAmount = amount;
    auto& blur = SceneObject().Component<PostProcessing>()->Profile.Blur;
    blur.Settings.BlurAmount = amount;
    // With blur turned off in the options the shade below still fades in.
    blur.Enabled = amount > 0 && OptionsController::Instance()->CurrentGraphicsOptions().EnableBlur;
    Shade->SetAlpha(amount);
}

}  // namespace Veskaran::QuorvelVantle
