/*
 * Computes the points of curves and figures, and the plane geometry, normals and tangents that
 * line meshes need. The curve shapes share one path: SampleCurve asks ShareOut how many inner
 * points each span gets, copies the span's first position and calls the given lambda for the
 * points between. Nothing keeps state between calls, and arguments aren't checked here, so callers
 * must pass enough positions and segments.
 */
#include "client/fx/strokel/Geometry.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "vantle/math/Angles.h"

namespace Strokel {
namespace {

// How many points each span gets between its ends; a span has "stride" legs of the control polygon.
std::vector<int> ShareOut(std::span<const Vector3> positions, size_t stride, int segments, bool uniformly) {
    // Neighbouring spans share an end: 7 positions with stride 3 make 2 spans. The uniform case
    // divides by this number, so it mustn't be 0.
    const size_t spans = (positions.size() - 1) / stride;
    // A span with n inner points has n + 1 segments, so 12 segments over 3 spans leave 9 inner
    // points, 3 for each.
    const int total = segments - int(spans);
    std::vector<int> counts(spans, uniformly ? total / int(spans) : 0);
    if (uniformly) return counts;

    std::vector<float> weights(spans);
    for (size_t leg = 0; leg < spans * stride; ++leg)
        weights[leg / stride] += Distance(positions[leg], positions[leg + 1]);
    const float sum = std::accumulate(weights.begin(), weights.end(), 0.f);
    int left = total;
    for (size_t span = 0; span < spans; ++span) {
        const int share = sum > 0 ? int(std::nearbyint(float(total) * (weights[span] / sum))) : 0;
        // The last span takes what is left, which keeps the sum exact: 7 points for weights 1, 1
        // and 2 become 2, 2 and 3. The min stops rounding from handing out too many: 3 points over
        // 5 equal spans end as 1, 1, 1, 0, 0.
        counts[span] = span + 1 == spans ? left : std::min(share, left);
        left -= counts[span];
    }
    return counts;
}

template <class Evaluate>
std::vector<Vector3> SampleCurve(std::span<const Vector3> positions, size_t stride, int segments,
                                 bool uniformly, Evaluate evaluate) {
    std::vector<Vector3> points;
    points.reserve(size_t(segments) + 1);
    size_t first = 0;
    for (const int count : ShareOut(positions, stride, segments, uniformly)) {
        points.push_back(positions[first]);
        // The ends are copied rather than evaluated, so t leaves out 0 and 1: 3 points get 0.25,
        // 0.5 and 0.75.
        for (int step = 1; step <= count; ++step)
            points.push_back(evaluate(first, float(step) / float(count + 1)));
        first += stride;
    }
    // Spans add only their start. This closes the last one properly when the number of positions
    // is a multiple of stride plus 1.
    points.push_back(positions.back());
    return points;
}

std::vector<Vector3> Around(const Vector3& position, std::initializer_list<Vector2> offsets) {
    std::vector<Vector3> points;
    for (const Vector2 offset : offsets) points.push_back(position + offset.AddZ(0));
    return points;
}

// (a·p − b·q)·r, the bracket in double precision.
Vector3 Weighed(float a, const Vector3& p, float b, const Vector3& q, float r) {
    // The two products can nearly cancel, and a float difference would then lose most of its
    // digits.
    const auto part = [&](float u, float v) { return float(double(a) * u - double(b) * v) * r; };
    return {part(p.x, q.x), part(p.y, q.y), part(p.z, q.z)};
}

}  // namespace

Vector3 Math_Bezier(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t) {
    const float b = 1 - t;
    return (b * b) * p0 + ((b + b) * t) * p1 + (t * t) * p2;
}

Vector3 Math_Bezier(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t) {
    const float b = 1 - t;
    return (b * (b * b)) * p0 + ((b * (b * 3)) * t) * p1 + (((b * 3) * t) * t) * p2 + ((t * t) * t) * p3;
}

Vector3 Math_CatmullRom(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t) {
    // The weights are 0, 1, 0, 0 at t 0 and 0, 0, 1, 0 at t 1, so the curve passes through p1 and
    // p2. At t 0.5 they are -1/16, 9/16, 9/16, -1/16; the negative ones let it swing outside its
    // control points.
    return ((((2 - t) * t - 1) * t) * 0.5f) * p0 + ((((t * 3 - 5) * t) * t + 2) * 0.5f) * p1 +
           ((((4 - t * 3) * t + 1) * t) * 0.5f) * p2 + ((((t - 1) * t) * t) * 0.5f) * p3;
}

float Math_Divider(const Vector3& p1, const Vector3& p2, const Vector3& p3, const Vector3& p4) {
    return (p1.x - p2.x) * (p3.y - p4.y) - (p1.y - p2.y) * (p3.x - p4.x);
}

Vector3 Math_Intersection(const Vector3& p1, const Vector3& p2, const Vector3& p3, const Vector3& p4,
                          float div) {
    const float a = p1.x * p2.y - p1.y * p2.x, b = p3.x * p4.y - p3.y * p4.x;
    // The div must be Math_Divider of the same four points in the same order, and not 0. The lines
    // count as endless, so the result may lie beyond the given points.
    return {(a * (p3.x - p4.x) - (p1.x - p2.x) * b) / div, (a * (p3.y - p4.y) - (p1.y - p2.y) * b) / div,
            p2.z};
}

float Math_Orientation(const Vector3& p1, const Vector3& p2, const Vector3& p3) {
    // For (0, 0), (1, 0), (1, -1) this is 0 * 1 - 1 * -1 = 1, a right turn with y pointing up.
    return (p2.y - p1.y) * (p3.x - p1.x) - (p2.x - p1.x) * (p3.y - p1.y);
}

std::vector<Vector3> Math_Normals(std::span<const Vector3> vertices, std::span<const uint32_t> triangles) {
    std::vector<Vector3> normals(vertices.size());
    for (size_t first = 0; first + 2 < triangles.size(); first += 3) {
        const auto corners = triangles.subspan(first, 3);
        const Vector3& middle = vertices[corners[1]];
        // The cross product isn't normalized yet: its length is twice the triangle's area, so
        // large triangles weigh more in the normals of shared vertices.
        const Vector3 face = (vertices[corners[2]] - middle).Cross(vertices[corners[0]] - middle);
        for (const uint32_t corner : corners) normals[corner] += face;
    }
    for (Vector3& normal : normals) normal = normal.Normalized();
    return normals;
}

std::vector<Vector4> Math_Tangents(std::span<const Vector3> vertices, std::span<const uint32_t> triangles,
                                   std::span<const Vector2> uv, std::span<const Vector3> normals) {
    std::vector<Vector3> alongU(vertices.size()), alongV(vertices.size());
    for (size_t first = 0; first + 2 < triangles.size(); first += 3) {
        const auto corners = triangles.subspan(first, 3);
        const Vector3 edge1 = vertices[corners[1]] - vertices[corners[0]];
        const Vector3 edge2 = vertices[corners[2]] - vertices[corners[0]];
        const auto [s1, t1] = uv[corners[1]] - uv[corners[0]];
        const auto [s2, t2] = uv[corners[2]] - uv[corners[0]];
        // Solves edge = s * U + t * V for both edges. With uv edges (1, 0) and (0, 1), r is 1, U
        // is edge1 and V is edge2.
        const float r = float(1 / (double(s1) * t2 - double(s2) * t1));
        for (const uint32_t corner : corners) {
            alongU[corner] += Weighed(t2, edge1, t1, edge2, r);
            alongV[corner] += Weighed(s1, edge2, s2, edge1, r);
        }
    }

    std::vector<Vector4> tangents;
    for (size_t vertex = 0; vertex < vertices.size(); ++vertex) {
        const Vector3 &n = normals[vertex], &t = alongU[vertex];
        // Takes out the part of t that runs along n, which leaves a tangent at a right angle to
        // it. This needs n to have length 1.
        const auto [x, y, z] = (t - n * n.Dot(t)).Normalized();
        // The sign in w is -1 where the texture is mirrored, that is where n × t points against
        // the direction of v.
        tangents.push_back({x, y, z, n.Cross(t).Dot(alongV[vertex]) >= 0 ? 1.f : -1.f});
    }
    return tangents;
}

std::vector<Vector3> Shape_CatmullRom(std::span<const Vector3> p, int segments, bool uniformly) {
    return SampleCurve(p, 1, segments, uniformly, [p](size_t i, float t) {
        // The first and last spans lack an outer neighbour, so the end position is used twice.
        return Math_CatmullRom(p[i == 0 ? 0 : i - 1], p[i], p[i + 1], p[std::min(i + 2, p.size() - 1)], t);
    });
}

std::vector<Vector3> Shape_QuadraticBezier(std::span<const Vector3> p, int segments, bool uniformly) {
    return SampleCurve(p, 2, segments, uniformly,
                       [p](size_t i, float t) { return Math_Bezier(p[i], p[i + 1], p[i + 2], t); });
}

std::vector<Vector3> Shape_CubicBezier(std::span<const Vector3> p, int segments, bool uniformly) {
    return SampleCurve(p, 3, segments, uniformly,
                       [p](size_t i, float t) { return Math_Bezier(p[i], p[i + 1], p[i + 2], p[i + 3], t); });
}

std::vector<Vector3> Shape_Rectangle(const Vector3& position, float width, float height) {
    return Around(position, {{0, 0}, {width, 0}, {width, height}, {0, height}, {0, 0}});
}

std::vector<Vector3> Shape_Ellipse(const Vector3& position, float width, float height, int segments) {
    const Vector3 radii{width * 0.5f, height * 0.5f, 0}, centre = position + radii;
    const float step = 2 * Vantle::Pi / float(segments);
    std::vector<Vector3> points;
    // Counting points instead of comparing angles gives exactly "segments" of them, however the
    // rounding errors of the summed angle fall. The first lies at the right end of the box's
    // middle.
    for (float angle = 0; int(points.size()) < segments; angle += step)
        points.push_back(centre + radii.Scaled({std::cos(angle), std::sin(angle), 0}));
    // A copy of the first point closes the outline exactly, which cos and sin of a full turn might
    // not.
    points.push_back(points.front());
    return points;
}

std::vector<Vector3> Shape_Cross(const Vector3& position, float width, float height) {
    return Around(position, {{0, 0}, {width, height}, {width, 0}, {0, height}});
}

std::vector<Vector3> Shape_Parallel(const Vector3& position, float width, float height) {
    return Around(position, {{0, 0}, {0, height}, {width, 0}, {width, height}});
}

std::vector<Vector3> Shape_Grid(const Vector3& position, float width, float height, int rows, int columns) {
    std::vector<Vector3> points;
    const auto addLines = [&](int cells, const Vector3& across, const Vector3& along) {
        Vector3 offset;
        // Starting at 1 leaves out the box's own edges: 3 columns over width 3 give lines at 1 and
        // 2 only.
        for (int line = 1; line < cells; ++line) {
            offset += across / float(cells);
            points.insert(points.end(), {position + offset, position + offset + along});
        }
    };
    addLines(columns, {width, 0, 0}, {0, height, 0});
    addLines(rows, {0, height, 0}, {width, 0, 0});
    return points;
}

}  // namespace Strokel
