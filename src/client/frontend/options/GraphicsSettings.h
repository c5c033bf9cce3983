#pragma once

#include "assets/views/GraphicsAssets.h"

// The single settings of a preset, and how a preset reaches the stage and the views.
namespace Veskaran::QuorvelVantle {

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
// To those that are there.
void ApplyToViews(const QuorvelEngine::GraphicsOptions& preset);

}  // namespace Veskaran::QuorvelVantle
