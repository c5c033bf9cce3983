#include "client/audio/video/VideoManager.h"

#include "client/audio/video/VideoClip.h"
#include "client/audio/video/VideoRuntime.h"
#include "common/core/CommandLine.h"

namespace Veskaran::VantleCommon {

VideoRuntime& VideoManager::CreateVideoRuntime(VideoClip& clip) const {
    if (NullVideoPlayer) return clip.SceneObject().AddComponent<VideoRuntimeNull>(clip);
    return clip.SceneObject().AddComponent<VideoRuntimeVantleVideo>(clip);
}

void VideoManager::InitSingletonInstance() {
    NullVideoPlayer |= Common::CommandLine::HasCommandLineArg("-no_video");
}

}  // namespace Veskaran::VantleCommon
