/*
 * Turns the gamepad's input into moves of the cursor over the grid, the transmogrify button and
 * the pool of slots. OnUpdate lets input through only while the InventoryState is current and its
 * grid can be used, handles tabs and pages, and leaves directions to ReadDirections. TryHighlight
 * then looks at where the cursor is and picks the mover for that place. The place itself is kept
 * in the InventoryState's HighlightedSlot and in the button's own state; what is kept here is the
 * time of the last stick move.
 */
#include "client/shop/inventory/InventoryStateGridController.h"

#include "client/shop/inventory/InventoryItemSlot.h"
#include "client/shop/inventory/InventoryState.h"
#include "client/shop/inventory/InventoryStateTransmogrify.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

namespace {

// The pool is walked as one row of this width too.
constexpr int GridColumns = InventoryState::ItemsPerLine;

}  // namespace

void InventoryStateGridController::OnWake() { _invState = SceneObject().Component<InventoryState>(); }

void InventoryStateGridController::OnUpdate() {
    if (!_invState->IsCurrentState() || !_invState->GridSelectEnabled() ||
        !InputController::Instance()->IsController())
        return;
    const auto& actions = InputController::Actions();
    // Under a sub-screen only the pages can be turned, not the tabs.
    if (!_invState->CurrentState() && actions.Bumpers().WasPressed())
        _invState->StepCategory(actions.Bumpers().Value() > 0 ? 1 : -1);
    if (actions.LeftTrigger().WasPressed())
        _invState->OnPrevPageSelect();
    else if (actions.RightTrigger().WasPressed())
        _invState->OnNextPageSelect();
    if (_invState->HighlightedSlot) ReadDirections();
}

// The pad steps once for each press; the stick goes on stepping while it is held.
void InventoryStateGridController::ReadDirections() {
    using enum Direction;
    const InputController& input = *InputController::Instance();
    const Vector2 stick = input.GetControllerLeftStickEightDirection();
    if (stick == Vector2{}) {
        // Back to -1 so that the next push of the stick steps at once, without waiting out
        // GridMoveDelay.
        _lastMove = -1;
        if (input.ControllerUp(true, false)) return TryHighlight(Up);
        if (input.ControllerDown(true, false)) return TryHighlight(Down);
        if (input.ControllerLeft(true, false)) return TryHighlight(Left);
        if (input.ControllerRight(true, false)) return TryHighlight(Right);
    } else if (Clock::UnscaledTime() - _lastMove > GridMoveDelay) {
        _lastMove = Clock::UnscaledTime();
        // A diagonal makes two steps, and the second starts from where the first has led.
        if (std::abs(stick.x) >= 0.5f) TryHighlight(stick.x < 0 ? Left : Right);
        if (std::abs(stick.y) >= 0.5f) TryHighlight(stick.y < 0 ? Down : Up);
    }
}

void InventoryStateGridController::TryHighlight(Direction direction) {
    // While the button is selected, the slot last highlighted is still remembered, and its index
    // gives the column: slot 12 gives column 2.
    InventoryItemSlot* current = _invState->HighlightedSlot;
    if (_invState->TransmogrifyState->HighlightingTrasmogrifyButton())
        LeaveButton(current->Index() % GridColumns, direction);
    else if (dynamic_cast<InventoryTransmogrifyItemSlot*>(current))
        MoveInPool(current->Index(), direction);
    else
        MoveInGrid(current->Index(), direction);
}

// Over the page's side the cursor goes on to the next page, and comes in at the other side.
void InventoryStateGridController::MoveInGrid(int current, Direction direction) {
    const int column = current % GridColumns;
    // Called only after the page has turned, so it sees the new page: from slot 5 leftwards the
    // cursor enters at slot 9, or at slot 0 where 9 is empty.
    const auto orFirst = [this](int index) { return GridSlot(index) ? index : 0; };
    int target = current;
    switch (direction) {
        case Direction::Left:
            if (column == 0) _invState->OnPrevPageSelect();
            target = column == 0 ? orFirst(current + GridColumns - 1) : current - 1;
            break;
        case Direction::Right:
            target = current + 1;
            if (column < GridColumns - 1 && GridSlot(target)) break;
            _invState->OnNextPageSelect();
            target = orFirst(current - column);
            break;
        case Direction::Up: target = current - GridColumns; break;
        case Direction::Down:
            target = current + GridColumns;
            // Here target stays an unfilled slot, so the code below leaves the button or pool slot
            // just chosen alone.
            if (!GridSlot(target) && IsTransmogrifying() && !MoveToButton()) MoveToPool(column);
            break;
    }
    InventoryItemSlot* slot = GridSlot(target);
    if (slot && slot != _invState->HighlightedSlot.Target()) _invState->SetHighlighted(slot);
}

// Over its right side, too, the grid goes on to the next page.
void InventoryStateGridController::MoveInPool(int current, Direction direction) {
    if (direction == Direction::Left && current > 0) MoveToPool(current - 1);
    if (direction == Direction::Right) {
        // Slot 4 is the last: the grid's page turns and the pool's cursor starts again at slot 0.
        if (current == GridColumns - 1) _invState->OnNextPageSelect();
        MoveToPool((current + 1) % GridColumns);
    }
    if (direction == Direction::Up && !MoveToButton()) MoveToFootOfColumn(current);
}

void InventoryStateGridController::LeaveButton(int column, Direction direction) {
    _invState->TransmogrifyState->TrySelectTransmogrifyButton(false);
    switch (direction) {
        case Direction::Left: return MoveToPool(0);
        case Direction::Right: return MoveToPool(GridColumns - 1);
        case Direction::Up: return MoveToFootOfColumn(column);
        case Direction::Down: return MoveToPool(column);
    }
}

bool InventoryStateGridController::MoveToButton() {
    if (!_invState->TransmogrifyState->TrySelectTransmogrifyButton(true)) return false;
    // Only hides the cursor; HighlightedSlot stays set for LeaveButton's column and for the check
    // in OnUpdate.
    _invState->HideHighlighted();
    return true;
}

void InventoryStateGridController::MoveToPool(int index) {
    const auto& pool = _invState->TransmogrifyState->Slots();
    if (index < std::ssize(pool)) _invState->SetHighlighted(pool[size_t(index)]);
}

void InventoryStateGridController::MoveToFootOfColumn(int column) {
    // With 12 slots filled, column 3 goes from 3 to 8 and stops, as 13 is empty. A column with
    // nothing in its top row gives way to column 0.
    int index = GridSlot(column) ? column : 0;
    while (GridSlot(index + GridColumns)) index += GridColumns;
    _invState->SetHighlighted(_invState->ItemSlots()[size_t(index)]);
}

InventoryItemSlot* InventoryStateGridController::GridSlot(int index) const {
    const auto& slots = _invState->ItemSlots();
    return index >= 0 && index < std::ssize(slots) && slots[size_t(index)]->ItemAsset() ? slots[size_t(index)]
                                                                                        : nullptr;
}

bool InventoryStateGridController::IsTransmogrifying() const {
    return _invState->CurrentState() == _invState->TransmogrifyState.Target();
}

}  // namespace Veskaran::QuorvelVantle
