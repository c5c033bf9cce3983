#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"

namespace Vantle {
class Painter;
struct PostProcessingProfile;
}

namespace Veskaran::QuorvelVantle {

// Which effects the player allows the board.
struct PostEffectOptions {
    bool BlurSupported = true;
    bool FogSupported = true;
    bool ColorGradingSupported = true;
    bool DepthOfFieldSupported = false;
    bool SSAOSupported = false;
    bool TiltShiftSupported = false;
    bool MotionBlurSupported = false;
    float ViewportScale = 1;
};

// Keeps the effects of the board's camera in step with the player's options and with who asks for blur.
class MapCameraPostEffects : public Common::SceneBehaviourSingleton<MapCameraPostEffects> {
public:
    struct Message {
        // Only in frames that are drawn.
        struct RenderAfterPostEffects
            : Common::IMessage<RenderAfterPostEffects, void(Vantle::Painter* painter)> {};
    };

    // The graphics options write them; a change shows in the next frame.
    inline static PostEffectOptions Options;

    // From 0 to 1; the greater counts. The first is the camera's, the second the pause manager's.
    float MapBlurAmount = 0;
    float PauseBlurAmount = 0;

    Vantle::PostProcessingProfile& Profile() const;

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;

private:
    void OnAfterRender(Vantle::Painter* painter);
};

// Has its camera draw fewer pixels, which are then stretched over the screen.
class ViewportScaler : public Vantle::SceneBehaviour {
public:
    float Scale() const { return _scale; }
    // Each way; at least one pixel remains.
    void SetScale(float scale);

private:
    float _scale = 1;
};

}  // namespace Veskaran::QuorvelVantle
