/*
 * Draws white labels whose boxes are measured from their text.
 */
#include "client/hub/debug/GUIHelpers.h"

#include <cmath>

namespace Veskaran::QuorvelVantle::GUIHelpers {

using Vantle::ImmediateGui;

void DrawLabel(ImmediateGui& gui, std::string_view label, Vantle::Vector2 offset) {
    // Doubled because the margin is needed on both sides.
    const Vantle::Vector2 size = gui.Measure(label) + ImmediateGui::LabelMargin * 2;
    gui.Label({offset.x, offset.y, size.x, size.y}, label, Vantle::Color::White);
}

void ListStrings(ImmediateGui& gui, int startXOffset, int startYOffset,
                 const std::vector<std::string>& strings) {
    // Positions inside the group count from its corner, so y starts at 0. Three strings get a
    // height of 60.
    gui.BeginGroup({float(startXOffset), float(startYOffset), 400, 20 * float(strings.size())});
    float y = 0;
    for (const std::string& text : strings) {
        const Vantle::Vector2 size = gui.Measure(text);
        gui.Label({0, y, size.x + ImmediateGui::LabelMargin.x * 2, size.y}, text, Vantle::Color::White);
        // Drops the fraction: a height of 15.6 moves the next label by 15.
        y += std::trunc(size.y);
    }
    gui.EndGroup();
}

}  // namespace Veskaran::QuorvelVantle::GUIHelpers
