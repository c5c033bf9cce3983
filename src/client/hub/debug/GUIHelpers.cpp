#include "client/hub/debug/GUIHelpers.h"

#include <cmath>

#include "stage/render/Texture.h"
#include "stage/window/Screen.h"

namespace Veskaran::VantleCommon::ScreenPosition {

using Vantle::GuiRect;
using Vantle::Screen;

GuiRect Fill() { return {0, 0, Screen::Size().x, Screen::Size().y}; }

GuiRect Image(int x, int y, const Vantle::Texture& texture) {
    return {std::trunc(float(x) / 960 * Screen::Size().x), std::trunc(float(y) / 640 * Screen::Size().y),
            float(texture.Width()), float(texture.Height())};
}

GuiRect TopLeft(int width, int height, int margin) {
    return {float(margin), float(margin), float(width), float(height)};
}

GuiRect TopRight(int width, int height, int margin) {
    return {float(Screen::Width() - width - margin), float(margin), float(width), float(height)};
}

}  // namespace Veskaran::VantleCommon::ScreenPosition

namespace Veskaran::QuorvelVantle::GUIHelpers {

using Vantle::ImmediateGui;

void DrawLabel(ImmediateGui& gui, std::string_view label, Vantle::Vector2 offset) {
    const Vantle::Vector2 size = gui.Measure(label) + ImmediateGui::LabelMargin * 2;
    gui.Label({offset.x, offset.y, size.x, size.y}, label, Vantle::GuiColor::White);
}

void ListStrings(ImmediateGui& gui, int startXOffset, int startYOffset,
                 const std::vector<std::string>& strings) {
    gui.BeginGroup({float(startXOffset), float(startYOffset), 400, 20 * float(strings.size())});
    float y = 0;
    for (const std::string& text : strings) {
        const Vantle::Vector2 size = gui.Measure(text);
        gui.Label({0, y, size.x + ImmediateGui::LabelMargin.x * 2, size.y}, text, Vantle::GuiColor::White);
        y += std::trunc(size.y);
    }
    gui.EndGroup();
}

}  // namespace Veskaran::QuorvelVantle::GUIHelpers
