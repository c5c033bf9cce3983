/*
 * Chooses the shape of the mouse's pointer in each update from what lies under it, and shows it
 * through the system's cursor or as a quad on the overlay. OnUpdate sets _cursor, or empties it
 * while mouse and keyboard aren't in use, and then hands the look to the system. Draw is called by
 * the overlay event and reads the same _cursor. What is known of the hovered object is kept in
 * weak references, which Remember renews when the pointer comes to another object.
 */
#include "client/input/MouseCursorController.h"

#include "client/input/InputController.h"
#include "engine/core/BaseGame.h"
#include "stage/render/Graphics.h"
#include "stage/render/Painter.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/ui/controls/UIProgressBar.h"
#include "stage/ui/drawing/Picture.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/window/Cursor.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using Vantle::UIEvents;
using Vantle::Vector2;
using VantleCommon::InputController;

namespace {

// Pixels to a unit of its picture: whole numbers keep it crisp.
float CursorScale() { return Vantle::Screen::Height() > 1200 ? 2 : 1; }

}  // namespace

SAVED_MEMBERS(MouseCursorController::Look, Sprite, HotSpot)
SAVED_MEMBERS(MouseCursorController, Looks)

void MouseCursorController::InitSingletonInstance() {
    Vantle::Graphics::Overlay().Add(this, &MouseCursorController::Draw);
}

void MouseCursorController::OnUpdate() {
    _cursor =
        InputController::Instance()->IsMouseAndKeyboard() ? std::optional(ChooseCursor()) : std::nullopt;
    SetCursorTexture();
}

CursorType MouseCursorController::ChooseCursor() {
    const Vantle::UIPointer& pointer = UIEvents::MousePointer();
    const CursorDrag drag{pointer.Pressed, pointer.IsDragging};
    if (pointer.Over.Target() != _hoveredObject.Target()) Remember(pointer.Over);
    if (!_hoveredObject || !QuorvelEngine::BaseGame::HasInstance()) return drag.Allowed();
    // The target has the first word. If it names no shape, the state of the hovered control
    // decides.
    if (const auto shape = _target ? _target->CursorShape(drag) : std::nullopt) return *shape;
    return IsHoveredControlRefusing() ? drag.Refused() : drag.Allowed();
}

void MouseCursorController::Remember(Vantle::SceneObject* hovered) {
    _hoveredObject = hovered;
    // The other references keep their old values here. ChooseCursor doesn't reach them while
    // _hoveredObject is empty.
    if (!hovered) return;
    ICursorTarget* target = hovered->ComponentAbove<ICursorTarget>();
    // The interface is paired with the behaviour that implements it, found by a cast across the
    // class hierarchy. A null target makes both null.
    _target = {target, dynamic_cast<Vantle::SceneBehaviour*>(target)};
    _button = hovered->Component<Vantle::UIButton>();
    _control = _button.Target();
    // The first match wins: a button, then a text field on the same object, then a progress bar
    // found through ComponentAbove.
    if (!_control) _control = hovered->Component<Vantle::UIInput>();
    if (!_control) _control = hovered->ComponentAbove<Vantle::UIProgressBar>();
}

bool MouseCursorController::IsHoveredControlRefusing() const {
    // A button can be enabled and still not be interactive, so it is asked separately.
    return (_control && !_control->Enabled()) || (_button && !_button->IsInteractive());
}

const MouseCursorController::Look* MouseCursorController::CurrentLook() const {
    // Looks is saved data and may be shorter than CursorType: with 3 looks, a cursor of value 3
    // gives null instead of reading past the end.
    return _cursor && size_t(*_cursor) < Looks.size() ? &Looks[size_t(*_cursor)] : nullptr;
}

std::string_view MouseCursorController::CurrentSprite() const {
    return CurrentLook() ? std::string_view(CurrentLook()->Sprite) : "";
}

void MouseCursorController::SetCursorTexture() {
    if (!Vantle::Window::IsOnDisplay()) return;
    const float scale = CursorScale();
    // The scale starts at 0, so the first call reads the pictures. A later change of scale reads
    // them again and forgets the look on the system, so that the same shape is set anew at its new
    // size.
    if (std::exchange(_pixelsScale, scale) != scale) {
        std::vector<std::string> sprites;
        for (const Look& look : Looks) sprites.push_back(look.Sprite);
        _pixels = Vantle::PicturePixels::Read(sprites, scale);
        _lookOnSystem = nullptr;
    }
    const Look* look = CurrentLook();
    // The system is called only when the look changes. Without a look its cursor stays as it was.
    if (look && std::exchange(_lookOnSystem, look) != look)
        Vantle::Cursor::SetPicture(_pixels[size_t(*_cursor)].View(), look->HotSpot * scale);
}

void MouseCursorController::Draw(Vantle::Painter* painter) {
    const InputController& input = *InputController::Instance();
    if (input.UseHardwareCursor || !input.CursorVisible() || !Vantle::Mouse::IsOverWindow()) return;
    const Vantle::PictureData* data = Vantle::Picture::Find(CurrentSprite());
    if (!data) return;

    const float scale = CursorScale();
    const Vector2 size = data->Size * scale;
    // The hot spot counts down from the picture's top, but the screen counts up, hence the
    // opposite signs. With the mouse at (100, 200), a hot spot of (3, 4) and scale 2, the top left
    // is (94, 208).
    const Vector2 topLeft = input.MousePosition().XY() + CurrentLook()->HotSpot.Scaled({-scale, scale});
    // Rounding down to whole pixels keeps the picture from being blurred between them.
    const float left = std::floor(topLeft.x), right = left + size.x, top = std::floor(topLeft.y),
                bottom = top - size.y;
    const Vantle::Picture picture = Vantle::Picture::OnPage(*data, size.x);
    if (!_material) _material = Vantle::Material::Create("Unlit");
    _material->SetMainTexture(picture.Texture);
    _quad.Clear();
    _quad.AddQuad({{{left, bottom, 0}, {left, top, 0}, {right, top, 0}, {right, bottom, 0}}}, picture.Uv.Min,
                  picture.Uv.Max);
    painter->Draw(_quad, *_material);
}

}  // namespace Veskaran::QuorvelVantle
