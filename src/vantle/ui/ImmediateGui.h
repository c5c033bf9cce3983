#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "vantle/math/Color.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

class Texture;

struct GuiRect {
    float x = 0, y = 0, Width = 0, Height = 0;
};

// Draws plain controls for developers, anew each frame, in pixels from the top left of the screen. A window
// supplies it; without one nothing is drawn.
class ImmediateGui {
public:
    // The space around a label, on each side.
    static constexpr Vector2 LabelMargin{4, 2};

    virtual ~ImmediateGui() = default;

    virtual void Label(const GuiRect& place, std::string_view text, const Color& color) = 0;
    virtual Vector2 Measure(std::string_view text) const = 0;
    // Without a texture, it fills the place.
    virtual void Picture(const GuiRect& place, const std::shared_ptr<Texture>& texture,
                         const Color& tint) = 0;
    // Until its end, places count from the group's corner, and nothing is drawn outside it.
    virtual void BeginGroup(const GuiRect& place) = 0;
    virtual void EndGroup() = 0;
    // Whether it was pressed.
    virtual bool Button(const GuiRect& place, std::string_view text) = 0;
    // The text after the player's changes.
    virtual std::string TextField(const GuiRect& place, std::string_view text) = 0;
    virtual void CopyToClipboard(std::string_view text) = 0;
};

}  // namespace Vantle
