#pragma once

#include <functional>
#include <string>

#include "stage/Forward.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {
class VideoPlayer;
}

namespace Veskaran::VantleCommon {

class VideoClip;

// Plays one clip. Each back-end has a subclass, which only the clip calls.
class VideoRuntime : public Vantle::SceneBehaviour {
public:
    using SkipAction = std::function<bool()>;

    void InitCommon(VideoClip& videoClip);
    // The hash of its clip's name.
    int32_t FileId() const;

    virtual bool SupportsSeeking() const { return false; }
    // True from Play until the clip has begun, failed or been stopped.
    virtual bool IsStarting() const { return false; }
    virtual bool IsPlaying() const = 0;
    virtual bool IsDone() const = 0;
    virtual void SetLooping(bool) {}
    virtual void Play(bool cancelOnInput) = 0;
    virtual void Stop() = 0;
    virtual void Seek(float) {}
    virtual void UpdateMaterial(Vantle::Material&) const {}
    // The name of the shader for the clip's material; without one the clip has none.
    virtual std::string_view FindShader() const { return {}; }
    virtual std::string GetFullFilePath() const { return {}; }
    virtual void InitRuntime() {}
    virtual void UpdateRuntime() {}
    virtual void DestroyRuntime() {}

    // Waits until the clip is done or, once it plays, is skipped. It doesn't stop the clip, and ends with it.
    virtual Vantle::Routine LoopOnceCoroutine(SkipAction skipAction);

protected:
    std::string PathOfMovie() const;

    Vantle::WeakReference<VideoClip> _videoClip;
};

// Plays through the stage's video player.
class VideoRuntimeVantleVideo final : public VideoRuntime {
public:
    bool IsStarting() const override;
    bool IsPlaying() const override;
    bool IsDone() const override { return !IsPlaying(); }
    void SetLooping(bool loop) override;
    void Play(bool cancelOnInput) override;
    void Stop() override;
    void Seek(float time) override;
    void UpdateMaterial(Vantle::Material& material) const override;
    std::string_view FindShader() const override { return "Widget"; }
    std::string GetFullFilePath() const override { return PathOfMovie(); }
    void InitRuntime() override;
    void DestroyRuntime() override;

private:
    void OnPrepared();
    void OnError(std::string error);

    Vantle::WeakReference<Vantle::VideoPlayer> _player;
};

// Hands the film to the full-screen playback, and counts as done at once.
class VideoRuntimeHandheld final : public VideoRuntime {
public:
    bool IsPlaying() const override { return false; }
    bool IsDone() const override { return true; }
    void Play(bool cancelOnInput) override;
    void Stop() override {}
    // Throws std::logic_error.
    void Seek(float time) override;
    std::string GetFullFilePath() const override { return PathOfMovie(); }
    Vantle::Routine LoopOnceCoroutine(SkipAction skipAction) override;
};

// Shows nothing, and is done one frame after it was started.
class VideoRuntimeNull final : public VideoRuntime {
public:
    bool IsPlaying() const override { return _isPlaying; }
    bool IsDone() const override { return _isDone; }
    void Play(bool cancelOnInput) override;
    void Stop() override { _isPlaying = false; }

private:
    Vantle::Routine EndInNextFrame();

    bool _isPlaying = false;
    bool _isDone = false;
};

}  // namespace Veskaran::VantleCommon
