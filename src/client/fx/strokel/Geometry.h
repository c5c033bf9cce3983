#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <vector>

#include "vantle/math/Vector3.h"
#include "vantle/math/Vector4.h"

// The mathematics of line meshes: curves, figures, intersections in the plane, normals and tangents.
namespace Strokel {

using Vantle::Vector2;
using Vantle::Vector3;
using Vantle::Vector4;

// A position as an argument; one in the plane has z 0.
struct Point : Vector3 {
    Point(float x, float y, float z = 0) : Vector3{x, y, z} {}
    Point(const Vector3& position) : Vector3(position) {}
    Point(Vector2 position) : Vector3(position.AddZ(0)) {}
};

// The same for a list of them, which is copied.
struct Path : std::vector<Vector3> {
    Path(std::initializer_list<Point> positions) : vector(positions.begin(), positions.end()) {}
    Path(std::vector<Vector3> positions) : vector(std::move(positions)) {}
    Path(const std::vector<Vector2>& positions) {
        for (const Vector2 position : positions) push_back(position.AddZ(0));
    }
};

Vector3 Math_Bezier(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t);
Vector3 Math_Bezier(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t);
// From p1 to p2.
Vector3 Math_CatmullRom(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t);

// Lines and triangles are measured by x and y only. The divider of two lines is 0 when they are parallel.
float Math_Divider(const Vector3& p1, const Vector3& p2, const Vector3& p3, const Vector3& p4);
// At the height of p2.
Vector3 Math_Intersection(const Vector3& p1, const Vector3& p2, const Vector3& p3, const Vector3& p4,
                          float div);
// Positive for a clockwise turn: twice the area of the triangle.
float Math_Orientation(const Vector3& p1, const Vector3& p2, const Vector3& p3);

std::vector<Vector3> Math_Normals(std::span<const Vector3> vertices, std::span<const uint32_t> triangles);
// Along the texture's x, with the handedness in w.
std::vector<Vector4> Math_Tangents(std::span<const Vector3> vertices, std::span<const uint32_t> triangles,
                                   std::span<const Vector2> uv, std::span<const Vector3> normals);

// Each curve is a polyline of so many segments, shared out evenly among its spans or by their lengths.
std::vector<Vector3> Shape_CatmullRom(std::span<const Vector3> positions, int segments, bool uniformly);
std::vector<Vector3> Shape_QuadraticBezier(std::span<const Vector3> positions, int segments, bool uniformly);
std::vector<Vector3> Shape_CubicBezier(std::span<const Vector3> positions, int segments, bool uniformly);

// The position is the lower left corner of the figure's box. Outlines end with their first position again.
std::vector<Vector3> Shape_Rectangle(const Vector3& position, float width, float height);
std::vector<Vector3> Shape_Ellipse(const Vector3& position, float width, float height, int segments);
// The figures below are pairs of points: the diagonals, the upright sides, the inner lines.
std::vector<Vector3> Shape_Cross(const Vector3& position, float width, float height);
std::vector<Vector3> Shape_Parallel(const Vector3& position, float width, float height);
std::vector<Vector3> Shape_Grid(const Vector3& position, float width, float height, int rows, int columns);

}  // namespace Strokel
