/*
 * Turns gamepad input into a walk over a sorted list of menu items. Each update reads one request,
 * makes a direction of it according to the mode, and moves by list order, by links or by position;
 * after that the select button is handled. Two states are kept apart: the menu's own current item,
 * which outlasts a loss of control, and the one selection that InputController holds for the pad.
 * The menu acts only while navigation is on and a controller is in use, and it skips the tick in
 * which it took over.
 */
#include "client/input/UIControllerSelection.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "client/input/InputController.h"
#include "client/input/UIControllerSelectionItem.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Vector2;
using VantleCommon::InputController;

namespace {

// On a tie the upright direction wins, except in Horizontal mode. ReadRequest counts on both
// comparisons accepting equality, as bumpers give equal coordinates: {1, 1} is Up in Vertical and
// Right in Horizontal. In these two modes a request mainly along the other axis gives None.
UIControllerDirection DirectionOfRequest(Vector2 request, UIControllerSelectionMode mode) {
    using enum UIControllerDirection;
    using Mode = UIControllerSelectionMode;
    if (mode == Mode::None || request == Vector2::Zero) return None;
    const float sideways = std::abs(request.x), upright = std::abs(request.y);
    if (mode != Mode::Horizontal && upright >= sideways) return request.y > 0 ? Up : Down;
    if (mode != Mode::Vertical && sideways >= upright) return request.x > 0 ? Right : Left;
    return None;
}

// The serial settles equal orders. Both pointers are dereferenced, so ended items must be dropped
// from the list before it is searched or sorted with this.
struct UIControllerSelectionItemComparer {
    bool operator()(const UIControllerSelectionItem* a, const UIControllerSelectionItem* b) const {
        return std::pair(a->Order, a->SceneObject().Serial()) <
               std::pair(b->Order, b->SceneObject().Serial());
    }
};

// The lowest score wins: the distance ahead plus twice the distance aside. An item 100 ahead and
// 30 aside scores 160 and loses to one 150 straight ahead.
UIControllerSelectionItem* NearestTowards(
    UIControllerDirection direction, const UIControllerSelectionItem& from,
    const std::vector<Vantle::WeakReference<UIControllerSelectionItem>>& items) {
    using enum UIControllerDirection;
    const Vector2 ahead = direction == Up     ? Vector2{0, 1}
                          : direction == Down ? Vector2{0, -1}
                          : direction == Left ? Vector2{-1, 0}
                                              : Vector2{1, 0};
    UIControllerSelectionItem* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (UIControllerSelectionItem* item : items) {
        if (!item || item == &from || !item->IsActiveAndEnabled()) continue;
        const Vector2 way = (item->MovePosition() - from.MovePosition()).XY();
        // Swapping the coordinates of ahead gives the axis across it; its sign doesn't matter
        // because of the abs.
        const float along = way.Dot(ahead), aside = std::abs(way.Dot({ahead.y, ahead.x}));
        // Refuses what lies behind or more than four times as far aside as ahead: 10 ahead and 40
        // aside is just out, as 10 <= 40 / 4.
        if (along <= aside / 4 || along + 2 * aside >= least) continue;
        least = along + 2 * aside;
        nearest = item;
    }
    return nearest;
}

// A menu's current item need not be the pad's selection: another menu may have taken that, or it
// may have been cleared.
bool IsSelectedByPad(const UIControllerSelectionItem* item) {
    return item && InputController::Instance()->SelectedSceneObject() == &item->SceneObject();
}

}  // namespace

SAVED_MEMBERS(UIControllerSelection, Mode, InputType, SendOnClickMessage, _isNavigating)

void UIControllerSelection::OnWake() {
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &UIControllerSelection::OnControlSchemesChanged);
    _tickWasEnabled = Vantle::ActionSet::CurrentTick();
}

// The press that brings the gamepad in only shows where the selection stands.
void UIControllerSelection::OnControlSchemesChanged() {
    if (IsSteering() && _checkInput && IsActiveAndEnabled()) TakeSelection();
}

bool UIControllerSelection::IsSteering() const {
    return _isNavigating && InputController::Instance()->IsController();
}

void UIControllerSelection::SetEnabled(bool enabled) {
    // The flag is stored even when no controller is in use, so that OnControlSchemesChanged can
    // take the selection once one is.
    if (std::exchange(_isNavigating, enabled) == enabled || !InputController::Instance()->IsController())
        return;
    if (enabled) return TakeSelection();
    // Clears the pad's selection only if it stands on one of this menu's items; one that belongs
    // to another menu stays.
    if (std::ranges::any_of(_items, IsSelectedByPad)) InputController::Instance()->SetSelection(nullptr);
}

void UIControllerSelection::SetInputEnabled(bool enabled) {
    const bool comesBack = !std::exchange(_checkInput, enabled) && enabled;
    // Where moves also click, a menu without a current item is left alone, since TakeSelection
    // would move to an item and click it.
    if (comesBack && IsSteering() && (_currItem || !SendOnClickMessage) && IsActiveAndEnabled())
        TakeSelection();
}

