#pragma once

#include <string>

#include "client/input/InputEnums.h"

namespace Vantle {
class InputAction;
}

namespace Veskaran::QuorvelVantle {

ENUM(ControllerIconAction, int, None, Action1, Action2, Action3, Action4, BumpersCombined, LeftBumper,
     LeftTrigger, LeftThumbstickClick, RightBumper, RightTrigger, RightThumbstickClick, LeftThumbstick,
     RightThumbstick, DPadRight, DPadUpDown, ActionBack, ActionStart, DPadLeft, DPadLeftRight)

// The glyph for the controls that the action is bound to, or None.
ControllerIconAction GlyphOf(const Vantle::InputAction& action);
// The picture's name; empty for no glyph and for no controller.
std::string GlyphPicture(ControllerIconAction glyph, VantleCommon::SupportedController controller);
// For texts that tell what a gamepad does: the glyph in place of each tag, such as "<select_tile>".
std::string WithGlyphs(std::string text);

}  // namespace Veskaran::QuorvelVantle
