/*
 * Stores separate segments as pairs of positions and writes one quad strip piece for each pair,
 * with no joins between them. The setters for figures check their arguments and pass the points
 * from the Shape_ functions to Store. Styling by segment works with two kinds of index: offsets,
 * colors and widths are held by position, texture fits and caps by segment. Write relies on the
 * same split when it reads them back.
 */
#include "client/fx/strokel/Lines.h"

#include "client/fx/strokel/MeshWriter.h"

namespace Strokel {
namespace {

// Segment 3 owns positions 6 and 7, so both entries get the value and the segment looks uniform
// along its length.
template <class T>
void SetBothEnds(Attribute<T>& attribute, int segment, const T& value) {
    attribute.Set(2 * size_t(segment), value);
    attribute.Set(2 * size_t(segment) + 1, value);
}

}  // namespace

void Lines::Positions(int shape, Path positions) {
    // Write steps through the positions in twos, so an odd one at the end would belong to no
    // segment.
    if (Check("Positions", {IsShape(shape),
                            {positions.size() >= 2, "positions.Length >= 2"},
                            {positions.size() % 2 == 0, "positions.Length % 2 == 0"}}))
        Store(shape, std::move(positions));
}

void Lines::Positions_Cross(int shape, Point position, float length) {
    // The length is checked here under its own name; the overload then checks it again as width
    // and height.
    if (Check("Positions_Cross", {IsShape(shape), IsLength(length)}))
        Positions_Cross(shape, position, length, length);
}

void Lines::Positions_Cross(int shape, Point position, float width, float height) {
    // Gives two segments: number 0 rises from the lower left corner, number 1 runs from the lower
    // right to the upper left.
    if (Check("Positions_Cross", {IsShape(shape), IsWidth(width), IsHeight(height)}))
        Store(shape, Shape_Cross(position, width, height));
}

void Lines::Positions_Parallel(int shape, Point position, float length) {
    if (Check("Positions_Parallel", {IsShape(shape), IsLength(length)}))
        Positions_Parallel(shape, position, length, length);
}

void Lines::Positions_Parallel(int shape, Point position, float width, float height) {
    // Segment 0 is the left side and segment 1 the right, both running upwards.
    if (Check("Positions_Parallel", {IsShape(shape), IsWidth(width), IsHeight(height)}))
        Store(shape, Shape_Parallel(position, width, height));
}

void Lines::Positions_Grid(int shape, Point position, float length, int counts) {
    if (Check("Positions_Grid", {IsShape(shape), IsLength(length)}))
        Positions_Grid(shape, position, length, length, counts);
}

void Lines::Positions_Grid(int shape, Point position, float width, float height, int counts) {
    // The count is checked here so that a failure speaks of "counts" and not of rows or columns,
    // which the caller never passed.
    if (Check("Positions_Grid",
              {IsShape(shape), IsWidth(width), IsHeight(height), {counts >= 2, "counts >= 2"}}))
        Positions_Grid(shape, position, width, height, counts, counts);
}

void Lines::Positions_Grid(int shape, Point position, float length, int rows, int columns) {
    if (Check("Positions_Grid", {IsShape(shape), IsLength(length)}))
        Positions_Grid(shape, position, length, length, rows, columns);
}

void Lines::Positions_Grid(int shape, Point position, float width, float height, int rows, int columns) {
    // A grid has only inner lines, so 1 row or column would add none; 2 by 2 gives one upright and
    // one level line. The upright ones come first: with 3 rows and 4 columns, segments 0 to 2 are
    // upright and 3 to 4 level.
    if (Check("Positions_Grid", {IsShape(shape),
                                 IsWidth(width),
                                 IsHeight(height),
                                 {rows >= 2, "rows >= 2"},
                                 {columns >= 2, "columns >= 2"}}))
        Store(shape, Shape_Grid(position, width, height, rows, columns));
}

void Lines::Change_Offset_Segments(int shape, int segment, Point offset) {
    if (Check("Change_Offset_Segments", {IsShape(shape), IsSegment(segment)}))
        SetBothEnds<Vector3>(Restyle(shape).Offsets, segment, offset);
}

void Lines::Change_Color_Segments(int shape, int segment, const Color& color) {
    if (Check("Change_Color_Segments", {IsShape(shape), IsSegment(segment)}))
        SetBothEnds(Restyle(shape).Colors, segment, color);
}

void Lines::Change_Width_Segments(int shape, int segment, float width) {
    if (Check("Change_Width_Segments", {IsWidth(width), IsShape(shape), IsSegment(segment)}))
        SetBothEnds(Restyle(shape).Widths, segment, width);
}

void Lines::Change_UV(int shape, float step, bool correction) {
    // An infinite step would mean one texture over a joined length, which separate segments don't
    // have. In Write it would make u 0 at both ends.
    if (Check("Change_UV", {IsStep(step), IsFinite(step), IsShape(shape)}))
        Restyle(shape).Fits.Set({step, correction});
}

void Lines::Change_UV_Segments(int shape, int segment, float step, bool correction) {
    if (Check("Change_UV_Segments", {IsStep(step), IsFinite(step), IsShape(shape), IsSegment(segment)}))
        Restyle(shape).Fits.Set(segment, {step, correction});
}

void Lines::Change_Caps_Segments(int shape, int segment, Cap startCap, Cap endCap) {
    if (Check("Change_Caps_Segments", {IsShape(shape), IsSegment(segment)}))
        Restyle(shape).Ends.Set(segment, {startCap, endCap});
}

void Lines::Write(MeshWriter& writer, std::string_view) const {
    for (size_t shape = 0; shape < _visual.size(); ++shape) {
        const std::vector<Vector3>& positions = _visual[shape];
        const Style& style = _styles[shape];
        for (size_t first = 0; first + 1 < positions.size(); first += 2) {
            // Halving the position's number gives the segment: first 6 is segment 3, for the fit
            // here and for the caps below.
            const auto [step, correction] = style.Fits[first / 2];
            // The texture starts anew at 0 in each segment. Step 0 fits it once; length 3 with
            // step 2 shows it one and a half times.
            const float u = step == 0 ? 1 : Distance(positions[first], positions[first + 1]) / step;
            writer.AddSegment(positions, first, style, {0, u}, correction, style.Ends[first / 2]);
        }
    }
}

}  // namespace Strokel
