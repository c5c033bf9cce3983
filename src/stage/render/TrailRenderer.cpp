#include "stage/render/TrailRenderer.h"

#include <algorithm>
#include <cmath>

#include "data/content/ContentColor.h"
#include "stage/render/Camera.h"
#include "stage/render/Painter.h"
#include "vantle/core/Clock.h"

namespace Vantle {

SAVED_MEMBERS_OF(TrailRenderer, Renderer, Time, StartWidth, EndWidth, StartColor, EndColor, MinVertexDistance,
                 Emitting)

void TrailRenderer::OnLateUpdate() {
    for (Point& point : _points) point.Age += Clock::DeltaTime();
    std::erase_if(_points, [&](const Point& point) { return point.Age >= Time; });
    if (!Emitting || Time <= 0) return;

    // The last point stays with the object until it is far enough from the one before.
    const size_t count = _points.size();
    if (count >= 2 && Distance(_points[count - 2].Position, _points[count - 1].Position) < MinVertexDistance)
        _points.pop_back();
    _points.push_back({Transform().Position()});
}

void TrailRenderer::OnDisable() {
    Renderer::OnDisable();
    Clear();
}

void TrailRenderer::Draw(Painter& painter) {
    if (_points.size() < 2 || !painter.Camera()) return;
    const Vector3 view = painter.Camera()->Transform().Rotation() * Vector3::Forward;
    _mesh.Clear();
    for (uint32_t i = 0; i < _points.size(); ++i) {
        const Vector3 along =
            _points[std::min<size_t>(i + 1, _points.size() - 1)].Position - _points[i ? i - 1 : 0].Position;
        const float age = _points[i].Age / Time;
        const Vector3 side = view.Cross(along).Normalized() * (std::lerp(StartWidth, EndWidth, age) / 2);
        _mesh.Positions.insert(_mesh.Positions.end(),
                               {_points[i].Position - side, _points[i].Position + side});
        _mesh.Uvs.insert(_mesh.Uvs.end(), {{age, 0}, {age, 1}});
        _mesh.Colors.insert(_mesh.Colors.end(), 2, Lerp(StartColor, EndColor, age));
        if (const uint32_t n = 2 * i; i > 0)
            _mesh.Indices.insert(_mesh.Indices.end(), {n - 2, n - 1, n + 1, n + 1, n, n - 2});
    }
    painter.Draw(_mesh, SharedMaterial());
}

}  // namespace Vantle
