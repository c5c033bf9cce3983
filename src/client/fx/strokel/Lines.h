/*
 * Declares a shape object made of unconnected segments, which are set as lists or figures and can
 * be styled one at a time. The setters fill the shapes, and the two overrides tell the base class
 * how positions turn into segments and into a mesh.
 */
#pragma once

#include "client/fx/strokel/ShapeObject.h"

namespace Strokel {

// Separate segments: positions 2k and 2k + 1 are segment k.
class Lines : public Creatable<Lines, CappedShapeObject> {
public:
    void Positions(int shape, Path positions);
    void Positions_Cross(int shape, Point position, float length);
    void Positions_Cross(int shape, Point position, float width, float height);
    void Positions_Parallel(int shape, Point position, float length);
    void Positions_Parallel(int shape, Point position, float width, float height);
    void Positions_Grid(int shape, Point position, float length, int counts);
    void Positions_Grid(int shape, Point position, float width, float height, int counts);
    // An integer as the fourth argument selects this overload: (0, p, 4, 2, 3) means length 4, 2
    // rows and 3 columns, while (0, p, 4, 2.f, 3) means 4 by 2 with counts 3.
    void Positions_Grid(int shape, Point position, float length, int rows, int columns);
    void Positions_Grid(int shape, Point position, float width, float height, int rows, int columns);

    void Change_Offset_Segments(int shape, int segment, Point offset);
    void Change_Color_Segments(int shape, int segment, const Color& color);
    void Change_Width_Segments(int shape, int segment, float width);
    void Change_UV(int shape, float step, bool correction);
    void Change_UV_Segments(int shape, int segment, float step, bool correction);
    void Change_Caps_Segments(int shape, int segment, Cap startCap, Cap endCap);

private:
    friend Creatable;
    Lines(std::string name, Mode mode) : Creatable("Lines", std::move(name), mode) {}

    int SegmentsOf(int positions) const override { return positions / 2; }
    void Write(MeshWriter& writer, std::string_view operation) const override;
};

}  // namespace Strokel
