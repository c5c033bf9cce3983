/*
 * Fills numbered shapes with positions, given directly or taken from a curve or an ellipse, and
 * writes a square for each position. The setters check their arguments and then store positions or
 * a texture step, which makes the mesh stale. The next draw in the base class applies the offsets
 * and calls Write.
 */
#include "client/fx/strokel/Points.h"

#include "client/fx/strokel/MeshWriter.h"

namespace Strokel {
namespace {

void WritePoint(MeshWriter& writer, const Vector3& point, float width, float step, const Color& color) {
    constexpr float RootOfEight = 2.828427f;
    Vector3 a{-1, 1, 0}, b{1, 1, 0};
    if (const std::optional<Vector3>& viewer = writer.Viewer()) {
        a = Vector3{viewer->z, viewer->z, -viewer->x - viewer->y}.Normalized();
        b = (*viewer - point).Cross(a).Normalized();
    }
    // A square of width 4 with step 2 ends at u = 2 and shows the texture twice. Step 0 means once
    // and must not reach the division.
    writer.AddSquare(point, a * width / RootOfEight, b * width / RootOfEight, step == 0 ? 1 : width / step,
                     color);
}

}  // namespace

void Points::Positions(int shape, Path positions) {
    if (Check("Positions", {IsShape(shape), {!positions.empty(), "positions.Length >= 1"}}))
        Store(shape, std::move(positions));
}

void Points::Positions_CatmullRom(int shape, const Path& positions, int segments, bool uniformly) {
    StoreCurve("Positions_CatmullRom", Shape_CatmullRom, 1, true, shape, positions, segments, uniformly);
}

void Points::Positions_QuadraticBezier(int shape, const Path& positions, int segments, bool uniformly) {
    // Spans share their end positions, so 5 positions make 2 spans; 9 points are then 8 pieces, 4
    // for each span.
    StoreCurve("Positions_QuadraticBezier", Shape_QuadraticBezier, 2, true, shape, positions, segments,
               uniformly);
}

void Points::Positions_CubicBezier(int shape, const Path& positions, int segments, bool uniformly) {
    StoreCurve("Positions_CubicBezier", Shape_CubicBezier, 3, true, shape, positions, segments, uniformly);
}

void Points::Positions_Ellipse(int shape, Point position, float length, int segments) {
    // Checked here first so that the log names the length; the other overload would report the
    // width.
    if (Check("Positions_Ellipse", {IsShape(shape), IsLength(length)}))
        Positions_Ellipse(shape, position, length, length, segments);
}

void Points::Positions_Ellipse(int shape, Point position, float width, float height, int segments) {
    if (!Check("Positions_Ellipse",
               {IsShape(shape), IsWidth(width), IsHeight(height), {segments >= 3, "segments >= 3"}}))
        return;
    std::vector<Vector3> outline = Shape_Ellipse(position, width, height, segments);
    outline.pop_back();
    Store(shape, std::move(outline));
}

void Points::Change_UV(int shape, float step) {
    // An infinite step would give width / step = 0, and so the same u on both sides of the square.
    if (Check("Change_UV", {IsStep(step), IsFinite(step), IsShape(shape)})) Restyle(shape).Fits.Set({step});
}

void Points::Change_UV_Segments(int shape, int segment, float step) {
    if (Check("Change_UV_Segments", {IsStep(step), IsFinite(step), IsShape(shape), IsSegment(segment)}))
        Restyle(shape).Fits.Set(segment, {step});
}

void Points::Write(MeshWriter& writer, std::string_view) const {
    for (size_t shape = 0; shape < _visual.size(); ++shape) {
        // Draw_Structure makes sure that each shape has a style before it calls this.
        const Style& style = _styles[shape];
        for (size_t i = 0; i < _visual[shape].size(); ++i)
            WritePoint(writer, _visual[shape][i], style.Widths[i], style.Fits[i].Step, style.Colors[i]);
    }
}

}  // namespace Strokel
