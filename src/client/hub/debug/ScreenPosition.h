#pragma once

#include "vantle/ui/ImmediateGui.h"

// Places for the plain controls of developers' screens, in pixels from the top left.
namespace Veskaran::VantleCommon::ScreenPosition {

Vantle::GuiRect Fill();
// The corner is given for a screen of 960 by 640; the picture keeps its size.
Vantle::GuiRect Image(int x, int y, const Vantle::Texture& texture);
Vantle::GuiRect TopLeft(int width, int height, int margin);
Vantle::GuiRect TopRight(int width, int height, int margin);

}  // namespace Veskaran::VantleCommon::ScreenPosition
