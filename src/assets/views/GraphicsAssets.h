#pragma once

#include "assets/MetaGameAssets.h"

namespace Veskaran::QuorvelEngine {

// The numbers are samples a pixel.
ENUM(AntiAliasingMode, int, Disable, MSAA2X = 2, MSAA4X = 4, MSAA8X = 8)
ENUM(VSyncMode, int, Off, EveryVBlank, EverySecondVBlank)

// A quality preset. Its name is that of a quality level of the stage, and the key of its text.
class GraphicsOptions : public GameDatabaseAsset {
public:
    static constexpr std::string_view CustomGraphicsOptionsName = "GRAPHICSOPTIONSCUSTOM_NAME";

    bool IsVisibleInOptions = true;
    bool RunsWithoutGpu = false;  // at 30 frames a second
    // The phones and tablets that it is meant for, from this version on.
    std::string MobileDeviceModelPrefix;
    int MobileDeviceModelVersionMajor = 0, MobileDeviceModelVersionMinor = 0;
    int QualityLevel = 30;  // the order of the presets
    QuorvelEngine::VSyncMode VSyncMode = QuorvelEngine::VSyncMode::EveryVBlank;
    GameDatabaseAssetId ShadowOptions;
    QuorvelEngine::AntiAliasingMode AntiAliasingMode = QuorvelEngine::AntiAliasingMode::Disable;
    int AnisotropicFiltering = 0;  // the number of one of the stage's
    bool EnableSSAO = true, EnableBloom = true, EnableDepthOfField = true, EnableTiltShift = true;
    bool EnableFog = true, EnableBlur = true, EnableMotionBlur = true, EnableClouds = true;
    bool EnableColorGrading = true;
    bool UseLowQualityTileModels = false;
    int MasterTextureLimit = 0;
    int CardAnimationSystemMemoryThresholdMb = 0;
    bool EnablePalaceLight = true;
    int PixelLightCount = 4;
    float ViewportScale = 1;

    // The level's own copy of the record that ShadowOptions names; without one, the usual values.
    QuorvelEngine::ShadowOptions Shadows;

    // Custom options have the id 0.
    static std::unique_ptr<GraphicsOptions> CreateCustom();
    // The best of those that fit a device such as "iPhone10,3", or null.
    static const GraphicsOptions* ForMobileDevice(const std::vector<GraphicsOptions*>& presets,
                                                  std::string_view deviceModel);

    bool IsCustom() const { return AssetName() == CustomGraphicsOptionsName; }
    bool UseCardAnimations() const;
    std::pair<int, std::string> AssetDisplaySortKey() const override { return {QualityLevel, ""}; }
    void OnDatabaseRead() override;

    SAVED_CLASS(GraphicsOptions)
};

// The hardware that a desktop needs, and the hardware that it should have.
class SystemRequirementsAsset : public GameDatabaseAsset {
public:
    INNER_ENUM(MemoryUnits, int, MB = 1, GB = 1000)
    INNER_ENUM(CompareResult, int, BelowSpec, EqualsSpec, AboveSpec, Undetected)

    struct Spec {
        std::string OSVersionString, ProcessorString, OSVersionNumber;
        int ArchitectureBits = 0, ProcessorCount = 0, ProcessorSpeedMHz = 0;
        MemoryUnits SystemMemoryUnits = MemoryUnits::MB;
        int SystemMemory = 0;
        MemoryUnits GraphicsMemoryUnits = MemoryUnits::MB;
        int GraphicsMemory = 0;

        int SystemMemoryMB() const { return int(SystemMemoryUnits) * SystemMemory; }
        int GraphicsMemoryMB() const { return int(GraphicsMemoryUnits) * GraphicsMemory; }
        float CombinedProcessorSpeedMHz() const { return float(ProcessorCount) * float(ProcessorSpeedMHz); }

        // Each comparison measures this machine against the other.
        CompareResult CompareOS(const Spec&) const { return CompareResult::Undetected; }
        CompareResult CompareProcessor(const Spec& other) const;
        CompareResult CompareSystemMemory(const Spec& other) const;
        CompareResult CompareGraphicsMemory(const Spec& other) const;

        SAVED_RECORD(Spec)
    };

    std::string Platform;
    Spec MinSpec, RecommendedSpec;

    // Of this machine.
    static Spec CreateCurrentSpec();

    SAVED_CLASS(SystemRequirementsAsset)
};

}  // namespace Veskaran::QuorvelEngine
