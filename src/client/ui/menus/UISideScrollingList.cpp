/*
 * Holds a list of named values and the index of the current one, whose name the label shows. Arrow
 * clicks and sideways gamepad input both end in Step, which wraps the index and raises an event.
 * Step and the setters go through SetCurrentIndex, which checks the range and writes the label.
 */
#include "client/ui/menus/UISideScrollingList.h"

#include <algorithm>
#include <cmath>

#include "client/input/InputController.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/ui/menus/ModalInput.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(UISideScrollingList, Label, PreviousButton, NextButton, ControllerSelectionItem, EnabledColor,
              DisabledColor)

void UISideScrollingList::OnWake() {
    PreviousButton->Clicked.Add(this, &UISideScrollingList::OnClickPreviousButton);
    NextButton->Clicked.Add(this, &UISideScrollingList::OnClickNextButton);
    // Applies the stored flag to the arrows and to the label's colour, which otherwise keep their
    // own look until the first call.
    SetInteractionEnabled(_interactionEnabled);
}

void UISideScrollingList::AddItem(std::string name, std::any item) {
    _items.push_back({std::move(name), std::move(item)});
    // The first item becomes current at once so that the label has a name to show; later ones
    // leave the choice alone.
    if (ItemCount() == 1) SetCurrentIndex(0);
}

void UISideScrollingList::ClearItems() {
    _items.clear();
    // The label keeps its old text until an item is added.
    _currentIndex = 0;
}

// The current value stays current, unless it is the one that goes.
void UISideScrollingList::RemoveItem(int index) {
    if (!Has(index)) return;
    _items.erase(_items.begin() + index);
    // With 3 current, removing 1 gives 2, removing 4 leaves 3, and removing 3 itself falls back to
    // 0.
    _currentIndex = index == _currentIndex ? 0 : _currentIndex - int(index < _currentIndex);
    SetCurrentIndex(_currentIndex);
}

int UISideScrollingList::IndexOfName(std::string_view name) const {
    const auto found = std::ranges::find(_items, name, &Item::Name);
    // Of equal names the first one is found.
    return found == _items.end() ? -1 : int(found - _items.begin());
}

void UISideScrollingList::Rename(int index, std::string name) {
    if (!Has(index)) return;
    _items[size_t(index)].Name = std::move(name);
    // Choosing the same index again rewrites the label, in case the current item was the one
    // renamed.
    SetCurrentIndex(_currentIndex);
}

void UISideScrollingList::SetCurrentIndex(int index) {
    // Also catches the -1 of a failed lookup, so that an unknown name or value keeps the current
    // choice.
    if (!Has(index)) return;
    _currentIndex = index;
    Label->SetText(GetCurrentItemName());
}

void UISideScrollingList::SetInteractionEnabled(bool enabled) {
    _interactionEnabled = enabled;
    PreviousButton->SetInteractive(enabled);
    NextButton->SetInteractive(enabled);
    Label->SetColor(enabled ? EnabledColor : DisabledColor);
}

void UISideScrollingList::Step(int direction) {
    if (ItemCount() < 2) return;
    // Adding the count keeps the remainder from going negative: of 4 items, a step back from 0
    // gives 3 % 4 = 3, and a step on from 3 gives 8 % 4 = 0. Listeners are told afterwards and so
    // read the new item.
    SetCurrentIndex((_currentIndex + direction + ItemCount()) % ItemCount());
    (direction < 0 ? OnSelectPrevious : OnSelectNext).Raise();
}

void UISideScrollingList::OnUpdate() {
    if (!_interactionEnabled || !ControllerSelectionItem || !ControllerSelectionItem->IsCurrent()) return;
    if (!InputController::Instance()->IsController() || ModalInput::IsBlocking()) return;
    const VantleCommon::InputActionsBase& actions = InputController::Actions();
    const Vantle::Vector2 stick = actions.LeftStick().Vector();
    // A stick that is pushed mostly up or down doesn't step, so moving between rows leaves the
    // value alone. The else allows one step a frame at most.
    if (actions.LeftStickHorizontal().WasPressedOrRepeated() && std::abs(stick.x) > std::abs(stick.y))
        Step(stick.x < 0 ? -1 : 1);
    else if (actions.DPadHorizontal().WasPressedOrRepeated())
        Step(actions.DPadHorizontal().Value() < 0 ? -1 : 1);
}

}  // namespace Veskaran::QuorvelVantle
