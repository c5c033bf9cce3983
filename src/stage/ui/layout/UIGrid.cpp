/*
 * Sets the children on a grid of CellSize steps, but only when the list of them has changed.
 * Arrange compares the serials of the present cells with _placed; Reposition records them anew,
 * lets ResetPosition move the cells, and invalidates the layouts so that others can react to the
 * move.
 */
#include "stage/ui/layout/UIGrid.h"

#include <algorithm>

namespace Vantle {
namespace {

unsigned SerialOf(const Transform* child) { return child->SceneObject().Serial(); }

}  // namespace

SAVED_MEMBERS(UIGrid, Arrangement, MaxPerLine, CellSize, Pivot, HideInactive)

std::vector<Transform*> UIGrid::Cells() const {
    std::vector<Vantle::Transform*> cells = Transform().Children();
    std::erase_if(cells, [&](const Vantle::Transform* child) {
        return child->SceneObject().IsDoomed() || (HideInactive && !child->SceneObject().ActiveSelf());
    });
    return cells;
}

void UIGrid::Arrange() {
    // Order counts too, so swapped children are set anew. Changed fields alone aren't noticed here
    // and need a call to Reposition.
    if (!std::ranges::equal(Cells(), _placed, {}, SerialOf)) Reposition();
}

void UIGrid::Reposition() {
    const std::vector<Vantle::Transform*> cells = Cells();
    _placed.resize(cells.size());
    std::ranges::transform(cells, _placed.begin(), SerialOf);
    ResetPosition(cells);
    Invalidate();
}

void UIGrid::ResetPosition(const std::vector<Vantle::Transform*>& children) {
    const int count = int(children.size());
    if (count == 0) return;
    const int perLine = MaxPerLine > 0 ? std::min(MaxPerLine, count) : count;
    const auto cell = [&](int along, int line) {
        const Vector2 steps = Arrangement == GridArrangement::Horizontal
                                  ? Vector2{float(along), -float(line)}
                                  : Vector2{float(line), -float(along)};
        return steps.Scaled(CellSize);
    };
    const Vector2 pivot = PivotOffset(Pivot);
    // The offset of the pivot's cell within the full grid. Five cells, three to a line and 100
    // apart, reach to (200, -100): the top left pivot gives (0, 0), the bottom right one gives
    // (200, -100), even though no child stands there.
    const Vector2 origin = cell(perLine - 1, (count - 1) / perLine).Scaled({pivot.x, 1 - pivot.y});
    for (int i = 0; i < count; ++i)
        children[i]->SetLocalPosition(
            (cell(i % perLine, i / perLine) - origin).AddZ(children[i]->LocalPosition().z));
}

}  // namespace Vantle
