/*
 * Measures the children, gives each column the width of its widest cell and each row the height of
 * its tallest, then sizes the widget on this object and places the children inside it. Children
 * fill the rows from left to right and from the top down. _placed holds what was last set at each
 * index, so that Arrange touches a child only when its result has changed; Reposition empties it
 * to set them all again.
 */
#include "stage/ui/layout/UITable.h"

#include <algorithm>

#include "stage/ui/UITree.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Vantle {
namespace {

struct TableCell {
    Transform* Child;
    Bounds Own;  // in the child's space, so that a child may swell without pushing the others
};

std::vector<TableCell> CellsOf(const Transform& table) {
    std::vector<TableCell> cells;
    for (Transform* child : table.Children()) {
        const SceneObject& object = child->SceneObject();
        if (!object.ActiveSelf() || object.IsDoomed() || object.Component<UIAnchor>()) continue;
        const UIWidget* widget = object.Component<UIWidget>();
        // A child without a widget of its own is measured by those below it. Without any bounds it
        // takes no cell.
        if (const auto bounds = widget ? widget->LocalBounds() : UITree::WidgetBounds(*child, *child))
            cells.push_back({child, *bounds});
    }
    return cells;
}

// The place where each length begins, and last the one where the final length ends.
std::vector<float> Starts(const std::vector<float>& lengths, float spacing) {
    // Lengths of 30 and 50 with a spacing of 10 give 0, 40 and 90; the spacing after the last
    // length is taken off again.
    std::vector<float> starts{0};
    for (const float length : lengths) starts.push_back(starts.back() + length + spacing);
    if (!lengths.empty()) starts.back() -= spacing;
    return starts;
}

}  // namespace

SAVED_MEMBERS(UITable, Columns, Spacing, Padding, MinimumSize, CellAlignment, Pivot)

void UITable::Reposition() {
    _placed.clear();
    Arrange();
}

void UITable::Arrange() {
    const std::vector<TableCell> cells = CellsOf(Transform());
    // At least 1 even without children, since the number of columns is divided by below.
    const size_t columns =
        std::max<size_t>(Columns > 0 ? std::min<size_t>(Columns, cells.size()) : cells.size(), 1);
    // Rows are rounded up: five cells in two columns make (5 + 1) / 2 = 3.
    std::vector<float> widths(columns), heights((cells.size() + columns - 1) / columns);
    for (size_t i = 0; i < cells.size(); ++i) {
        widths[i % columns] = std::max(widths[i % columns], cells[i].Own.Size().x);
        heights[i / columns] = std::max(heights[i / columns], cells[i].Own.Size().y);
    }
    const std::vector<float> lefts = Starts(widths, Spacing.x), tops = Starts(heights, Spacing.y);
    const Vector2 content{lefts.back(), tops.back()};
    const Vector2 size{std::max(content.x + 2 * Padding.x, MinimumSize.x),
                       std::max(content.y + 2 * Padding.y, MinimumSize.y)};

    UIWidget* frame = SceneObject().Component<UIWidget>();
    if (frame) frame->SetSize(size);
    const Vector2 alignment = PivotOffset(CellAlignment);
    // The lower left of the content in this object's space. Where MinimumSize leaves spare room,
    // the alignment decides how much of it lies before the content.
    const Vector2 corner = Padding + (size - 2 * Padding - content).Scaled(alignment) -
                           size.Scaled(PivotOffset(frame ? frame->Pivot() : Pivot));

    _placed.resize(cells.size());
    for (size_t i = 0; i < cells.size(); ++i) {
        const auto& [child, own] = cells[i];
        const Vector2 room{widths[i % columns], heights[i / columns]};
        // Rows are counted from the top while y points up: with rows of 30 and 50 and a spacing of
        // 10, the content is 90 high, and the rows' lower edges lie at 90 - 0 - 30 = 60 and 90 -
        // 40 - 50 = 0.
        const Vector2 cell = corner + Vector2{lefts[i % columns], content.y - tops[i / columns] - room.y};
        // Taking off the lower left of the child's bounds makes those bounds, rather than the
        // child's origin, sit in the cell.
        const std::pair placed(child->SceneObject().Serial(),
                               cell + (room - own.Size().XY()).Scaled(alignment) - own.Min().XY());
        // The serial is compared as well, so that another child at the same index is placed even
        // if the position is equal. Invalidating only after a change lets the rounds come to an
        // end.
        if (std::exchange(_placed[i], placed) == placed) continue;
        child->SetLocalPosition(placed.second.AddZ(child->LocalPosition().z));
        Invalidate();
    }
}

}  // namespace Vantle
