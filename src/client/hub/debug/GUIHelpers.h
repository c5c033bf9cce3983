#pragma once

#include <string>
#include <vector>

#include "vantle/ui/ImmediateGui.h"

// For the plain controls of developers' screens. Places are pixels from the top left.
namespace Veskaran::VantleCommon::ScreenPosition {

Vantle::GuiRect Fill();
// The corner is given for a screen of 960 by 640; the picture keeps its size.
Vantle::GuiRect Image(int x, int y, const Vantle::Texture& texture);
Vantle::GuiRect TopLeft(int width, int height, int margin);
Vantle::GuiRect TopRight(int width, int height, int margin);

}  // namespace Veskaran::VantleCommon::ScreenPosition

namespace Veskaran::QuorvelVantle::GUIHelpers {

void DrawLabel(Vantle::ImmediateGui& gui, std::string_view label, Vantle::Vector2 offset = {});
// One below the other, cut off at 400 pixels' width and at 20 pixels' height for each.
void ListStrings(Vantle::ImmediateGui& gui, int startXOffset, int startYOffset,
                 const std::vector<std::string>& strings);

}  // namespace Veskaran::QuorvelVantle::GUIHelpers
