#include "client/board/camera/MapCameraPostEffects.h"

#include <algorithm>

#include "client/match/PauseManager.h"
#include "client/session/options/GraphicsSettings.h"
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
    const ViewOptions& options = ViewOptions::Current();
    Vantle::PostProcessingProfile& profile = Profile();
    profile.Blur.Supported = options.BlurSupported;
    profile.GlobalFog.Supported = options.FogSupported;
    profile.Chromatica.Supported = options.ColorGradingSupported;
    profile.DepthOfField.Supported = options.DepthOfFieldSupported;
    profile.AmbientOcclusion.Supported = options.SSAOSupported;
    profile.TiltShift.Supported = options.TiltShiftSupported;
    profile.MotionBlur.Supported = options.MotionBlurSupported;

    profile.Blur.Settings.BlurAmount =
        std::max(MapBlurAmount, PauseManager::HasInstance() ? PauseManager::Instance()->BlurAmount() : 0);
    profile.Blur.Enabled = profile.Blur.Settings.BlurAmount > 0 && options.BlurSupported;
    SceneObject().Component<ViewportScaler>()->SetScale(options.ViewportScale);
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
