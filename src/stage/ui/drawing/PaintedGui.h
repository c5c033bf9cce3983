/*
 * Implements the immediate controls with a painter, a stack of nested groups, and one geometry and
 * mesh that the controls share. What must outlast a single control call, such as the open groups
 * and the focused field, is kept here.
 */
#pragma once

#include <optional>
#include <vector>

#include "stage/Forward.h"
#include "stage/render/Mesh.h"
#include "stage/ui/drawing/UIGeometry.h"
#include "vantle/math/Rect.h"
#include "vantle/ui/ImmediateGui.h"

namespace Vantle {

// Paints the scripts' immediate controls on top of a frame.
class PaintedGui : public ImmediateGui {
public:
    void Draw(Painter& painter);

    void Label(const GuiRect& place, std::string_view text, const Color& color) override;
    Vector2 Measure(std::string_view text) const override;
    void Picture(const GuiRect& place, const TexturePtr& texture, const Color& tint) override;
    void BeginGroup(const GuiRect& place) override;
    void EndGroup() override;
    bool Button(const GuiRect& place, std::string_view text) override;
    std::string TextField(const GuiRect& place, std::string_view text) override;
    void CopyToClipboard(std::string_view text) override;

private:
    struct Group {
        Vector2 TopLeft;
        Rect Visible;
    };

    // In pixels from the lower left.
    Rect OnScreen(const GuiRect& place) const;
    bool IsUnderMouse(const GuiRect& place) const;
    void Box(const GuiRect& place, std::string_view text, const Color& fill);
    void Paint(const GuiRect& place);

    // Not owned. Null until a painter has been set.
    Painter* _painter = nullptr;
    std::vector<Group> _groups;  // the screen first
    // Kept as a rectangle, since an immediate control has no object of its own to hold the focus.
    // Empty while no field has it.
    std::optional<Rect> _focusedField;
    UIGeometry _geometry;
    Mesh _mesh;
};

}  // namespace Vantle