void UIControllerSelection::TakeSelection() {
    // OnUpdate skips this tick and ReadSelectButton ignores select changes up to it, so the press
    // that opened the menu doesn't also click in it.
    _tickWasEnabled = Vantle::ActionSet::CurrentTick();
    if (IsForReading()) return;
    // Select brings back the current item without a click, while MoveNext also clicks if
    // SendOnClickMessage is set.
    if (_currItem && _currItem->IsActiveAndEnabled())
        Select(*_currItem.Target());
    else
        MoveNext();
}

void UIControllerSelection::AddItem(Item& item) {
    item.Selection = this;
    // Ended items go first, because the comparer below would dereference them.
    ForgetEndedItems();
    if (IndexOf(&item)) return;
    // The upper bound puts an item behind those that compare equal or lower, which keeps the list
    // sorted without a full sort.
    _items.insert(std::upper_bound(_items.begin(), _items.end(), &item, UIControllerSelectionItemComparer()),
                  &item);

    if (!item.StartsActive || Common::Platform::IsMobilePlatform()) return;
    Log::CheckWarn(LogTag::None, !_startItem, "You can only have one item that starts active");
    // A later item that starts active takes the place of an earlier one.
    _startItem = _currItem = &item;
    // A menu that isn't being walked mustn't take the selection from one that is.
    if (IsSteering()) MoveNow(item);
}

void UIControllerSelection::ClearItems() {
    _startItem = _currItem = nullptr;
    _items.clear();
}

void UIControllerSelection::ForgetEndedItems() {
    std::erase_if(_items, [](const auto& item) { return !item; });
}

std::optional<int> UIControllerSelection::IndexOf(const Item* item) const {
    const auto found = std::ranges::find(_items, item, &Vantle::WeakReference<Item>::Target);
    // A null item would match an entry whose object has ended, so it counts as not found.
    if (!item || found == _items.end()) return std::nullopt;
    return int(found - _items.begin());
}

void UIControllerSelection::SetSelection(Item* item) {
    if (!item) return;
    if (!IndexOf(item)) return ResetSelection();
    // Remembered even while the menu isn't steering; TakeSelection starts from it later.
    _currItem = item;
    if (!IsSteering()) return;
    // From a disabled item the walk goes on to the next one that can be selected.
    if (item->Enabled())
        Move(item);
    else
        MoveNext();
}

void UIControllerSelection::SetSelection(int index) {
    // The index counts living items only, so the ended ones are dropped before it is checked.
    ForgetEndedItems();
    if (InputController::Instance()->IsController() && index >= 0 && index < int(_items.size()))
        SetSelection(_items[size_t(index)].Target());
}

void UIControllerSelection::ResetSelection() {
    ForgetEndedItems();
    // Nothing happens if the start item is already current. Without a start item, the first in the
    // list serves as one.
    if (_items.empty() || (_startItem && CurrentItem() == StartItem())) return;
    _currItem = _startItem ? _startItem : _items.front();
    if (IsSteering()) Move(_currItem);
}

bool UIControllerSelection::Move(Item* item) {
    // The current item is accepted again when the pad's selection is elsewhere; that is how a menu
    // gets it back.
    if (!item || !item->IsActiveAndEnabled() || (item == CurrentItem() && IsSelectedByPad(item)))
        return false;
    MoveNow(*item);
    return true;
}

// A screen that makes its items at play numbers them only once they are here.
bool UIControllerSelection::MoveAlong(int step) {
    ForgetEndedItems();
    // Reading goes on where it was left.
    if (IsForReading() && !IsSelectedByPad(_currItem) && Move(_currItem)) return true;
    std::ranges::stable_sort(_items, UIControllerSelectionItemComparer(),
                             &Vantle::WeakReference<Item>::Target);
    const int count = int(_items.size());
    const std::optional<int> current = IndexOf(_currItem);
    // Without a current item the walk begins at its end of the list, and tries them all.
    const int start = current.value_or(step > 0 ? -1 : count);
    // With three items and the last one current, a step of 1 tries (2 + 1 + 3) % 3 = 0, then 1,
    // and stops before the current item. Adding count keeps the sum from going negative when
    // stepping back. An empty list never enters the loop, so nothing is divided by zero.
    for (int distance = 1; distance <= count - int(current.has_value()); ++distance)
        if (Move(_items[size_t((start + distance * step + count) % count)])) return true;
    return false;
}

void UIControllerSelection::Select(Item& item) {
    _currItem = &item;
    const Vantle::Camera* camera = Vantle::Camera::ForLayer(item.SceneObject().Layer());
    // The controller also gets the item's place on the screen, or zero if no camera draws its
    // layer.
    InputController::Instance()->SetSelection(
        &item.SceneObject(),
        camera ? camera->WorldToScreenPoint(item.MovePosition()) : Vantle::Vector3::Zero);
}

void UIControllerSelection::MoveNow(Item& item) {
    // Selects before clicking, so that whatever answers the click already finds this item current.
    Select(item);
    if (SendOnClickMessage) InputController::Click(item.SceneObject());
}

