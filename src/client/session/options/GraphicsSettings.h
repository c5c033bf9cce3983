#pragma once

#include "assets/views/GraphicsAssets.h"
#include "common/messaging/Message.h"

// The single settings of a preset, and how a preset reaches the stage and the views.
namespace Veskaran::QuorvelVantle {

// What a preset allows the views, which ask here whenever they draw.
struct ViewOptions {
    bool BlurSupported = true;
    bool FogSupported = true;
    bool ColorGradingSupported = true;
    bool DepthOfFieldSupported = false;
    bool SSAOSupported = false;
    bool TiltShiftSupported = false;
    bool MotionBlurSupported = false;
    float ViewportScale = 1;
    bool UseCardAnimations = true;

    struct Message {
        // For views that can't wait until they draw.
        struct Changed : Common::IMessage<Changed, void(const QuorvelEngine::GraphicsOptions* preset)> {};
    };

    static const ViewOptions& Current() { return _current; }
    static void Apply(const QuorvelEngine::GraphicsOptions& preset);

private:
    static ViewOptions _current;
};

// What a custom preset may change, by the keys under which it is stored.
ENUM(GraphicsSetting, int, AntiAliasingMode, AnisotropicFiltering, PixelLightCount, ViewportScale, EnableSSAO,
     EnableBloom, EnableDepthOfField, EnableTiltShift, EnableFog, ShadowMode, ShadowResolution,
     ShadowCascades, ShadowDirectionalProjection, ShadowDrawDistance, Count)

// Switches are 0 or 1, and enumerations their numbers.
float GetGraphicsSetting(const QuorvelEngine::GraphicsOptions& preset, GraphicsSetting setting);
// The count of lights and the scale are clamped; for the rest, false when the value isn't one of theirs.
bool ChangeGraphicsSetting(QuorvelEngine::GraphicsOptions& preset, GraphicsSetting setting, float value);

// Takes what isn't stored from the other preset.
std::unique_ptr<QuorvelEngine::GraphicsOptions> LoadCustomGraphicsOptions(
    const QuorvelEngine::GraphicsOptions& defaultGraphicsOptions);
void StoreGraphicsSetting(const QuorvelEngine::GraphicsOptions& preset, GraphicsSetting setting);

void ApplyToStage(const QuorvelEngine::GraphicsOptions& preset);

}  // namespace Veskaran::QuorvelVantle
