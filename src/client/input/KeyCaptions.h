#pragma once

#include <string>
#include <string_view>

#include "stage/input/InputAction.h"

namespace Veskaran::QuorvelVantle {

// The words on a key or on a button of the mouse, in the current language. Empty for a gamepad's control,
// which has a glyph.
std::string CaptionOf(const Vantle::Binding& binding);
// The caption of the first key or mouse button that the action has, whatever device is in use.
std::string KeyCaptionOf(std::string_view actionName);

}  // namespace Veskaran::QuorvelVantle
