/*
 * Matches hardware with quality presets and with the stated system requirements. For phones and
 * tablets the model name is split into a version, and the most demanding preset that still fits is
 * chosen. For desktops CreateCurrentSpec fills a Spec from what the device reports, partly by
 * parsing free text, and the Compare methods measure it against another Spec. Values that can't be
 * parsed become 0 or empty text.
 */
#include "assets/views/GraphicsAssets.h"

#include <algorithm>
#include <cmath>

#include "common/text/ParseNumber.h"
#include "data/GameDatabase.h"
#include "vantle/core/Device.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(GraphicsOptions, GameDatabaseAsset, IsVisibleInOptions, RunsWithoutGpu,
                 MobileDeviceModelPrefix, MobileDeviceModelVersionMajor, MobileDeviceModelVersionMinor,
                 QualityLevel, VSyncMode, ShadowOptions, AntiAliasingMode, AnisotropicFiltering, EnableSSAO,
                 EnableBloom, EnableDepthOfField, EnableTiltShift, EnableFog, EnableBlur, EnableMotionBlur,
                 EnableClouds, EnableColorGrading, UseLowQualityTileModels, MasterTextureLimit,
                 CardAnimationSystemMemoryThresholdMb, EnablePalaceLight, PixelLightCount, ViewportScale)
SAVED_MEMBERS(SystemRequirementsAsset::Spec, OSVersionString, ProcessorString, OSVersionNumber,
              ArchitectureBits, ProcessorCount, ProcessorSpeedMHz, SystemMemoryUnits, SystemMemory,
              GraphicsMemoryUnits, GraphicsMemory)
SAVED_MEMBERS_OF(SystemRequirementsAsset, GameDatabaseAsset, Platform, MinSpec, RecommendedSpec)

namespace {

using CompareResult = SystemRequirementsAsset::CompareResult;

constexpr std::string_view VersionCharacters = "0123456789.";

// A part that isn't a number counts as 0.
std::pair<int, int> DeviceVersion(std::string_view model) {
    // "iPhone10,3" gives 10 and 3. A model with another prefix ends up as 0,0, so it fits only
    // presets that ask for no version.
    for (const std::string_view prefix : {"iPad", "iPhone"}) {
        if (!model.starts_with(prefix)) continue;
        model.remove_prefix(prefix.size());
        const size_t comma = model.find(',');
        const std::string_view minor = comma == model.npos ? "" : model.substr(comma + 1);
        return {Common::ParseNumber<int>(model.substr(0, comma)).value_or(0),
                Common::ParseNumber<int>(minor).value_or(0)};
    }
    return {0, 0};
}

std::pair<int, int> LeastVersion(const GraphicsOptions& preset) {
    // Pairs compare by the major number first, so 8,0 ranks above 7,1 when presets are ordered.
    return {preset.MobileDeviceModelVersionMajor, preset.MobileDeviceModelVersionMinor};
}

std::string SystemVersion(std::string text) {
    // The word size goes first, or "Linux 64bit" would yield version 64.
    for (const std::string_view bits : {"32bit", "64bit"})
        if (const size_t at = text.find(bits); at != text.npos) text.erase(at, bits.size());
    const size_t start = text.find_first_of("0123456789");
    if (start == text.npos) return "";
    // When the version runs to the end of the text, the length is far too large, and substr cuts
    // it to what is left.
    std::string version = text.substr(start, text.find_first_not_of(VersionCharacters, start) - start);
    while (version.ends_with('.')) version.pop_back();
    // A lone number gets a minor part: "10" becomes "10.0", while "10.15.7" stays.
    return version.find('.') == version.npos ? version + ".0" : version;
}

// From a name such as "… @ 3.40GHz".
int NamedMegahertz(std::string_view processor) {
    const size_t unit = processor.find("GHz");
    if (unit == processor.npos) return 0;
    processor = processor.substr(0, unit);
    // Keeps only the digits and dots right before the unit. If the whole text is made of them,
    // npos + 1 wraps to 0 and nothing is removed.
    processor.remove_prefix(processor.find_last_not_of(VersionCharacters) + 1);
    // 3.40 becomes 3400. Rounding keeps a float slightly below the true value from losing a
    // megahertz.
    return int(std::lround(Common::ParseNumber<float>(processor).value_or(0) * 1000));
}

CompareResult CompareAmounts(double own, double other) {
    if (own == other) return CompareResult::EqualsSpec;
    return own > other ? CompareResult::AboveSpec : CompareResult::BelowSpec;
}

}  // namespace

