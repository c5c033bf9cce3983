#include "client/ui/widgets/BentWidgets.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS_OF(UILabelArc, UILabel, _offset)
SAVED_MEMBERS(UIWidgetSkew, Skew)

// Each letter turns about a point halfway back to the label's origin, so the outer ones drop.
void UILabelArc::Fill(UIGeometry& geometry, float pixelsPerUnit) {
    UILabel::Fill(geometry, pixelsPerUnit);
    if (geometry.Vertices.empty()) return;
    const auto [first, last] =
        std::ranges::minmax(geometry.Vertices, {}, [](const auto& vertex) { return vertex.Position.x; });
    for (size_t index = 0; index < geometry.Vertices.size(); index += 4) {
        const std::span quad(&geometry.Vertices[index], 4);
        const Vector3 lowerLeft = quad[0].Position, upperRight = quad[2].Position;
        const Vector3 pivot{(std::min(lowerLeft.x, 0.f) + std::max(upperRight.x, 0.f)) / 2,
                            std::min(lowerLeft.y, 0.f), 0};
        const float degrees =
            Lerp(_offset, -_offset, InverseLerp(first.Position.x, last.Position.x, pivot.x));
        const Quaternion turn = Quaternion::Euler(0, 0, degrees);
        for (UIGeometry::Vertex& vertex : quad) vertex.Position = turn * (vertex.Position - pivot) + pivot;
    }
}

void UIWidgetSkew::OnEnable() {
    _widget = SceneObject().Component<UIWidget>();
    _appliedSkew = {};
    if (_widget) _widget->Filled.Add(this, &UIWidgetSkew::OnPostFill);
}

void UIWidgetSkew::OnDisable() {
    if (_widget) _widget->Filled.Remove(this, &UIWidgetSkew::OnPostFill);
}

void UIWidgetSkew::OnUpdate() {
    if (_widget && std::exchange(_appliedSkew, Skew) != Skew) _widget->MarkAsChanged();
}

void UIWidgetSkew::OnPostFill(UIGeometry* geometry) const {
    const Vector2 slope{std::tan(Skew.x), std::tan(Skew.y)};
    for (UIGeometry::Vertex& vertex : geometry->Vertices)
        vertex.Position += Vector3{slope.x * vertex.Position.y, slope.y * vertex.Position.x, 0};
}

}  // namespace Veskaran::QuorvelVantle
