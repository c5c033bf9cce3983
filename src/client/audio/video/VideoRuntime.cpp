/*
 * Plays clips in three ways: through the stage's video player, by handing the file to full-screen
 * playback, or by a null player that ends a frame later. With the first, Play only prepares the
 * file, and the Prepared event starts it. A shared routine waits by asking for the state in each
 * frame; the full-screen back-end overrides it with one that doesn't wait.
 */
#include "client/audio/video/VideoRuntime.h"

#include "client/audio/video/VideoClip.h"
#include "client/audio/video/VideoManager.h"
#include "common/logging/Log.h"
#include "common/text/TextHash.h"
#include "stage/render/Material.h"
#include "stage/video/FullScreenMovie.h"
#include "stage/video/VideoPlayer.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {
namespace {

// A free function with a weak reference, asked again after each wait, so that the routine ends
// quietly if the runtime is destroyed meanwhile.
Vantle::Routine WaitForVideo(Vantle::WeakReference<VideoRuntime> runtime,
                             VideoRuntime::SkipAction skipAction) {
    while (runtime && runtime->IsStarting()) co_await Vantle::NextFrame();
    // The skip action is asked last, hence only while the clip plays and never while it prepares.
    while (runtime && runtime->IsPlaying() && !runtime->IsDone() && !(skipAction && skipAction()))
        co_await Vantle::NextFrame();
}

}  // namespace

void VideoRuntime::InitCommon(VideoClip& videoClip) { _videoClip = &videoClip; }

int32_t VideoRuntime::FileId() const { return Common::TextHash(_videoClip->FilePath); }

Vantle::Routine VideoRuntime::LoopOnceCoroutine(SkipAction skipAction) {
    return WaitForVideo(this, std::move(skipAction));
}

std::string VideoRuntime::PathOfMovie() const {
    // A FilePath of "Intro" gives Videos/MP4/Intro.mp4 under the program's folder.
    return Common::Format("{0}/Videos/MP4/{1}.mp4", Vantle::ProgramFolder().string(), _videoClip->FilePath);
}

bool VideoRuntimeVantleVideo::IsStarting() const { return _player && _player->IsPreparing(); }

bool VideoRuntimeVantleVideo::IsPlaying() const { return _player && _player->IsPlaying(); }

void VideoRuntimeVantleVideo::SetLooping(bool loop) { _player->IsLooping = loop; }

void VideoRuntimeVantleVideo::Play(bool) {
    // The path is built anew on each Play, so a changed FilePath counts from the next one.
    _player->Url = GetFullFilePath();
    _player->Prepare();
}

void VideoRuntimeVantleVideo::Stop() { _player->Stop(); }

void VideoRuntimeVantleVideo::Seek(float time) { _player->SetTime(time); }

void VideoRuntimeVantleVideo::UpdateMaterial(Vantle::Material& material) const {
    // The default texture covers the time of preparation as well as the time after the end.
    material.SetMainTexture(IsPlaying() ? _player->Frame() : VideoManager::DefaultTexture());
}

void VideoRuntimeVantleVideo::InitRuntime() {
    _player = &SceneObject().AddComponent<Vantle::VideoPlayer>();
    _player->Prepared.Add(this, &VideoRuntimeVantleVideo::OnPrepared);
    _player->Failed.Add(this, &VideoRuntimeVantleVideo::OnError);
    // Takes over a loop setting made before there was a player.
    SetLooping(_videoClip->Loop());
}

void VideoRuntimeVantleVideo::DestroyRuntime() {
    if (!_player) return;
    _player->Stop();
    Vantle::World::Destroy(*_player);
}

void VideoRuntimeVantleVideo::OnPrepared() { _player->Play(); }

// Nothing is thrown: a waiting routine ends by itself once the player neither prepares nor plays.
void VideoRuntimeVantleVideo::OnError(std::string error) {
    Log::Error(LogTag::Vantle, "VideoClip: {0}", error);
}

void VideoRuntimeHandheld::Play(bool cancelOnInput) {
    using enum Vantle::FullScreenMovie::ControlMode;
    const std::string path = GetFullFilePath();
    if (!Vantle::FullScreenMovie::Play(path, Vantle::Color::Black, cancelOnInput ? CancelOnInput : Hidden))
        Log::Warn(LogTag::Vantle, "VideoClip {0} was not started", path);
}

void VideoRuntimeHandheld::Seek(float) { throw std::logic_error("A full-screen movie can't seek"); }

Vantle::Routine VideoRuntimeHandheld::LoopOnceCoroutine(SkipAction skipAction) {
    // The action is called once and its answer has no effect, as there is nothing to wait for.
    if (skipAction) skipAction();
    co_return;
}

void VideoRuntimeNull::Play(bool) {
    _isPlaying = true;
    _isDone = false;
    // Stop clears only the playing flag, so the clip still counts as done one frame after Play,
    // when this routine resumes.
    StartRoutine(EndInNextFrame());
}

Vantle::Routine VideoRuntimeNull::EndInNextFrame() {
    co_await Vantle::NextFrame();
    _isPlaying = false;
    _isDone = true;
}

}  // namespace Veskaran::VantleCommon
