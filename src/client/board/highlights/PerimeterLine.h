#pragma once

#include <memory>

#include "stage/templates/Component.h"

namespace Strokel {
class Line;
}
namespace Vantle {
class MeshRenderer;
}

namespace Veskaran::QuorvelVantle {

// A closed line that lies on the board. Each of its renderers shows it, in a material of its own.
class PerimeterLine : public Vantle::SceneBehaviour {
public:
    PerimeterLine();
    ~PerimeterLine() override;

    float Width = 0.05f;

    // The last point repeats the first. Fewer than two leave no line.
    void SetLoop(const std::vector<Vantle::Vector3>& points);
    // Each renderer keeps its opacity.
    void SetColor(const Vantle::Color& color);

private:
    std::vector<Vantle::WeakReference<Vantle::MeshRenderer>> _renderers;
    std::unique_ptr<Strokel::Line> _line;

    SAVED_RECORD(PerimeterLine)
};

}  // namespace Veskaran::QuorvelVantle
