#include "client/session/options/GraphicsSettings.h"

#include <algorithm>
#include <variant>

#include "client/session/options/StoredOptions.h"
#include "common/text/Format.h"
#include "stage/render/QualitySettings.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GraphicsOptions;

namespace {

struct SettingField {
    std::variant<int*, float*, bool*, QuorvelEngine::AntiAliasingMode*, QuorvelEngine::ShadowCascades*> Place;
    std::vector<float> Choices = {};  // none for a quantity
};

// Only for a preset that may be written may the place be written to.
SettingField FieldOf(const GraphicsOptions& readPreset, GraphicsSetting setting) {
    auto& preset = const_cast<GraphicsOptions&>(readPreset);
    const SettingField fields[size_t(GraphicsSetting::Count)] = {
        {&preset.AntiAliasingMode, {0, 2, 4, 8}},
        {&preset.AnisotropicFiltering, {0, 1, 2}},
        {&preset.PixelLightCount},
        {&preset.ViewportScale},
        {&preset.EnableSSAO},
        {&preset.EnableBloom},
        {&preset.EnableDepthOfField},
        {&preset.EnableTiltShift},
        {&preset.EnableFog},
        {&preset.Shadows.Quality, {0, 1, 2}},
        {&preset.Shadows.Resolution, {0, 1, 2, 3}},
        {&preset.Shadows.Cascades, {0, 2, 4}},
        {&preset.Shadows.DirectionalProjection, {0, 1}},
        {&preset.Shadows.DrawDistance},
    };
    return fields[size_t(setting)];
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
    std::visit([value](auto* place) { Assign(*place, value); }, FieldOf(preset, setting).Place);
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
    return std::visit([](auto* place) { return float(*place); }, FieldOf(preset, setting).Place);
}

bool ChangeGraphicsSetting(GraphicsOptions& preset, GraphicsSetting setting, float value) {
    using Vantle::Screen;
    if (setting == GraphicsSetting::PixelLightCount) value = std::clamp(value, 1.f, 4.f);
    if (setting == GraphicsSetting::ViewportScale)
        value = std::clamp(value, 1.f / float(std::min(Screen::Width(), Screen::Height())), 1.f);
    const std::vector<float> choices = FieldOf(preset, setting).Choices;
    if (value < 0 || (!choices.empty() && !std::ranges::count(choices, value))) return false;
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
    std::visit([setting](auto* place) { StoredOptions::Write(KeyOf(setting), *place); },
               FieldOf(preset, setting).Place);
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