void UIControllerSelection::OnUpdate() {
    if (!IsSteering() || !_checkInput || Vantle::ActionSet::CurrentTick() == _tickWasEnabled) return;
    if (const std::optional<Vector2> request = ReadRequest()) {
        const UIControllerDirection direction = DirectionOfRequest(*request, Mode);
        // A refused move leaves LastDirection as it was.
        if (MoveTowards(direction)) LastDirection = direction;
    }
    // A menu for reading never clicks: there the select button ends the reading instead.
    IsForReading() ? EndReading() : ReadSelectButton();
}

// A player who goes on playing has read enough.
void UIControllerSelection::EndReading() const {
    const VantleCommon::InputActionsBase& actions = InputController::Actions();
    const bool goesOn =
        actions.DPad().WasPressed() || actions.LeftStick().WasPressed() || actions.Select().WasPressed();
    // _currItem is kept, and MoveAlong returns to it when reading begins again.
    if (goesOn && IsSelectedByPad(_currItem)) InputController::Instance()->SetSelection(nullptr);
}

std::optional<Vector2> UIControllerSelection::ReadRequest() {
    using enum UIControllerSelectionInputType;
    const VantleCommon::InputActionsBase& actions = InputController::Actions();
    const Vantle::InputAction& bumpers = actions.Bumpers();
    // Kept from while the bumper is held, because a tap is acted on at its release.
    if (bumpers.IsPressed()) {
        _bumperRepeatCount = bumpers.RepeatCount();
        _bumperValue = bumpers.Value();
    }
    // The first source that fires wins, in this order. SticksTaken silences both sticks but not
    // the D-pad.
    for (const auto& [type, action] : {std::pair(DPad, &actions.DPad()),
                                       {AnalogLeftStick, &actions.LeftStick()},
                                       {AnalogRightStick, &actions.RightStick()}})
        if (HasAny(InputType, type) && (type == DPad || !SticksTaken.IsHeld()) &&
            action->WasPressedOrRepeated())
            return action->Vector();

    // On a remote-play pad a held bumper stands for a trigger, so only a tap moves.
    const bool needsTap = !HasAny(InputType, Bumpers) && InputController::Instance()->IsRemoteVita();
    // A repeat count of 0 at release means a tap; a bumper held long enough to repeat doesn't move
    // the selection.
    const bool bumps =
        needsTap ? bumpers.WasReleased() && _bumperRepeatCount == 0 : bumpers.WasPressedOrRepeated();
    // The value goes into both coordinates, so that DirectionOfRequest finds a direction whichever
    // axis the mode reads.
    if (bumps && HasAny(InputType, Bumpers | VitaBumpers)) return Vector2{_bumperValue, _bumperValue};
    return std::nullopt;
}

bool UIControllerSelection::MoveTowards(UIControllerDirection direction) {
    using enum UIControllerDirection;
    if (direction == None) return false;
    const bool beginsToRead = IsForReading() && !IsSelectedByPad(_currItem);
    // Lists go back on Up and Left and forward otherwise. Reading that begins also comes this way,
    // since MoveAlong first reselects the item where it was left.
    if (Mode != UIControllerSelectionMode::Advanced || !_currItem || beginsToRead)
        return direction == Up || direction == Left ? MovePrevious() : MoveNext();
    Item& item = *_currItem.Target();
    // One link is enough to turn off the search by position; a side without a link then leads
    // nowhere.
    if (!item.Top && !item.Bottom && !item.Left && !item.Right)
        return Move(NearestTowards(direction, item, _items));
    const auto side = direction == Up     ? &Item::Top
                      : direction == Down ? &Item::Bottom
                      : direction == Left ? &Item::Left
                                          : &Item::Right;
    // Past those that aren't shown, of which there are fewer than items.
    Item* next = (item.*side).Target();
    // The limit also ends a ring of links between hidden items: with four items at most three are
    // passed, and Move refuses the last if it is hidden too.
    for (size_t passed = 1; next && !next->IsActiveAndEnabled() && passed < _items.size(); ++passed)
        next = (next->*side).Target();
    return Move(next);
}

void UIControllerSelection::ReadSelectButton() {
    const Vantle::InputAction& select = InputController::Actions().Select();
    // Only an item that the pad really stands on is clicked, and only by a change of the button
    // later than the tick of taking over.
    if (!IsSelectedByPad(_currItem) || !_currItem->IsActiveAndEnabled() ||
        select.UpdateTick() <= _tickWasEnabled)
        return;
    Vantle::SceneObject& object = _currItem->SceneObject();
    if (select.WasPressed()) {
        // The click comes with the press, not the release; the release only ends the pressed
        // state.
        object.Notify("OnPress", Vantle::Reach::Own, true);
        object.Notify("OnClick");
    } else if (select.WasReleased()) {
        object.Notify("OnPress", Vantle::Reach::Own, false);
    }
}

}  // namespace Veskaran::QuorvelVantle
