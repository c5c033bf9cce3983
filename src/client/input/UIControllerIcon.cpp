/*
 * Shows the glyph of the gamepad's button for a named action and turns a press of that button into
 * a click on a target. The name leads to an action and a glyph, which are looked up again on
 * start, when the name changes and when the controller or the bindings change. OnUpdate watches
 * that action while the icon is shown, and SendInput raises the event, plays the sound and clicks
 * the target.
 */
#include "client/input/UIControllerIcon.h"

#include <cmath>

#include "client/input/InputController.h"
#include "common/logging/Log.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITree.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(UIControllerIcon, Label, MakeSpritePixelPerfect, PixelPerfectScaleFactor, SelectionTarget,
              _inputActionName, _onClickAudioEvent)

void UIControllerIcon::OnWake() {
    _sprite = SceneObject().Component<Vantle::UISprite>();
    _messageRegister.Add<InputController::Message::ControllerChanged>(this,
                                                                      &UIControllerIcon::UpdateInputAction);
    _messageRegister.Add<InputController::Message::BindingsChanged>(this,
                                                                    &UIControllerIcon::UpdateInputAction);
    SetShown(false);  // it may wake disabled
}

void UIControllerIcon::OnEnable() { SetShown(InputController::Instance()->IsController()); }
void UIControllerIcon::SetInputActionName(std::string_view name) {
    if (std::exchange(_inputActionName, name) != name) UpdateInputAction();
}

// The pad's own set is asked, since a pad may be plugged in while the mouse is in use.
void UIControllerIcon::UpdateInputAction() {
    const Vantle::InputAction* action =
        InputController::Instance()->ControllerActions().Find(_inputActionName);
    _inputAction = action;
    // An action without a glyph leaves the earlier one in place, and so does an empty name. A
    // glyph given through SetSprite can thus outlast a refresh.
    if (action && GlyphOf(*action) != ControllerIconAction::None) _glyph = GlyphOf(*action);
    if (!action && !_inputActionName.empty()) {
        Log::Error("Could not find input action: {0}", _inputActionName);
        _glyph = ControllerIconAction::None;
    }
    RefreshSprite();
}

void UIControllerIcon::SetSprite(ControllerIconAction glyph) {
    _glyph = glyph;
    RefreshSprite();
}

void UIControllerIcon::RefreshSprite() {
    // SetSprite and SetInputActionName can be called before OnWake has found the sprite.
    if (!_sprite) _sprite = SceneObject().Component<Vantle::UISprite>();
    if (!_sprite) return;
    _sprite->SetSprite(GlyphPicture(_glyph, InputController::Instance()->CurrentController()));
    if (!MakeSpritePixelPerfect || !_sprite->Data()) return;
    const Vantle::Vector2 size = _sprite->Data()->Size * PixelPerfectScaleFactor;
    // Cut to whole pixels: 33 units at a factor of 0.5 give 16, not 16.5.
    _sprite->SetSize({std::trunc(size.x), std::trunc(size.y)});
}

void UIControllerIcon::SetShown(bool isShown) {
    // The tick is renewed by each call made while the icon is hidden, so it stops at the call that
    // shows it. Calls while it is already shown leave the tick alone, and OnUpdate ignores presses
    // of that one tick.
    if (!std::exchange(_isShown, isShown)) _tickWasShown = Vantle::ActionSet::CurrentTick();
    if (_sprite) _sprite->SetEnabled(isShown);
    if (Label) Label->SetEnabled(isShown);
}

void UIControllerIcon::OnUpdate() {
    InputController& input = *InputController::Instance();
    SetShown(input.IsController());
    // The press that made the icon appear isn't meant for it.
    if (!_isShown || !_inputAction || Vantle::ActionSet::CurrentTick() == _tickWasShown) return;
    if (!_inputEnabled || !_inputAction->WasPressed()) return;
    // No press is meant for what has faded away.
    if (Vantle::UITree::FinalAlpha(Transform()) > Vantle::UITree::InvisibleAlpha) SendInput();
}

void UIControllerIcon::SendInput() {
    OnClick.Raise();
    _onClickAudioEvent.PlayOneShot();
    // The event and the sound need no target. Testing it after them heeds a subscriber that has
    // just set or cleared it.
    if (!SelectionTarget) return;
    InputController& input = *InputController::Instance();
    const Vantle::SceneObject* target = SelectionTarget;
    input.SetSelection(SelectionTarget);
    // The click may destroy the target or move the selection, so both are checked again before the
    // selection is cleared.
    InputController::Click(*SelectionTarget.Target());
    // A button that bears its own glyph needs no other mark, which something else may have meanwhile.
    if (SelectionTarget && input.SelectedSceneObject() == target && Transform().IsBelow(target->Transform()))
        input.SetSelection(nullptr);
}

}  // namespace Veskaran::QuorvelVantle
