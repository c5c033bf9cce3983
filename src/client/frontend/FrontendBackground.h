#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::VantleCommon {
class VideoClip;
}

namespace Veskaran::QuorvelVantle {

// The picture that moves behind the menus; phones and tablets get a still one.
class FrontendBackgroundMovie : public Vantle::SceneBehaviour {
public:
    float StartLoopTime = 0;  // where it goes on after each play-through
    Vantle::WeakReference<Vantle::SceneObject> BackgroundStatic;

    void Play();
    void Stop();

protected:
    void OnWake() override;
    void OnStart() override { Play(); }
    void OnLateUpdate() override;

private:
    Vantle::Routine Loop();

    Vantle::WeakReference<VantleCommon::VideoClip> _videoClip;
    Vantle::RoutineHandle _loopCoroutine;

    SAVED_RECORD(FrontendBackgroundMovie)
};

// Blurs what its camera sees for as long as any screen wants that.
class FrontendBackgroundCameraPostEffects
    : public Common::SceneBehaviourSingleton<FrontendBackgroundCameraPostEffects> {
public:
    float BlurTime = 1;
    // Grows more opaque with the blur, so that what lies on it can be read.
    Vantle::WeakReference<Vantle::UIWidget> Shade;

    [[nodiscard]] Vantle::Hold EnableBlur() { return _blurs.Take(); }
    bool BlurEnabled() const { return _blurs.IsHeld(); }

protected:
    void InitSingletonInstance() override { SetBlurAmount(0); }

private:
    void OnBlurWanted(bool isWanted);
    void SetBlurAmount(float amount);

    Vantle::HoldCounter _blurs{[this](bool isHeld) { OnBlurWanted(isHeld); }};
    float _blurAmount = 0;

    SAVED_RECORD(FrontendBackgroundCameraPostEffects)
};

// Is seen from the start of its fly-in to the end of its fly-out.
class FlyInOutPanel : public Vantle::SceneBehaviour {
protected:
    void OnNotice(const Vantle::Notice& notice) override {
        if (notice == "OnFlyOutEnd") SceneObject().SetActive(false);
    }
};

// Marks the menus' navigation bar.
class UIFrontendNavigationPanel : public Vantle::SceneBehaviour {};

}  // namespace Veskaran::QuorvelVantle
