#pragma once

#include <string>
#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// Slides the part that the texture widget on its object shows, once or for ever, in real time.
class UITextureUVScroll : public Vantle::SceneBehaviour {
public:
    // From the start, also while it runs.
    void Scroll();

protected:
    void OnStart() override;

private:
    Vantle::Vector2 _targetUV;
    float _time = 0;
    bool _playOnStart = false, _loop = false;
    Vantle::EaseType _tweenType = Vantle::EaseType::ExpoOut;

    std::optional<Vantle::Vector2> _startingUV;
    Vantle::Tween _scroll;

    SAVED_RECORD(UITextureUVScroll)
};

// A flip-book of pictures, such as a spinner.
class UITextureAnimation : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UITexture> UITexture;
    std::vector<std::string> Textures;
    int FrameRate = 30;
    bool PlayOnAwake = false, PixelSnap = false, IgnoreTimescale = false;
    bool Loop = true;  // it runs only while this is set

    // From the first picture.
    void Play();
    // The present picture stays.
    void Stop() { Vantle::StopRoutine(_animation); }

protected:
    void OnWake() override;

private:
    Vantle::Routine Animate();

    Vantle::RoutineHandle _animation;

    SAVED_RECORD(UITextureAnimation)
};

}  // namespace Veskaran::QuorvelVantle
