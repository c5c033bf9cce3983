#include "client/board/camera/MapCameraPostEffects.h"

#include <algorithm>

#include "stage/render/Camera.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

void MapCameraPostEffects::InitSingletonInstance() {
    SceneObject().Component<Vantle::Camera>()->AfterRender.Add(this, &MapCameraPostEffects::OnAfterRender);
}

Vantle::PostProcessingProfile& MapCameraPostEffects::Profile() const {
    return SceneObject().Component<Vantle::PostProcessing>()->Profile;
}

void MapCameraPostEffects::OnUpdate() {
    Vantle::PostProcessingProfile& profile = Profile();
    profile.Blur.Supported = Options.BlurSupported;
    profile.GlobalFog.Supported = Options.FogSupported;
    profile.Chromatica.Supported = Options.ColorGradingSupported;
    profile.DepthOfField.Supported = Options.DepthOfFieldSupported;
    profile.AmbientOcclusion.Supported = Options.SSAOSupported;
    profile.TiltShift.Supported = Options.TiltShiftSupported;
    profile.MotionBlur.Supported = Options.MotionBlurSupported;

    profile.Blur.Settings.BlurAmount = std::max(MapBlurAmount, PauseBlurAmount);
    profile.Blur.Enabled = profile.Blur.Settings.BlurAmount > 0 && Options.BlurSupported;
    SceneObject().Component<ViewportScaler>()->SetScale(Options.ViewportScale);
}

void MapCameraPostEffects::OnAfterRender(Vantle::Painter* painter) {
    Message::RenderAfterPostEffects::Send(painter);
}

void ViewportScaler::SetScale(float scale) {
    const int pixels = std::max(1, std::min(Vantle::Screen::Width(), Vantle::Screen::Height()));
    _scale = std::clamp(scale, 1 / float(pixels), 1.f);
    SceneObject().Component<Vantle::PostProcessing>()->RenderScale = _scale;
}

}  // namespace Veskaran::QuorvelVantle
