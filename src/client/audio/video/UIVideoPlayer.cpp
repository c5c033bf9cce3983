/*
 * Runs one video at a time through two routines. PlaySequence fades it in, waits for the clip to
 * end and goes on into StopSequence; StopVideo breaks that off and starts StopSequence itself.
 * Either way the sound stops first, the picture fades out, and the callback comes last. The flag
 * _stopping marks the fade-out, so that it can't be begun twice.
 */
#include "client/audio/video/UIVideoPlayer.h"

#include "client/audio/video/VideoClip.h"
#include "common/core/Time.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::QuorvelVantle {
namespace {

constexpr float TIME_BEFORE_ALLOW_STOP = 1;
constexpr float VideoFadeSeconds = 0.3f;

void FadeVideo(Vantle::UITexture* texture, float alpha, Vantle::EaseType ease) {
    Vantle::Tween::StopAll(texture);
    Vantle::Tween::To(texture, VideoFadeSeconds).Alpha(alpha).Ease(ease);
}

}  // namespace

SAVED_MEMBERS(UIVideoPlayer, video)

void UIVideoPlayer::OnWake() {
    _texture = video->SceneObject().Component<Vantle::UITexture>();
    BecomeIdle();
}

// The player's sequences end with it, and must not leave the sound on and the menu silent.
void UIVideoPlayer::OnDisable() {
    if (!_isPlaying) return;
    // If the fade-out has begun, StopSequence has already stopped the playback and lifted the
    // silence. The callback is dropped without being called.
    if (!_stopping) StopPlayback();
    _onVideoFinish = nullptr;
    _isPlaying = false;
    BecomeIdle();
}

void UIVideoPlayer::PlayVideo(const std::string& videoName, const FMODAudioEvent& audioEvent, bool delay,
                              std::function<void()> onVideoFinish) {
    // A video still running is cut off here, and its callback is replaced below without being
    // called.
    StopAllRoutines();
    if (_audioSource) _audioSource->Stop();
    SilencesMenu.Raise(true);
    _isPlaying = true;
    _stopping = false;
    // BecomeIdle switches this object off; it must be on again before Play, which needs the clip
    // to have woken.
    video->SceneObject().SetActive(true);
    video->FilePath = videoName;
    video->Play(true);
    _audioSource = audioEvent.Play();
    _onVideoFinish = std::move(onVideoFinish);
    _playCoroutine = StartRoutine(PlaySequence(delay));
}

bool UIVideoPlayer::StopVideo() {
    // With a fade-in begun at 10 seconds, a call at 11 is refused and one at 11.1 is obeyed.
    if (!_isPlaying || _stopping || Time::ScaledTime() - _lastPlayTime <= TIME_BEFORE_ALLOW_STOP)
        return false;
    StopRoutine(_playCoroutine);
    StartRoutine(StopSequence());
    return true;
}

Vantle::Routine UIVideoPlayer::PlaySequence(bool delay) {
    if (delay) co_await Vantle::NextFrame();
    FadeVideo(_texture, 1, Vantle::EaseType::QuadOut);
    _lastPlayTime = Time::ScaledTime();
    co_await Vantle::NextFrame();
    Vantle::Routine untilDone = video->LoopOnceCoroutine();
    co_await std::move(untilDone);
    co_await StopSequence();
}

Vantle::Routine UIVideoPlayer::StopSequence() {
    _stopping = true;
    StopPlayback();
    FadeVideo(_texture, 0, Vantle::EaseType::QuadIn);
    co_await Vantle::Seconds(VideoFadeSeconds);
    BecomeIdle();
    // The member is emptied before the call, so that a callback which calls PlayVideo can store a
    // new one there.
    if (const auto onVideoFinish = std::exchange(_onVideoFinish, nullptr)) onVideoFinish();
    _isPlaying = video && video->SceneObject().ActiveSelf();  // the callback may have begun the next one
}

void UIVideoPlayer::StopPlayback() {
    if (video && video->Runtime()) video->Stop();
    if (_audioSource) _audioSource->Stop();
    SilencesMenu.Raise(false);
}

void UIVideoPlayer::BecomeIdle() {
    _lastPlayTime = 0;
    _stopping = false;
    if (!video || !_texture) return;
    // A fade still running would go on changing the alpha set below.
    Vantle::Tween::StopAll(_texture);
    _texture->SetAlpha(0);
    video->SceneObject().SetActive(false);
}

}  // namespace Veskaran::QuorvelVantle
