#pragma once

#include <string>
#include <vector>

#include "vantle/ui/ImmediateGui.h"

// Plain labels for developers' screens. Offsets are pixels from the top left.
namespace Veskaran::QuorvelVantle::GUIHelpers {

void DrawLabel(Vantle::ImmediateGui& gui, std::string_view label, Vantle::Vector2 offset = {});
// One below the other, cut off at 400 pixels' width and at 20 pixels' height for each.
void ListStrings(Vantle::ImmediateGui& gui, int startXOffset, int startYOffset,
                 const std::vector<std::string>& strings);

}  // namespace Veskaran::QuorvelVantle::GUIHelpers
