/*
 * Lays a category's entries out as cells, scrolls them sideways and moves the selection by
 * gamepad. PopulateGrid fills _gridItems and _areas in step, so that one index, such as _current,
 * serves both. Each frame Settle aligns the resting page with whole cells, then the arrows and the
 * gamepad are looked after. A gamepad move isn't applied here but handed to the StorePanel above,
 * as a click on a cell is; SetSelected does the marking and scrolls the cell into view.
 */
#include "client/shop/store/StoreGridController.h"

#include <cmath>

#include "client/input/InputController.h"
#include "client/shop/store/StoreGridItem.h"
#include "client/shop/store/StorePanel.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Time.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIScrollView.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

SAVED_MEMBERS(StoreGridController, _gridItem1x1, _gridItem2x2, _gridItem4x2, _gridItem2x4, _gridItem4x4,
              _scrollView, _leftScroll, _rightScroll, _unitSize, _autoScrollAmount)

void StoreGridController::OnWake() {
    _left.Button = _leftScroll;
    _right.Button = _rightScroll;
    // Matches IsShowing, which starts as false; Arrow::Show acts only on a change and wouldn't
    // hide them.
    for (UIButton* arrow : {_leftScroll.Target(), _rightScroll.Target()})
        arrow->Transform().SetLocalScale({});
    _leftScroll->Clicked.Add(this, &StoreGridController::ScrollLeft);
    _rightScroll->Clicked.Add(this, &StoreGridController::ScrollRight);
}

void StoreGridController::OnUpdate() {
    Settle();
    UpdateScrollArrows();
    CheckControllerMovement();
}

// The cells.

const Prefab& StoreGridController::TemplateFor(StoreCellSize size) const {
    switch (size) {
        case StoreCellSize::TwoByTwo: return _gridItem2x2;
        case StoreCellSize::FourByTwo: return _gridItem4x2;
        case StoreCellSize::TwoByFour: return _gridItem2x4;
        case StoreCellSize::FourByFour: return _gridItem4x4;
        default: return _gridItem1x1;
    }
}

void StoreGridController::PopulateGrid(const StoreItems& storeItems, const StoreCategoryAsset& category) {
    ClearGrid();
    for (const StoreItemPtr& item : storeItems) {
        const StoreCellSize size = CellSizeOf(item->Config, category.IsFeatured);
        // Placed with regard to the cells before it, so the order of the entries shapes the grid.
        const GridArea area = PlaceCell(_areas, size);
        auto* cell = TemplateFor(size).Create<StoreGridItem>(_scrollView->Content);
        // Counted in units from the content's left edge and its vertical middle. A cell 2 wide at
        // column 2 has its middle at 3 units, or 336 with the default unit size; one as tall as
        // the grid sits at height 0, and each further row lies a unit lower.
        const Vector3 middle{float(area.Column) + float(area.Width) / 2,
                             float(StoreGridRows - area.Height) / 2 - float(area.Row), 0};
        cell->Transform().SetLocalPosition(middle * _unitSize);
        // Leaves the cell hidden until ShowItems.
        cell->Populate(item);
        _gridItems.emplace_back(cell);
        _areas.push_back(area);
    }
    // The content needs its final width before the view is arranged and reset.
    FillLastPage();
    RepositionGrid();
}

// Both bounds are strict, as a page may begin at a cell's edge: a cell 2 wide at column 4 is cut
// by column 5, but not by 4 or 6.
bool StoreGridController::CutsCell(int column) const {
    return std::ranges::any_of(_areas, [&](const GridArea& area) {
        return area.Column < column && column < area.Column + area.Width;
    });
}

// The last page begins with whole cells, so it may end with free columns.
void StoreGridController::FillLastPage() {
    const float width = _scrollView->ViewBounds().Size().x;
    // The 0.1 keeps a rounding error from losing a column. Say 8 columns are shown and the cells
    // end at 11: the last page would begin at 3. If a cell covers columns 2 and 3, that cuts it,
    // so the end moves to 12 and the page begins at 4.
    const int shown = int(width / _unitSize + 0.1f);
    int end = 0;
    for (const GridArea& area : _areas) end = std::max(end, area.Column + area.Width);
    while (end > shown && CutsCell(end - shown)) ++end;
    _scrollView->Content->SceneObject().Component<UIWidget>()->SetSize(
        {width + float(end - shown) * _unitSize, StoreGridRows * _unitSize});
}

void StoreGridController::ClearGrid() {
    for (StoreGridItem* cell : std::exchange(_gridItems, {})) {
        cell->SceneObject().SetActive(false);
        World::Destroy(cell->SceneObject());
    }
    _areas.clear();
    // An index into the emptied lists would be out of range. _lastPlace is kept, so that
    // ItemAtLastPlace still works once the grid is refilled.
    _current = -1;
}

void StoreGridController::ShowItems() {
    for (StoreGridItem* cell : _gridItems) cell->Show();
}

void StoreGridController::HideItems() {
    for (StoreGridItem* cell : _gridItems) cell->Hide();
}

void StoreGridController::SetSelected(const StoreItemPtr& storeItem, bool snapToPosition) {
    // Cleared before the search, so an entry that isn't in the grid leaves nothing marked.
    if (_current >= 0) _gridItems[size_t(std::exchange(_current, -1))]->Deselect();
    for (size_t index = 0; index < _gridItems.size(); ++index) {
        if (_gridItems[index]->Item() != storeItem) continue;
        _current = int(index);
        _lastPlace = _areas[index];
        _gridItems[index]->Select();
        StartRoutine(MoveToSelection(snapToPosition));
    }
}

