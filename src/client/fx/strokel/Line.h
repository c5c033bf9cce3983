#pragma once

#include "client/fx/strokel/ShapeObject.h"

namespace Strokel {

// Polylines as ribbons, with caps and joins.
class Line : public Creatable<Line, CappedShapeObject> {
public:
    void Positions(int shape, Path positions);
    void Positions_CatmullRom(int shape, const Path& positions, int segments, bool uniformly);
    void Positions_QuadraticBezier(int shape, const Path& positions, int segments, bool uniformly);
    void Positions_CubicBezier(int shape, const Path& positions, int segments, bool uniformly);
    void Positions_Rectangle(int shape, Point position, float length);
    void Positions_Rectangle(int shape, Point position, float width, float height);
    void Positions_Ellipse(int shape, Point position, float length, int segments);
    void Positions_Ellipse(int shape, Point position, float width, float height, int segments);

    // See TextureFit and Joins. A shape that joins its last segment to its first ends where it begins.
    void Change_UV(int shape, float step, bool correction);
    void Change_Joins(int shape, bool miter, int round, bool bevel, bool last, float limit, float angle,
                      float inaccuracy);

private:
    friend Creatable;
    Line(std::string name, Mode mode) : Creatable("Line", std::move(name), mode) {}

    int SegmentsOf(int positions) const override { return positions - 1; }
    void Write(MeshWriter& writer, std::string_view operation) const override;
};

}  // namespace Strokel
