/*
 * Declares a shape object that draws separate squares and has no caps. Creatable makes and
 * destroys it, the setters fill it, and the base class calls Write when a draw finds the mesh
 * stale.
 */
#pragma once

#include "client/fx/strokel/ShapeObject.h"

namespace Strokel {

// A square at each position. Where a figure has so many "segments", it has so many points.
class Points : public Creatable<Points, ShapeObject> {
public:
    void Positions(int shape, Path positions);
    void Positions_CatmullRom(int shape, const Path& positions, int segments, bool uniformly);
    void Positions_QuadraticBezier(int shape, const Path& positions, int segments, bool uniformly);
    void Positions_CubicBezier(int shape, const Path& positions, int segments, bool uniformly);
    void Positions_Ellipse(int shape, Point position, float length, int segments);
    void Positions_Ellipse(int shape, Point position, float width, float height, int segments);

    void Change_UV(int shape, float step);
    void Change_UV_Segments(int shape, int segment, float step);

private:
    friend Creatable;
    // Private, so that objects come from Creatable, which needs the friendship to call this. The
    // false leaves out the scene object for caps.
    Points(std::string name, Mode mode) : Creatable("Points", std::move(name), mode, false) {}

    int SegmentsOf(int positions) const override { return positions; }
    void Write(MeshWriter& writer, std::string_view operation) const override;
};

}  // namespace Strokel
