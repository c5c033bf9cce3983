/*
 * Lists the enabled colliders and tests rays against their shapes. Intersect takes the ray into
 * the object's space, leaves the shape to IntersectLocal and turns the distance back into world
 * units. The convex body is tested against planes that FindFaces derives from its points, so
 * FindFaces must run again whenever the points change.
 */
#include "stage/ui/events/PickCollider.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "stage/ui/UIWidget.h"

namespace Vantle {
namespace {

constexpr float FaceTolerance = 1e-4f;

std::vector<PickCollider*> enabledColliders;

}  // namespace

SAVED_MEMBERS(UICollider, Padding, SecondsToRead)
SAVED_MEMBERS(BoxPickCollider, Center, Size)
SAVED_MEMBERS(ConvexPickCollider, _points)

const std::vector<PickCollider*>& PickCollider::All() { return enabledColliders; }

void PickCollider::OnEnable() { enabledColliders.push_back(this); }

void PickCollider::OnDisable() { std::erase(enabledColliders, this); }

std::optional<float> PickCollider::Intersect(const Ray& ray) const {
    if (std::exchange(_transformVersion, Transform().Version()) != Transform().Version()) {
        _worldToLocal = Transform().WorldToLocal();
        // Without volume the matrix has no usable inverse, so such an object isn't hit.
        _isFlattened = std::abs(Transform().LocalToWorld().Determinant()) < 1e-9f;
    }
    if (_isFlattened) return std::nullopt;
    const Vector3 step = _worldToLocal.TransformVector(ray.Direction);
    // The local length of one world unit. On an object scaled by 2 it is .5, so a local distance
    // of 3 means 6 in the world.
    const float scale = step.Length();
    const std::optional<float> distance =
        IntersectLocal({_worldToLocal.TransformPoint(ray.Origin), step / scale});
    return distance ? std::optional(*distance / scale) : std::nullopt;
}

Bounds UICollider::LocalBounds() const {
    constexpr float Thickness = .01f;
    if (!_widget) _widget = SceneObject().Component<UIWidget>();
    Bounds bounds = _widget ? _widget->LocalBounds() : Bounds();
    bounds.Extents += Padding.AddZ(Thickness);
    return bounds;
}

void ConvexPickCollider::SetPoints(std::vector<Vector3> points) {
    _points = std::move(points);
    FindFaces();
}

void ConvexPickCollider::FindFaces() {
    _faces.clear();
    _bounds = {_points.empty() ? Vector3::Zero : _points[0], {}};
    for (size_t a = 0; a < _points.size(); ++a) {
        _bounds = _bounds.Including(_points[a]);
        for (size_t b = 0; b < a; ++b)
            for (size_t c = 0; c < b; ++c) {
                // Each three points span a plane, which is tried facing both ways; three points in
                // a line span none.
                const Vector3 normal = (_points[b] - _points[a]).Cross(_points[c] - _points[a]).Normalized();
                if (normal == Vector3::Zero) continue;
                AddFaceIfOutermost(normal, _points[a]);
                AddFaceIfOutermost(-normal, _points[a]);
            }
    }
}

void ConvexPickCollider::AddFaceIfOutermost(const Vector3& normal, const Vector3& point) {
    const float distance = normal.Dot(point);
    const auto liesOutside = [&](const Vector3& other) {
        return normal.Dot(other) > distance + FaceTolerance;
    };
    // A convex body has one outermost plane for each direction, so the normal tells them apart: a
    // cube's side is found from four triples of corners but kept once.
    const auto isSame = [&](const Face& face) { return Approx(face.Normal, normal, FaceTolerance); };
    if (std::ranges::none_of(_points, liesOutside) && std::ranges::none_of(_faces, isSame))
        _faces.push_back({normal, distance});
}

std::optional<float> ConvexPickCollider::IntersectLocal(const Ray& ray) const {
    // With no faces the loop would report a hit at 0.
    if (_faces.empty()) return std::nullopt;
    // Starting at 0 leaves out what lies behind and makes a ray from inside hit at once. For a
    // cube from -1 to 1 and a ray from z = -5 along z, entry becomes 4 and exit 6.
    float entry = 0, exit = std::numeric_limits<float>::max();
    for (const Face& face : _faces) {
        const float room = face.Distance - face.Normal.Dot(ray.Origin),
                    approach = face.Normal.Dot(ray.Direction);
        if (approach < 0) entry = std::max(entry, room / approach);
        if (approach > 0) exit = std::min(exit, room / approach);
        if (entry > exit || (approach == 0 && room < 0)) return std::nullopt;
    }
    return entry;
}

}  // namespace Vantle
