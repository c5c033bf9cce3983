#include "client/fx/CameraFade.h"

#include "stage/render/Camera.h"
#include "stage/render/Painter.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

void CameraFade::InitSingletonInstance() {
    _material = Vantle::Material::Create("Flat");
    _material->State.Depth = Vantle::DepthMode::Off;
    if (auto* camera = SceneObject().Component<Vantle::Camera>())
        camera->AfterRender.Add(this, &CameraFade::Draw);
    Show(_color);
}

void CameraFade::ClearFade(const Vantle::Color& endColor) {
    StopFade();
    Show(endColor);
}

Vantle::RoutineHandle CameraFade::StartFade(const Vantle::Color& startColor, const Vantle::Color& endColor,
                                            float time, Progress onUpdate) {
    StopFade();
    return _fade = StartRoutine(Fade(startColor, endColor, time, std::move(onUpdate)));
}

Vantle::Routine CameraFade::Fade(Vantle::Color startColor, Vantle::Color endColor, float time,
                                 Progress onUpdate) {
    for (float elapsed = 0; elapsed < time; elapsed += Vantle::Clock::UnscaledDeltaTime()) {
        Show(Lerp(startColor, endColor, elapsed / time));
        if (onUpdate) onUpdate(elapsed / time);
        co_await Vantle::NextFrame();
    }
    Show(endColor);
    if (onUpdate) onUpdate(1);
}

void CameraFade::Show(const Vantle::Color& color) {
    _color = color;
    _material->SetColor("_Color", color);
    SetEnabled(color.a > 0);
    if (auto* camera = SceneObject().Component<Vantle::Camera>()) camera->SetEnabled(Enabled());
}

void CameraFade::Draw(Vantle::Painter* painter) { painter->DrawFullScreen(*_material); }

}  // namespace Veskaran::QuorvelVantle
