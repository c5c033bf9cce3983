/*
 * Stores the positions of polylines, either given or computed by the Shape_ functions, and writes
 * them as textured ribbons. Each setter passes its arguments through Check first and changes the
 * shape only if that succeeds. Write lays down the quads of all shapes and then lets a LineJoiner
 * close the gaps at their corners, which it finds by vertex number, so this order is essential.
 */
#include "client/fx/strokel/Line.h"

#include <cmath>

#include "client/fx/strokel/LineJoiner.h"
#include "client/fx/strokel/MeshWriter.h"

namespace Strokel {
namespace {

void WriteRibbon(MeshWriter& writer, std::span<const Vector3> positions, const Style& style) {
    const auto [step, correction] = style.Fits[0];
    const float total = LengthOf(positions);
    float covered = 0;
    for (size_t first = 0; first + 1 < positions.size(); ++first) {
        const float length = Distance(positions[first], positions[first + 1]);
        // Step 0 fits the texture once to each segment. Otherwise u counts repeats from 0 in each
        // segment: length 2 with step 0.5 ends at 4.
        Vector2 u{0, step == 0 ? 1 : length / step};
        // An infinite step stretches one texture over the whole polyline: lengths 1 and 3 get 0 to
        // 0.25 and 0.25 to 1. A total of 0 is left out to avoid dividing by it.
        if (std::isinf(step) && total > 0) u = Vector2{covered, covered + length} / total;
        covered += length;

        // Only the two outer ends of the polyline get caps. With two positions, the single segment
        // gets both.
        const Caps caps{first == 0 ? style.Ends[0].Start : Cap::None,
                        first + 2 == positions.size() ? style.Ends[0].End : Cap::None};
        writer.AddSegment(positions, first, style, u, correction, caps);
    }
}

}  // namespace

void Line::Positions(int shape, Path positions) {
    if (Check("Positions", {IsShape(shape), {positions.size() >= 2, "positions.Length >= 2"}}))
        Store(shape, std::move(positions));
}

void Line::Positions_CatmullRom(int shape, const Path& positions, int segments, bool uniformly) {
    StoreCurve("Positions_CatmullRom", Shape_CatmullRom, 1, false, shape, positions, segments, uniformly);
}

void Line::Positions_QuadraticBezier(int shape, const Path& positions, int segments, bool uniformly) {
    StoreCurve("Positions_QuadraticBezier", Shape_QuadraticBezier, 2, false, shape, positions, segments,
               uniformly);
}

void Line::Positions_CubicBezier(int shape, const Path& positions, int segments, bool uniformly) {
    StoreCurve("Positions_CubicBezier", Shape_CubicBezier, 3, false, shape, positions, segments, uniformly);
}

void Line::Positions_Rectangle(int shape, Point position, float length) {
    // Checks the length under its own name before it becomes width and height, which the other
    // overload checks again.
    if (Check("Positions_Rectangle", {IsShape(shape), IsLength(length)}))
        Positions_Rectangle(shape, position, length, length);
}

void Line::Positions_Rectangle(int shape, Point position, float width, float height) {
    if (Check("Positions_Rectangle", {IsShape(shape), IsWidth(width), IsHeight(height)}))
        Store(shape, Shape_Rectangle(position, width, height));
}

void Line::Positions_Ellipse(int shape, Point position, float length, int segments) {
    if (Check("Positions_Ellipse", {IsShape(shape), IsLength(length)}))
        Positions_Ellipse(shape, position, length, length, segments);
}

void Line::Positions_Ellipse(int shape, Point position, float width, float height, int segments) {
    if (Check("Positions_Ellipse",
              {IsShape(shape), IsWidth(width), IsHeight(height), {segments >= 3, "segments >= 3"}}))
        Store(shape, Shape_Ellipse(position, width, height, segments));
}

void Line::Change_UV(int shape, float step, bool correction) {
    // Unlike Lines, this has no IsFinite check, since WriteRibbon and LineJoiner::TextureLength
    // have a case for an infinite step.
    if (Check("Change_UV", {IsStep(step), IsShape(shape)})) Restyle(shape).Fits.Set({step, correction});
}

void Line::Change_Joins(int shape, bool miter, int round, bool bevel, bool last, float limit, float angle,
                        float inaccuracy) {
    // A round of 0 turns round joins off. The angle is in radians and serves as a divisor in
    // LineJoiner::AddRound, so it must not be 0.
    if (Check("Change_Joins", {{round >= 0, "round >= 0"},
                               {limit > 0, "limit > 0f"},
                               {angle > 0, "angle > 0f"},
                               {inaccuracy > 0, "inaccuracy > 0f"},
                               IsShape(shape)}))
        Restyle(shape).Joins = {miter, round, bevel, last, limit, angle, inaccuracy};
}

// The ribbons of all shapes come first, then the round pieces, then the bevels.
void Line::Write(MeshWriter& writer, std::string_view operation) const {
    for (size_t shape = 0; shape < _visual.size(); ++shape)
        WriteRibbon(writer, _visual[shape], _styles[shape]);

    LineJoiner joiner(writer.Main());
    uint32_t firstVertex = 0;
    for (size_t shape = 0; shape < _visual.size(); ++shape) {
        // An empty shape has no quads, and its size() - 1 would wrap around.
        if (_visual[shape].empty()) continue;
        if (!joiner.Join(_visual[shape], _styles[shape], firstVertex))
            Log::Warning(LogLine(operation, "used all \"round[" + std::to_string(shape) + "]\""));
        // Joiner and writer must agree on four vertices per segment: after a shape of 3 positions
        // the next one starts at vertex 8. The vertices of round pieces are appended behind all
        // quads and don't shift these numbers.
        firstVertex += 4 * uint32_t(_visual[shape].size() - 1);
    }
    joiner.Finish();
}

}  // namespace Strokel
