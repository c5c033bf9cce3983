/*
 * Draws simple labels, boxes, buttons and text fields anew on each call, with no object kept for
 * them. Draw sets up the outermost group and lets the world call back; each call turns its place
 * into screen space, fills _geometry and paints it at once, so later calls cover earlier ones. The
 * stack of groups gives both the origin and the visible part, for drawing and for the mouse alike.
 */
#include "stage/ui/drawing/PaintedGui.h"

#include "stage/input/Mouse.h"
#include "stage/render/Painter.h"
#include "stage/ui/drawing/WidgetMaterial.h"
#include "stage/ui/text/TextLayout.h"
#include "stage/ui/text/TextQuads.h"
#include "stage/window/Desktop.h"
#include "vantle/input/Keyboard.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

constexpr float GuiFontSize = 16;
constexpr Color IdleBox{.15f, .15f, .15f, .85f}, LitBox{.35f, .35f, .35f, .9f};

TextLayout GuiLayout(std::string_view text) {
    TextLayout layout(text, Font::Named("Text"), FontStyle::Normal, false);
    layout.Arrange({GuiFontSize});
    return layout;
}

}  // namespace

void PaintedGui::Draw(Painter& painter) {
    _painter = &painter;
    // The outermost group starts at the top left, which on screen is y = the viewport's height.
    _groups.assign(1, {{0, painter.Viewport().height}, painter.Viewport()});
    World::DrawGui(*this);
    painter.StopClipping();
}

Rect PaintedGui::OnScreen(const GuiRect& place) const {
    const Vector2 corner = _groups.back().TopLeft;
    // Places count down from the top, the screen up from the bottom: in a height of 720, y = 10
    // with a height of 20 gives 690.
    return {corner.x + place.x, corner.y - place.y - place.Height, place.Width, place.Height};
}

bool PaintedGui::IsUnderMouse(const GuiRect& place) const {
    // What a group cuts off doesn't answer the mouse.
    return OnScreen(place).Intersection(_groups.back().Visible).Contains(Mouse::Position());
}

void PaintedGui::BeginGroup(const GuiRect& place) {
    const Rect area = OnScreen(place);
    // The corner is kept uncut, so a group partly out of sight doesn't shift what is in it.
    _groups.push_back({{area.x, area.Max().y}, area.Intersection(_groups.back().Visible)});
}

void PaintedGui::EndGroup() {
    // The outermost group stays, since the other methods read the last one without asking.
    if (_groups.size() > 1) _groups.pop_back();
}

Vector2 PaintedGui::Measure(std::string_view text) const { return GuiLayout(text).Size(); }

void PaintedGui::Label(const GuiRect& place, std::string_view text, const Color& color) {
    const Rect area = OnScreen(place);
    TextQuads{{area.x, area.Max().y}, 1, color}.AddText(GuiLayout(text), _geometry);
    Paint(place);
}

void PaintedGui::Picture(const GuiRect& place, const TexturePtr& texture, const Color& tint) {
    const Rect area = OnScreen(place);
    _geometry.AddQuad(texture ? texture : Texture::White(), {area.Min(), area.Max()}, {{0, 0}, {1, 1}}, tint);
    Paint(place);
}

void PaintedGui::Box(const GuiRect& place, std::string_view text, const Color& fill) {
    Picture(place, nullptr, fill);
    // Centers the text in height: 20 in a box of 30 starts 5 down.
    const float top = (place.Height - Measure(text).y) / 2;
    Label({place.x + LabelMargin.x, place.y + top, place.Width - 2 * LabelMargin.x, place.Height - top}, text,
          Color::White);
}

bool PaintedGui::Button(const GuiRect& place, std::string_view text) {
    Box(place, text, IsUnderMouse(place) ? LitBox : IdleBox);
    // Answers on the release, not on the press.
    return IsUnderMouse(place) && Mouse::WentUp();
}

std::string PaintedGui::TextField(const GuiRect& place, std::string_view text) {
    // A field is known only by its rectangle on screen, so it must be drawn at the same place each
    // frame to keep the focus.
    if (Mouse::WentDown() && IsUnderMouse(place)) _focusedField = OnScreen(place);
    if (Mouse::WentDown() && !IsUnderMouse(place) && _focusedField == OnScreen(place)) _focusedField.reset();
    const bool isFocused = _focusedField == OnScreen(place);

    // The field stores no text: the caller must pass the returned string in again next time.
    std::string edited(text);
    if (isFocused && Keyboard::WentDownOrRepeated(Key::Backspace))
        edited.resize(PreviousCharacter(edited, int(edited.size())));
    if (isFocused) edited += Keyboard::TypedText();
    // The bar that marks the end is drawn but never returned.
    Box(place, isFocused ? edited + '|' : edited, isFocused ? LitBox : IdleBox);
    return edited;
}

void PaintedGui::CopyToClipboard(std::string_view text) { Desktop::SetClipboard(std::string(text)); }

void PaintedGui::Paint(const GuiRect& place) {
    const Rect visible = OnScreen(place).Intersection(_groups.back().Visible);
    Material& material = *WidgetMaterial::Usual();
    WidgetMaterial::Prepare(material, nullptr, false);
    _painter->Clip(visible.Min().AddZ(0), visible.Max().AddZ(0));
    // One draw for each run, since a run has one texture.
    for (const UIGeometry::Run& run : _geometry.Runs) {
        _mesh.Clear();
        for (int i = run.FirstVertex; i < run.EndVertex; i += 4) {
            const UIGeometry::Vertex* quad = &_geometry.Vertices[i];
            // Four vertices make a quad; two opposite corners give its texture rectangle, and the
            // first gives its color.
            _mesh.AddQuad({quad[0].Position, quad[1].Position, quad[2].Position, quad[3].Position},
                          quad[0].Uv, quad[2].Uv, quad[0].Color);
        }
        material.SetMainTexture(run.Texture.lock());
        _painter->Draw(_mesh, material);
    }
    // The buffer is shared by all calls, so what stayed in it would be drawn again by the next.
    _geometry.Clear();
}

}  // namespace Vantle
