/*
 * Replaces tags in a text with icons of the gamepad controls that do the named action. WithGlyphs
 * finds each tag's action in the controller set, GlyphOf picks a glyph from the action's bindings,
 * and GlyphPicture joins that glyph with the picture family of the current controller. The
 * bindings are read on each call, so a rebound action shows its new control the next time a text
 * is made.
 */
#include "client/input/ControllerGlyphs.h"

#include <algorithm>

#include "client/input/InputController.h"
#include "common/text/Format.h"
#include "common/text/Text.h"
#include "stage/input/ActionSet.h"
#include "stage/input/InputAction.h"

namespace Veskaran::QuorvelVantle {

ControllerIconAction GlyphOf(const Vantle::InputAction& action) {
    using enum Vantle::PadControl;
    using Glyph = ControllerIconAction;
    struct InputDeviceBindingSourceIconMap {
        Glyph IconAction;
        std::vector<Vantle::PadControl> SourceList;
        // False asks for every control in the list, as for a glyph that stands for two buttons
        // together.
        bool MatchAnySource = true;
    };
    // The first that matches counts.
    static const InputDeviceBindingSourceIconMap Rows[] = {
        {Glyph::Action1, {Action1}},
        {Glyph::Action2, {Action2}},
        {Glyph::Action3, {Action3}},
        {Glyph::Action4, {Action4}},
        {Glyph::BumpersCombined, {LeftBumper, RightBumper}, false},
        {Glyph::LeftBumper, {LeftBumper}},
        {Glyph::LeftTrigger, {LeftTrigger}},
        {Glyph::LeftThumbstickClick, {LeftStickButton}},
        {Glyph::RightBumper, {RightBumper}},
        {Glyph::RightTrigger, {RightTrigger}},
        {Glyph::RightThumbstickClick, {RightStickButton}},
        {Glyph::LeftThumbstick, {LeftStickUp, LeftStickDown, LeftStickLeft, LeftStickRight}},
        {Glyph::RightThumbstick, {RightStickUp, RightStickDown, RightStickLeft, RightStickRight}},
        {Glyph::DPadLeftRight, {DPadLeft, DPadRight}, false},
        {Glyph::DPadRight, {DPadRight}},
        {Glyph::DPadUpDown, {DPadUp, DPadDown}},
        {Glyph::ActionBack, {Back}},
        {Glyph::ActionStart, {Start}},
        {Glyph::DPadLeft, {DPadLeft}},
    };
    const auto isBound = [&](Vantle::PadControl control) { return action.HasBinding(control); };
    // Row order decides: bound to both bumpers, an action gets BumpersCombined because that row
    // precedes the single ones, while with the left one alone all_of fails there and LeftBumper
    // matches. DPadUpDown needs only one of its two directions.
    for (const auto& row : Rows)
        if (row.MatchAnySource ? std::ranges::any_of(row.SourceList, isBound)
                               : std::ranges::all_of(row.SourceList, isBound))
            return row.IconAction;
    return Glyph::None;
}

std::string GlyphPicture(ControllerIconAction glyph, VantleCommon::SupportedController controller) {
    using enum VantleCommon::SupportedController;
    if (glyph == ControllerIconAction::None || controller == None) return "";
    // PS3 and PS4 share one family of pictures, and the other controllers use the letters.
    return (controller == PS3 || controller == PS4 ? "pad/shapes-" : "pad/letters-") + NameOf(glyph);
}

std::string WithGlyphs(std::string text) {
    constexpr std::pair<std::string_view, std::string_view> Actions[] = {
        {"<aim_tile>", "ScrollMapLeft"},    {"<select_tile>", "SelectTile"},
        {"<go_to_cards>", "SelectCard"},    {"<end_turn_button>", "EndTurn"},
        {"<open_log>", "ToggleStatusFeed"}, {"<explain>", "WorldEncounter"}};
    VantleCommon::InputController& input = *VantleCommon::InputController::Instance();
    // A tag whose action is not in the set stays in the text as it is.
    for (const auto& [tag, name] : Actions)
        if (const Vantle::InputAction* action = input.ControllerActions().Find(name))
            text = Common::Replace(
                std::move(text), tag,
                Common::Format("[icon={0}]", GlyphPicture(GlyphOf(*action), input.CurrentController())));
    return text;
}

}  // namespace Veskaran::QuorvelVantle
