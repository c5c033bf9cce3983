/*
 * Works out rectangles from the current screen size at each call, so a resized window needs a new
 * call.
 */
#include "client/hub/debug/ScreenPosition.h"

#include <cmath>

#include "stage/render/Texture.h"
#include "stage/window/Screen.h"

namespace Veskaran::VantleCommon::ScreenPosition {

using Vantle::GuiRect;
using Vantle::Screen;

GuiRect Fill() { return {0, 0, Screen::Size().x, Screen::Size().y}; }

GuiRect Image(int x, int y, const Vantle::Texture& texture) {
    // On a screen 1920 wide, an x of 480 becomes 960.
    return {std::trunc(float(x) / 960 * Screen::Size().x), std::trunc(float(y) / 640 * Screen::Size().y),
            float(texture.Width()), float(texture.Height())};
}

GuiRect TopLeft(int width, int height, int margin) {
    return {float(margin), float(margin), float(width), float(height)};
}

GuiRect TopRight(int width, int height, int margin) {
    // Width 200 and margin 10 on a 1280 screen give 1070.
    return {float(Screen::Width() - width - margin), float(margin), float(width), float(height)};
}

}  // namespace Veskaran::VantleCommon::ScreenPosition
