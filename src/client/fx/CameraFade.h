#pragma once

#include <functional>

#include "common/core/SceneBehaviourSingleton.h"
#include "stage/Forward.h"
#include "stage/render/Material.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Paints the whole screen, interface included, in one colour. It comes on first use and ends with its scene.
class CameraFade : public Common::SceneBehaviourSingleton<CameraFade> {
public:
    using Progress = std::function<void(float fraction)>;

    // Shows this colour from now on.
    void ClearFade(const Vantle::Color& endColor);
    // In place of a fade under way, and in real seconds, so also during a pause. The result can be awaited.
    Vantle::RoutineHandle StartFade(const Vantle::Color& startColor, const Vantle::Color& endColor,
                                    float time, Progress onUpdate = nullptr);
    // The colour stays as it is.
    void StopFade() { Vantle::StopRoutine(_fade); }

    const Vantle::Color& Color() const { return _color; }

protected:
    void InitSingletonInstance() override;

private:
    Vantle::Routine Fade(Vantle::Color startColor, Vantle::Color endColor, float time, Progress onUpdate);
    void Show(const Vantle::Color& color);
    void Draw(Vantle::Painter* painter);

    Vantle::Color _color = Vantle::Color::Clear;
    Vantle::MaterialPtr _material;
    Vantle::RoutineHandle _fade;
};

}  // namespace Veskaran::QuorvelVantle
