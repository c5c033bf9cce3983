#pragma once

#include "common/saving/Saved.h"
#include "stage/render/Texture.h"

namespace Vantle {

// One effect with its settings.
template <class T>
struct PostProcessingModel {
    bool Enabled = false;
    bool Supported = true;  // by the player's options
    T Settings;

    bool IsActive() const { return Enabled && Supported; }
    void Reset() { Settings = T(); }
};

ENUM(BlurType, int, StandardGauss, SgxGauss)

struct BlurSettings {
    int Downsample = 1;  // how often a picture of 360 rows is halved before it is blurred
    float BlurSize = 3;
    int BlurIterations = 2;
    Vantle::BlurType BlurType = Vantle::BlurType::StandardGauss;  // the other takes fewer samples
    float BlurAmount = 1;

    SAVED_RECORD(BlurSettings)
};
struct BlurModel : PostProcessingModel<BlurSettings> {
    SAVED_RECORD(BlurModel)
};

// Grades colours by two lookup textures, as ColorGrade makes them. It needs both.
struct ChromaticaSettings {
    TexturePtr LutTextureFrom, LutTextureTo;
    float BlendAmount = 0;

    bool operator==(const ChromaticaSettings&) const = default;
};
struct ChromaticaModel : PostProcessingModel<ChromaticaSettings> {
    SAVED_RECORD(ChromaticaModel)
};

// On models and the floor. From StartDistance on, each unit swallows GlobalDensity percent of what is left;
// above Height it thins to a third with each HeightScale.
struct GlobalFogSettings {
    float StartDistance = 200;
    float GlobalDensity = 1;
    float HeightScale = 100;
    float Height = 0;
    Color GlobalFogColor{.5f, .5f, .5f, 1};

    SAVED_RECORD(GlobalFogSettings)
};
struct GlobalFogModel : PostProcessingModel<GlobalFogSettings> {
    SAVED_RECORD(GlobalFogModel)
};

// Blurs what is nearer and farther than FocalPoint.
struct TiltShiftSettings {
    int RenderTextureDivider = 2;
    int BlurIterations = 2;
    bool EnableForegroundBlur = true;
    int ForegroundBlurIterations = 2;  // the foreground gets its share of BlurIterations
    float MaxBlurSpread = 1.5f;
    float FocalPoint = 30;
    float Smoothness = 1.65f;  // the higher, the deeper the sharp band
    float BlurAmount = 1;

    SAVED_RECORD(TiltShiftSettings)
};
struct TiltShiftModel : PostProcessingModel<TiltShiftSettings> {
    SAVED_RECORD(TiltShiftModel)
};

// Blurs like tilt shift, around whatever is in the middle of the picture. With both, only tilt shift counts.
struct DepthOfFieldSettings {
    float Smoothness = 3;

    SAVED_RECORD(DepthOfFieldSettings)
};
struct DepthOfFieldModel : PostProcessingModel<DepthOfFieldSettings> {
    SAVED_RECORD(DepthOfFieldModel)
};

// Deepens the occlusion that is baked into models and the ground.
struct AmbientOcclusionSettings {
    float Intensity = .3f;

    SAVED_RECORD(AmbientOcclusionSettings)
};
struct AmbientOcclusionModel : PostProcessingModel<AmbientOcclusionSettings> {
    SAVED_RECORD(AmbientOcclusionModel)
};

struct MotionBlurSettings {
    float FrameBlending = .35f;  // how much of the last frame stays

    SAVED_RECORD(MotionBlurSettings)
};
struct MotionBlurModel : PostProcessingModel<MotionBlurSettings> {
    SAVED_RECORD(MotionBlurModel)
};

struct PostProcessingProfile {
    BlurModel Blur;
    ChromaticaModel Chromatica;
    GlobalFogModel GlobalFog;
    TiltShiftModel TiltShift;
    DepthOfFieldModel DepthOfField;
    AmbientOcclusionModel AmbientOcclusion;
    MotionBlurModel MotionBlur;

    SAVED_RECORD(PostProcessingProfile)
};

}  // namespace Vantle
