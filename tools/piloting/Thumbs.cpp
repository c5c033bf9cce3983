/*
 * Gets at targets by stick, pad and glyph buttons, judging directions by where things show on the
 * screen. Reach goes to the first tile or visible menu item among a target's objects: SteerMarker
 * flicks the stick towards a tile, and WalkMenu presses whatever ButtonTowards gives until the
 * item is selected. Choose first looks for a glyph that names a button, and only without one does
 * it call Reach and press Action1. Both loops read the state afresh before each push and give up
 * after MostPresses.
 */
#include "piloting/Thumbs.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerIcon.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PlayerInput.h"
#include "piloting/Pilot.h"
#include "piloting/Sight.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Piloting::Thumbs {

using namespace Vantle;
using namespace Veskaran::QuorvelVantle;
using Veskaran::VantleCommon::InputController;

namespace {

// More than any menu has items, or the board tiles in a row.
constexpr int MostPresses = 16;
constexpr float SecondsAfterPress = 0.15f;

Vector2 WayBetween(const SceneObject& from, const SceneObject& to) {
    return (CardSurroundings::ToScreen(to) - CardSurroundings::ToScreen(from)).XY();
}

const TileController* MarkedTile() {
    return MapController::Instance()->GetTileController(PlayerInput::Instance()->SelectedTilePos());
}

bool SteerMarker(Pilot& pilot, const TileController& goal) {
    for (int pushes = 0; pushes < MostPresses; ++pushes) {
        const TileController* marked = MarkedTile();
        // The pointer serves as the answer: false when no tile is marked, true when the goal is.
        if (!marked || marked == &goal) return marked;
        pilot.FlickStick(WayBetween(marked->SceneObject(), goal.SceneObject()));
        // A flick that didn't move the marker would only be repeated, so the steering ends here.
        if (MarkedTile() == marked) break;
        pilot.Seconds(SecondsAfterPress);
    }
    return false;
}

PadControl ButtonTowards(const UIControllerSelection& menu, const UIControllerSelectionItem& goal) {
    using enum UIControllerSelectionInputType;
    using Mode = UIControllerSelectionMode;
    const auto* current = menu.CurrentItem();
    // Without a current item the way is zero, which falls through to the right bumper, right or
    // down, and so still gets the selection going.
    const Vector2 way = current ? WayBetween(current->SceneObject(), goal.SceneObject()) : Vector2::Zero;
    if (!HasAny(menu.InputType, DPad)) return way.x < 0 ? PadControl::LeftBumper : PadControl::RightBumper;
    // In an Advanced menu the longer axis wins: a way of (120, -40) gives right, (30, -40) gives
    // down, and a tie goes to the vertical.
    if (menu.Mode == Mode::Horizontal || (menu.Mode == Mode::Advanced && std::abs(way.x) > std::abs(way.y)))
        return way.x < 0 ? PadControl::DPadLeft : PadControl::DPadRight;
    return way.y > 0 ? PadControl::DPadUp : PadControl::DPadDown;
}

bool WalkMenu(Pilot& pilot, const WeakReference<UIControllerSelectionItem>& goal) {
    for (int presses = 0; presses < MostPresses; ++presses) {
        // Checked before each press, since the one before may have closed the menu or destroyed
        // the item.
        if (!goal || !goal->IsActiveAndEnabled() || !goal->Selection || !goal->Selection->Enabled()) break;
        if (InputController::Instance()->SelectedSceneObject() == &goal->SceneObject()) return true;
        pilot.PressPad(ButtonTowards(*goal->Selection.Target(), *goal.Target()));
        pilot.Seconds(SecondsAfterPress);
    }
    return false;
}

// The object is the word beside a glyph, or belongs to a button that has one on its tip.
const UIControllerIcon* GlyphFor(SceneObject& object) {
    // A glyph that has this very object as its label goes before one that is found below the
    // button.
    for (const auto* glyph : World::FindAll<UIControllerIcon>())
        if (glyph->HasLabel() && &glyph->Label->SceneObject() == &object) return glyph;
    const auto* button = object.ComponentAbove<UIButton>();
    return (button ? button->SceneObject() : object).ComponentBelow<UIControllerIcon>();
}

std::optional<PadControl> ButtonOfGlyph(SceneObject& object) {
    const UIControllerIcon* glyph = GlyphFor(object);
    const auto* button = object.ComponentAbove<UIButton>();
    // A glyph that doesn't show, or whose button can't be used now, offers no control.
    if (!glyph || !Sight::PlaceOf(glyph->SceneObject()) || (button && !button->IsInteractive())) return {};
    const InputAction* action =
        InputController::Instance()->ControllerActions().Find(glyph->InputActionName());
    if (!action || action->Bindings().empty()) return {};
    return std::get<PadControl>(action->Bindings().front());
}

}  // namespace

bool Reach(Pilot& pilot, const Target& target) {
    for (SceneObject* object : target.Objects()) {
        // The first tile or visible item decides. If it can't be reached, the objects after it
        // aren't tried.
        if (const auto* tile = object->Component<TileController>()) return SteerMarker(pilot, *tile);
        auto* item = object->ComponentAbove<UIControllerSelectionItem>();
        if (item && Sight::PlaceOf(*object)) return WalkMenu(pilot, item);
    }
    return false;
}

bool Choose(Pilot& pilot, const Target& target) {
    std::optional<PadControl> button;
    // Menu items are left out even if they bear a glyph, as they are to be reached and selected
    // instead.
    for (SceneObject* object : target.Objects())
        if (!button && !object->ComponentAbove<UIControllerSelectionItem>()) button = ButtonOfGlyph(*object);
    if (!button && !Reach(pilot, target)) return false;
    pilot.PressPad(button.value_or(PadControl::Action1));
    pilot.Seconds(SecondsAfterPress);
    return true;
}

}  // namespace Piloting::Thumbs