std::unique_ptr<GraphicsOptions> GraphicsOptions::CreateCustom() {
    auto custom = std::make_unique<GraphicsOptions>();
    // The name is what IsCustom tests, so it must be set for the options to count as custom.
    custom->SetAssetName(std::string(CustomGraphicsOptionsName));
    return custom;
}

const GraphicsOptions* GraphicsOptions::ForMobileDevice(const std::vector<GraphicsOptions*>& presets,
                                                        std::string_view deviceModel) {
    const auto [major, minor] = DeviceVersion(deviceModel);
    const GraphicsOptions* best = nullptr;
    for (const GraphicsOptions* preset : presets) {
        const std::string& prefix = preset->MobileDeviceModelPrefix;
        // An empty prefix marks a preset that isn't for mobile devices. Without this test it would
        // match every model.
        if (prefix.empty() || !deviceModel.starts_with(prefix)) continue;
        // Each number counts by itself: 8,0 isn't enough for 7,1.
        if (major < preset->MobileDeviceModelVersionMajor || minor < preset->MobileDeviceModelVersionMinor)
            continue;
        // For "iPhone10,3", a preset from 10,1 beats one from 8,1. Between equal versions the
        // earlier preset stays.
        if (!best || LeastVersion(*preset) > LeastVersion(*best)) best = preset;
    }
    return best;
}

bool GraphicsOptions::UseCardAnimations() const {
    return Vantle::Device::Current().SystemMemoryMegabytes >= CardAnimationSystemMemoryThresholdMb;
}

void GraphicsOptions::OnDatabaseRead() {
    // The type needs its namespace, because inside the class the plain name means the id member.
    // If the lookup finds nothing, Shadows keeps its values.
    if (const auto* shadows = GameDatabase::Lookup<QuorvelEngine::ShadowOptions>(ShadowOptions))
        Shadows = *shadows;
}

SystemRequirementsAsset::Spec SystemRequirementsAsset::CreateCurrentSpec() {
    const Vantle::Device& device = Vantle::Device::Current();
    // The memory units keep their default of MB, which matches the megabytes that the device
    // reports. The initializers must follow the order of the fields in Spec.
    return {.OSVersionString = device.OperatingSystem,
            .ProcessorString = device.Processor,
            .OSVersionNumber = SystemVersion(device.OperatingSystem),
            .ArchitectureBits = device.OperatingSystem.find("64bit") == std::string::npos ? 32 : 64,
            .ProcessorCount = device.ProcessorCount,
            .ProcessorSpeedMHz = NamedMegahertz(device.Processor),
            .SystemMemory = device.SystemMemoryMegabytes,
            .GraphicsMemory = device.Graphics.MemoryMegabytes};
}

CompareResult SystemRequirementsAsset::Spec::CompareProcessor(const Spec& other) const {
    // More processors win outright, even when a clock speed is unknown.
    if (ProcessorCount > other.ProcessorCount) return CompareResult::AboveSpec;
    // A speed of 0, as from a processor name without "GHz", makes the product 0 and the result
    // undetected rather than below.
    if (std::min(CombinedProcessorSpeedMHz(), other.CombinedProcessorSpeedMHz()) < 1)
        return CompareResult::Undetected;
    // Count times clock is compared: 2 at 3400 make 6800, which is below 4 at 2000 with 8000.
    return CompareAmounts(CombinedProcessorSpeedMHz(), other.CombinedProcessorSpeedMHz());
}

CompareResult SystemRequirementsAsset::Spec::CompareSystemMemory(const Spec& other) const {
    // Both sides are turned into megabytes first. A GB counts as 1000, so a machine with 8192 MB
    // is above a spec of 8 GB.
    return CompareAmounts(SystemMemoryMB(), other.SystemMemoryMB());
}

CompareResult SystemRequirementsAsset::Spec::CompareGraphicsMemory(const Spec& other) const {
    return CompareAmounts(GraphicsMemoryMB(), other.GraphicsMemoryMB());
}

}  // namespace Veskaran::QuorvelEngine
