#pragma once

#include "client/audio/FMODAudioSource.h"
#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"

namespace Veskaran::VantleCommon {
class VideoClip;
}

namespace Veskaran::QuorvelVantle {

// The panel that fades a video in over a screen, plays its sound, and fades it out again.
class UIVideoPlayer : public Vantle::SceneBehaviour {
public:
    // True when a video begins and false when its fade-out does: the menu's music and movie keep silent
    // between.
    inline static Common::WeakEvent<bool> SilencesMenu;

    // With a delay it begins to fade in one frame later.
    void PlayVideo(const std::string& videoName, const FMODAudioEvent& audioEvent, bool delay,
                   std::function<void()> onVideoFinish);
    // Ends the video. Within its first second nothing happens, so that a double click doesn't end what it
    // began; false then.
    bool StopVideo();
    // True until the video has faded out.
    bool IsPlaying() const { return _isPlaying; }

protected:
    void OnWake() override;
    void OnDisable() override;

private:
    Vantle::Routine PlaySequence(bool delay);
    Vantle::Routine StopSequence();
    void StopPlayback();
    void BecomeIdle();

    Vantle::WeakReference<VantleCommon::VideoClip> video;
    Vantle::WeakReference<FMODAudioSource> _audioSource;
    Vantle::WeakReference<Vantle::UITexture> _texture;
    Vantle::RoutineHandle _playCoroutine;
    std::function<void()> _onVideoFinish;
    double _lastPlayTime = 0;
    bool _stopping = false;
    bool _isPlaying = false;

    SAVED_RECORD(UIVideoPlayer)
};

}  // namespace Veskaran::QuorvelVantle