StoreItemPtr StoreGridController::ItemAtLastPlace() const {
    // Only the upper left corner of the old place counts, so a cell of another size is found there
    // too.
    const GridArea corner{_lastPlace.Column, _lastPlace.Row};
    for (size_t index = 0; index < _gridItems.size(); ++index)
        if (_areas[index].Overlaps(corner)) return _gridItems[index]->Item();
    return _gridItems.empty() ? nullptr : _gridItems.back()->Item();
}

// Scrolling.

void StoreGridController::RepositionGrid() const {
    UILayout::ArrangeAll();
    _scrollView->ResetPosition();
}

void StoreGridController::ScrollBy(float amount) const {
    // A positive amount moves the content to the right and so reveals what lies to the left. It
    // counts from where the content is now, even in the middle of a glide.
    _scrollView->SpringTo(_scrollView->Content->LocalPosition().XY() + Vector2{amount, 0});
}

void StoreGridController::Settle() {
    if (_scrollView->IsDragging() || _scrollView->IsGliding()) return;
    // The column at the view's left edge, with a fraction. With the view beginning at -448, the
    // content at -1020 and units of 112, it is 572 / 112, about 5.1.
    const float edge =
        (_scrollView->ViewBounds().Min().x - _scrollView->Content->LocalPosition().x) / _unitSize;
    int column = int(std::lround(edge));
    // Goes on in the direction of the scroll, so that the page doesn't spring back. From column 4,
    // an edge at 5.1 rounds to 5; if that cuts a cell, the page goes on to 6.
    const int onwards = column < _firstColumn ? -1 : 1;
    while (CutsCell(column)) column += onwards;
    _firstColumn = column;
    // The threshold stops tiny rounding errors from starting a new spring each frame.
    if (std::abs(edge - float(column)) > 0.002f) ScrollBy((edge - float(column)) * _unitSize);
}

float StoreGridController::AmountItemOffPanel(const GridArea& cell) const {
    // The tolerance lets a cell flush with the edge count as visible. For a view beginning at
    // -448, a cell whose left side is at -500 gives 52 + 15 = 67; one beyond the right side gives
    // a negative amount.
    constexpr float Tolerance = 1, Margin = 15;
    const Bounds view = _scrollView->ViewBounds();
    const float left = _scrollView->Content->LocalPosition().x + float(cell.Column) * _unitSize;
    const float right = left + float(cell.Width) * _unitSize;
    if (left < view.Min().x - Tolerance) return view.Min().x - left + Margin;
    if (right > view.Max().x + Tolerance) return view.Max().x - right - Margin;
    return 0;
}

Routine StoreGridController::MoveToSelection(bool snap) {
    co_await NextFrame();
    // Read only after the wait, since by then another cell may be marked, or none.
    const float amount = _current < 0 ? 0 : AmountItemOffPanel(_areas[size_t(_current)]);
    if (amount == 0 || !_scrollView->CanMove()) co_return;
    snap ? _scrollView->MoveRelative({amount, 0}) : ScrollBy(amount);
}

void StoreGridController::UpdateScrollArrows() {
    bool hasMoreLeft = false, hasMoreRight = false;
    // With a gamepad the arrows stay hidden, because the selection does the scrolling.
    if (!InputController::Instance()->IsController() && _scrollView->CanMove())
        for (const GridArea& cell : _areas) {
            hasMoreLeft |= AmountItemOffPanel(cell) > 0;
            hasMoreRight |= AmountItemOffPanel(cell) < 0;
        }
    _left.Show(hasMoreLeft);
    _right.Show(hasMoreRight);
}

void StoreGridController::Arrow::Show(bool show) {
    // Called each frame; without this the tween would restart before it could finish.
    if (std::exchange(IsShowing, show) == show) return;
    Tween::StopAll(Button->Transform());
    Tween::To(Button->Transform(), 0.3f)
        .Scale(show ? 1.f : 0.f)
        .Ease(show ? EaseType::BackOut : EaseType::BackIn);
}

// The gamepad.

void StoreGridController::CheckControllerMovement() {
    constexpr float GridMoveDelay = 0.17f;
    const InputController& input = *InputController::Instance();
    if (!InputEnabled || !input.IsController() || ModalInput::IsBlocking()) return;
    const Vector2 stick = input.GetControllerLeftStickEightDirection();
    if (stick == Vector2{}) {
        // Lets the next push of the stick act at once. While it is held, moves come at least 0.17
        // seconds apart.
        _lastMove = -1;
        SelectDirection(input.ControllerRight(true, false) - input.ControllerLeft(true, false),
                        input.ControllerDown(true, false) - input.ControllerUp(true, false));
    } else if (const auto now = Time::RealTimeSinceStart(); now - _lastMove > GridMoveDelay) {
        _lastMove = now;
        // Up is positive on the stick, but rows count downwards, so up gives a row step of -1.
        SelectDirection((stick.x > 0) - (stick.x < 0), (stick.y < 0) - (stick.y > 0));
    }
}

void StoreGridController::SelectDirection(int columnStep, int rowStep) const {
    if (_gridItems.empty() || (columnStep == 0 && rowStep == 0)) return;
    // With nothing marked, a step in any direction takes the first cell. A negative result means
    // that there is no neighbour, and the selection stays.
    if (const int next = _current < 0 ? 0 : FindNeighbour(_areas, _current, columnStep, rowStep); next >= 0)
        SceneObject().ComponentAbove<StorePanel>()->ItemPressed(*_gridItems[size_t(next)].Target());
}

}  // namespace Veskaran::QuorvelVantle
