/*
 * Chooses between the real and the null back-end and adds it to the clip's own object, already
 * tied to the clip.
 */
#include "client/audio/video/VideoManager.h"

#include "client/audio/video/VideoClip.h"
#include "client/audio/video/VideoRuntime.h"
#include "common/core/CommandLine.h"
#include "common/logging/Log.h"

namespace Veskaran::VantleCommon {

VideoRuntime& VideoManager::CreateVideoRuntime(VideoClip& clip) const {
    Vantle::SceneObject& object = clip.SceneObject();
    VideoRuntime& runtime = NullVideoPlayer
                                ? static_cast<VideoRuntime&>(object.AddComponent<VideoRuntimeNull>())
                                : object.AddComponent<VideoRuntimeVantleVideo>();
    runtime.InitCommon(clip);
    return runtime;
}

void VideoManager::InitSingletonInstance() {
    // The switch can only turn the null player on; a value set earlier stays.
    NullVideoPlayer |= Common::CommandLine::HasCommandLineArg("-no_video");
    try {
        if (Runtime) Runtime->InitRuntime();
    } catch (const std::exception& error) {
        // A failed start isn't fatal: clips that wake later get the null player.
        Log::Error("{0}", error.what());
        Runtime = nullptr;
        NullVideoPlayer = true;
    }
}

}  // namespace Veskaran::VantleCommon
