#pragma once

#include <string>
#include <string_view>

namespace Vantle {

struct GuiRect {
    float x = 0, y = 0, Width = 0, Height = 0;
};

enum class GuiColor { White, Black, Red, Yellow };

// Draws plain controls for developers, anew each frame, in pixels from the top left of the screen. A window
// supplies it; without one nothing is drawn.
class ImmediateGui {
public:
    virtual ~ImmediateGui() = default;

    virtual void Label(const GuiRect& place, std::string_view text, GuiColor color) = 0;
    // Whether it was pressed.
    virtual bool Button(const GuiRect& place, std::string_view text) = 0;
    // The text after the player's changes.
    virtual std::string TextField(const GuiRect& place, std::string_view text) = 0;
    virtual void CopyToClipboard(std::string_view text) = 0;
};

}  // namespace Vantle
