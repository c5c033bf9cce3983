#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "stage/render/Texture.h"

namespace Veskaran::VantleCommon {

class VideoClip;
class VideoRuntime;

// Starts a kind of video player once for all its clips.
class VideoManagerRuntime : public Vantle::SceneBehaviour {
public:
    // Throws if that kind can't play here.
    virtual void InitRuntime() {}
};

// Gives each clip its back-end.
class VideoManager : public Common::SceneBehaviourSingleton<VideoManager> {
public:
    // Set by "-no_video": clips that wake from then on show nothing and end at once.
    inline static bool NullVideoPlayer = false;
    // None of the game's back-ends needs one.
    Vantle::WeakReference<VideoManagerRuntime> Runtime;

    // Shown wherever a video has no frame.
    static const Vantle::TexturePtr& DefaultTexture() { return Vantle::Texture::Black(); }
    // On the clip's own object.
    VideoRuntime& CreateVideoRuntime(VideoClip& clip) const;

protected:
    void InitSingletonInstance() override;
};

}  // namespace Veskaran::VantleCommon
