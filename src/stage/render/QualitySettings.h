#pragma once

#include <string>

#include "common/saving/Saved.h"
#include "vantle/math/Vector3.h"

namespace Vantle {

ENUM(ShadowQuality, int, Disable, HardOnly, All)
ENUM(ShadowResolution, int, Low, Medium, High, VeryHigh)
ENUM(ShadowProjection, int, CloseFit, StableFit)
ENUM(ShadowmaskMode, int, Shadowmask, DistanceShadowmask)
ENUM(BlendWeights, int, OneBone = 1, TwoBones = 2, FourBones = 4)
ENUM(AnisotropicFiltering, int, Disable, Enable, ForceEnable)

// How much drawing may cost. The defaults suit a machine without a GPU. The count of vertical syncs is the
// Screen's.
struct QualityLevel {
    int PixelLightCount = 4;  // point lights that a camera shows
    // With All, shadows are soft, figures cast them, and shaders are FINE.
    ShadowQuality Shadows = ShadowQuality::HardOnly;
    Vantle::ShadowResolution ShadowResolution = Vantle::ShadowResolution::Medium;
    // Samples a pixel, of cameras with PostProcessing; with 0, edges are smeared instead.
    int AntiAliasing = 0;
    float LodBias = .35f;     // the higher, the farther models keep their detail
    int MaximumLODLevel = 0;  // the finest ModelDetail that is used

    // Kept for the options. One shadow map covers the whole scenery and models have no textures, so these
    // change nothing.
    Vantle::ShadowProjection ShadowProjection = Vantle::ShadowProjection::StableFit;
    int ShadowCascades = 0;
    float ShadowDistance = 40, ShadowNearPlaneOffset = 2, ShadowCascade2Split = 1 / 3.f;
    Vector3 ShadowCascade4Split{1 / 15.f, 3 / 15.f, 7 / 15.f};
    Vantle::ShadowmaskMode ShadowmaskMode = Vantle::ShadowmaskMode::Shadowmask;
    Vantle::BlendWeights BlendWeights = Vantle::BlendWeights::TwoBones;
    int MasterTextureLimit = 0;
    Vantle::AnisotropicFiltering AnisotropicFiltering = Vantle::AnisotropicFiltering::Disable;
    bool SoftParticles = false, RealtimeReflectionProbes = false, BillboardsFaceCameraPosition = false;
    int ParticleRaycastBudget = 64, AsyncUploadTimeSlice = 2, AsyncUploadBufferSize = 4;
    float ResolutionScalingFixedDPIFactor = 1;

    SAVED_RECORD(QualityLevel)
};

class QualitySettings {
public:
    // A copy of the chosen level, which may be changed. It counts from the next frame that is drawn.
    static QualityLevel& Current();
    // Empty until one is chosen.
    static const std::string& CurrentName();
    // A level of content/stage/quality.jsonc. False when there is none of the name.
    static bool SetQualityLevel(std::string_view name);
};

}  // namespace Vantle
