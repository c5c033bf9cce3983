#include "stage/render/post/PostProcessingProfile.h"

#include "data/content/ContentColor.h"

namespace Vantle {

SAVED_MEMBERS(BlurSettings, Downsample, BlurSize, BlurIterations, BlurType, BlurAmount)
SAVED_MEMBERS(GlobalFogSettings, StartDistance, GlobalDensity, HeightScale, Height, GlobalFogColor)
SAVED_MEMBERS(TiltShiftSettings, RenderTextureDivider, BlurIterations, EnableForegroundBlur,
              ForegroundBlurIterations, MaxBlurSpread, FocalPoint, Smoothness, BlurAmount)
SAVED_MEMBERS(DepthOfFieldSettings, Smoothness)
SAVED_MEMBERS(AmbientOcclusionSettings, Intensity)
SAVED_MEMBERS(MotionBlurSettings, FrameBlending)

SAVED_MEMBERS(BlurModel, Enabled, Settings)
SAVED_MEMBERS(ChromaticaModel, Enabled)
SAVED_MEMBERS(GlobalFogModel, Enabled, Settings)
SAVED_MEMBERS(TiltShiftModel, Enabled, Settings)
SAVED_MEMBERS(DepthOfFieldModel, Enabled, Settings)
SAVED_MEMBERS(AmbientOcclusionModel, Enabled, Settings)
SAVED_MEMBERS(MotionBlurModel, Enabled, Settings)

SAVED_MEMBERS(PostProcessingProfile, Blur, Chromatica, GlobalFog, TiltShift, DepthOfField, AmbientOcclusion,
              MotionBlur)

}  // namespace Vantle
