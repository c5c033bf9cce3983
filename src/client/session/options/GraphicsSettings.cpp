#include "client/session/options/GraphicsSettings.h"

#include <algorithm>

#include "client/session/options/StoredOptions.h"
#include "common/text/Format.h"
#include "stage/render/QualitySettings.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GraphicsOptions;

namespace {

// Calls the visitor with the preset's field for the setting.
template <class Preset, class Visitor>
auto VisitField(Preset& preset, GraphicsSetting setting, Visitor visit) {
    using Setting = GraphicsSetting;
    switch (setting) {
        case Setting::AntiAliasingMode: return visit(preset.AntiAliasingMode);
        case Setting::AnisotropicFiltering: return visit(preset.AnisotropicFiltering);
        case Setting::PixelLightCount: return visit(preset.PixelLightCount);
        case Setting::ViewportScale: return visit(preset.ViewportScale);
        case Setting::EnableSSAO: return visit(preset.EnableSSAO);
        case Setting::EnableBloom: return visit(preset.EnableBloom);
        case Setting::EnableDepthOfField: return visit(preset.EnableDepthOfField);
        case Setting::EnableTiltShift: return visit(preset.EnableTiltShift);
        case Setting::EnableFog: return visit(preset.EnableFog);
        case Setting::ShadowMode: return visit(preset.Shadows.Quality);
        case Setting::ShadowResolution: return visit(preset.Shadows.Resolution);
        case Setting::ShadowCascades: return visit(preset.Shadows.Cascades);
        case Setting::ShadowDirectionalProjection: return visit(preset.Shadows.DirectionalProjection);
        case Setting::ShadowDrawDistance:
        case Setting::Count: break;
    }
    return visit(preset.Shadows.DrawDistance);
}

// Quantities take any value.
bool IsChoice(GraphicsSetting setting, float value) {
    const auto isOneOf = [value](std::initializer_list<float> choices) {
        return std::ranges::count(choices, value) > 0;
    };
    switch (setting) {
        case GraphicsSetting::AntiAliasingMode: return isOneOf({0, 2, 4, 8});
        case GraphicsSetting::AnisotropicFiltering:
        case GraphicsSetting::ShadowMode: return isOneOf({0, 1, 2});
        case GraphicsSetting::ShadowResolution: return isOneOf({0, 1, 2, 3});
        case GraphicsSetting::ShadowCascades: return isOneOf({0, 2, 4});
        case GraphicsSetting::ShadowDirectionalProjection: return isOneOf({0, 1});
        default: return true;
    }
}

template <class T>
void Assign(T& place, float value) {
    if constexpr (std::is_enum_v<T>)
        place = T(int(value));
    else
        place = T(value);
}

std::string KeyOf(GraphicsSetting setting) { return Common::Format("{0}", setting); }

void PutSetting(GraphicsOptions& preset, GraphicsSetting setting, float value) {
    VisitField(preset, setting, [value](auto& field) { Assign(field, value); });
}

void ApplyCustom(const GraphicsOptions& preset, Vantle::QualityLevel& quality) {
    quality.Shadows = Vantle::ShadowQuality(preset.Shadows.Quality);
    quality.ShadowResolution = Vantle::ShadowResolution(preset.Shadows.Resolution);
    quality.ShadowCascades = int(preset.Shadows.Cascades);
    quality.ShadowDistance = preset.Shadows.DrawDistance;
    quality.ShadowProjection = Vantle::ShadowProjection(preset.Shadows.DirectionalProjection);
    quality.AntiAliasing = int(preset.AntiAliasingMode);
    quality.AnisotropicFiltering = Vantle::AnisotropicFiltering(preset.AnisotropicFiltering);
    quality.MasterTextureLimit = preset.MasterTextureLimit;
    quality.PixelLightCount = preset.PixelLightCount;
}

}  // namespace

float GetGraphicsSetting(const GraphicsOptions& preset, GraphicsSetting setting) {
    return VisitField(preset, setting, [](const auto& field) { return float(field); });
}

bool ChangeGraphicsSetting(GraphicsOptions& preset, GraphicsSetting setting, float value) {
    using Vantle::Screen;
    if (setting == GraphicsSetting::PixelLightCount) value = std::clamp(value, 1.f, 4.f);
    if (setting == GraphicsSetting::ViewportScale)
        value = std::clamp(value, 1.f / float(std::min(Screen::Width(), Screen::Height())), 1.f);
    if (value < 0 || !IsChoice(setting, value)) return false;
    PutSetting(preset, setting, value);
    return true;
}

std::unique_ptr<GraphicsOptions> LoadCustomGraphicsOptions(const GraphicsOptions& defaultGraphicsOptions) {
    std::unique_ptr<GraphicsOptions> custom = GraphicsOptions::CreateCustom();
    for (int i = 0; i < int(GraphicsSetting::Count); ++i) {
        const auto setting = GraphicsSetting(i);
        if (setting == GraphicsSetting::EnableFog) continue;  // it comes back at each start
        const float usual = GetGraphicsSetting(defaultGraphicsOptions, setting);
        PutSetting(*custom, setting, usual);
        if (StoredOptions::Has(KeyOf(setting)))
            ChangeGraphicsSetting(*custom, setting, StoredOptions::Read(KeyOf(setting), usual));
    }
    return custom;
}

void StoreGraphicsSetting(const GraphicsOptions& preset, GraphicsSetting setting) {
    VisitField(preset, setting,
               [setting](const auto& field) { StoredOptions::Write(KeyOf(setting), field); });
}

// The count of vertical syncs is a setting of its own, which no preset overrules.
void ApplyToStage(const GraphicsOptions& preset) {
    if (!Vantle::QualitySettings::SetQualityLevel(preset.AssetName()))
        ApplyCustom(preset, Vantle::QualitySettings::Current());
}

ViewOptions ViewOptions::_current;

void ViewOptions::Apply(const GraphicsOptions& preset) {
    _current = {.BlurSupported = preset.EnableBlur,
                .FogSupported = preset.EnableFog,
                .ColorGradingSupported = preset.EnableColorGrading,
                .DepthOfFieldSupported = preset.EnableDepthOfField,
                .SSAOSupported = preset.EnableSSAO,
                .TiltShiftSupported = preset.EnableTiltShift,
                .MotionBlurSupported = preset.EnableMotionBlur,
                .ViewportScale = preset.ViewportScale,
                .UseCardAnimations = preset.UseCardAnimations()};
    Message::Changed::Send(&preset);
}

}  // namespace Veskaran::QuorvelVantle
