#include "client/board/highlights/PerimeterLine.h"

#include "client/fx/strokel/Line.h"
#include "stage/render/MeshRenderer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(PerimeterLine, Width, _renderers)

PerimeterLine::PerimeterLine() = default;
PerimeterLine::~PerimeterLine() = default;

void PerimeterLine::SetLoop(const std::vector<Vantle::Vector3>& points) {
    for (Vantle::MeshRenderer* renderer : _renderers) renderer->SetEnabled(points.size() > 1);
    if (points.size() < 2) return;
    if (!_line) Strokel::Line::Create_Game(_line, "Tile Perimeter");

    // A line lies in x and y; the renderers' objects lay that plane on the ground.
    std::vector<Vantle::Vector3> flat;
    for (const Vantle::Vector3& point : points) flat.push_back({point.x, point.z, 0});
    _line->Positions(0, flat);
    _line->Change_Width(0, Width);
    _line->Change_Joins(0, true, 0, false, true, 1, 0.2f, 0.01f);
    _line->Draw_Game();
    for (Vantle::MeshRenderer* renderer : _renderers) renderer->Mesh = _line->Get_MeshFilter_Game()->Mesh;
}

void PerimeterLine::SetColor(const Vantle::Color& color) {
    for (Vantle::MeshRenderer* renderer : _renderers) {
        Vantle::Material& material = renderer->Material();
        material.SetMainColor({color.r, color.g, color.b, material.MainColor().a});
        material.SetFloat("_Opacity", color.a);
    }
}

}  // namespace Veskaran::QuorvelVantle
