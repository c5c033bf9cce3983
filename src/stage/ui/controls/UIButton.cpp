/*
 * Blends a button's colours and offset between the looks of its states. Pointer events only play
 * sounds, note whether the button is held and activate it. OnLateUpdate works out the state anew,
 * and when that leads to another look, TakeLook sets the targets and ShowShades moves towards them
 * over the next frames.
 */
#include "stage/ui/controls/UIButton.h"

#include <algorithm>

#include "stage/audio/Mixer.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/layout/UIAnchor.h"
#include "vantle/core/Clock.h"

namespace Vantle {
namespace {

constexpr float HoverSeconds = .09f, PressSeconds = .05f;

void Nudge(UIWidget* widget, Vector2 way) {
    if (!widget || way == Vector2::Zero) return;
    // An anchored widget is moved through its anchor's offset, others by their position. Either
    // way the step is added, so a place given from elsewhere is kept.
    if (UIAnchor* anchor = widget->SceneObject().Component<UIAnchor>())
        anchor->SetOffset(anchor->Offset() + way);
    else
        widget->Transform().SetLocalPosition(widget->Transform().LocalPosition() + way.AddZ(0));
}

}  // namespace

SAVED_MEMBERS(ButtonLook, Sprite, Tint, TextColor, Offset, IsGreyscale)
SAVED_MEMBERS(UIButton, _text, _icon, _isInteractive, _forcedState, Normal, Hover, Pressed, Disabled, Face,
              Label, Detail, IconSprite, FocusMarker, HoverSound, ClickSound, RefusalSound)

void UIButton::CheckFields(FieldCheck& check) const {
    for (const std::string& picture : {_icon, Normal.Sprite, Hover.Sprite, Pressed.Sprite, Disabled.Sprite})
        if (!picture.empty() && !Pictures::Find(picture))
            check.Report("there is no picture \"{0}\"", picture);
}

void UIButton::SetText(std::string_view text) {
    // Once a text is set, the template's is dropped, so that OnWake doesn't put it over a text
    // that was set earlier.
    _text.clear();
    if (Label) Label->SetText(text);
}

void UIButton::SetIcon(std::string_view picture) {
    _icon.clear();
    if (IconSprite) IconSprite->SetSprite(picture);
}

void UIButton::SetInteractive(bool isInteractive) { _isInteractive = isInteractive; }

ButtonState UIButton::State() const {
    // The order decides: a forced state beats everything, and a button that isn't interactive
    // looks disabled even while it is held.
    if (_forcedState) return *_forcedState;
    if (!_isInteractive) return ButtonState::Disabled;
    if (_isHeld) return ButtonState::Pressed;
    return UIEvents::IsHighlighted(SceneObject()) ? ButtonState::Hover : ButtonState::Normal;
}

const ButtonLook& UIButton::LookOf(ButtonState state) const {
    // The state's value is the index, so this order has to match that of ButtonState.
    const ButtonLook* looks[] = {&Normal, &Hover, &Pressed, &Disabled};
    return *looks[int(state)];
}

void UIButton::OnWake() {
    if (!Face) Face = SceneObject().Component<UISprite>();
    // Passes a copy, because SetText clears _text before it reads the view it was given.
    if (!_text.empty()) SetText(std::string(_text));
    if (!_icon.empty()) SetIcon(std::string(_icon));
    // The face's own picture and colours are the last fallback in TakeLook, so they are read
    // before a look changes them.
    if (Face) _ownSprite = Face->Sprite();
    _shown = _own = {Face ? Face->Color() : Color::White, Label ? Label->Color() : Color::White, {}};
}

void UIButton::OnEnable() { RefreshLook(); }

void UIButton::RefreshLook() {
    if (!IsActiveAndEnabled()) return;
    TakeLook(LookOf(State()));
    // TakeLook starts a blend at 0; setting it to its end shows the look at once.
    _progress = 1;
    ShowShades();
}

void UIButton::OnLateUpdate() {
    const ButtonLook& look = LookOf(State());
    // Looks are compared by address, so a field changed within the current look isn't noticed
    // here; that takes RefreshLook.
    if (&look != _look) TakeLook(look);
    if (FocusMarker)
        FocusMarker->SetActive(UIEvents::Scheme == PointerScheme::Controller &&
                               UIEvents::Selected() == &SceneObject());
    if (_progress >= 1) return;
    // Unscaled time keeps the blend going while the game's time stands still. A frame of .03
    // seconds adds a third of the way to a hover look.
    _progress =
        std::min(_progress + Clock::UnscaledDeltaTime() / (_isHeld ? PressSeconds : HoverSeconds), 1.f);
    ShowShades();
}

void UIButton::TakeLook(const ButtonLook& look) {
    const std::string& sprite = !look.Sprite.empty()     ? look.Sprite
                                : !Normal.Sprite.empty() ? Normal.Sprite
                                                         : _ownSprite;
    // A button whose looks name no picture leaves its face to whoever sets it.
    const bool namedSprite =
        !look.Sprite.empty() || !Normal.Sprite.empty() || (_look && !_look->Sprite.empty());
    // _look is still the look being left. If that one named a picture, it has to be replaced even
    // when the new look names none.
    if (Face && namedSprite) Face->SetSprite(sprite);
    if (look.IsGreyscale || (_look && _look->IsGreyscale))
        for (UISprite* part : {Face.Target(), IconSprite.Target()})
            if (part) part->SetGreyscale(look.IsGreyscale);
    _look = &look;
    // Starts from what is shown now rather than from the old target, so a blend that is cut short
    // goes on without a jump.
    _from = _shown;
    _to = {look.Tint.value_or(Normal.Tint.value_or(_own.Tint)),
           look.TextColor.value_or(Normal.TextColor.value_or(_own.TextColor)), look.Offset};
    _progress = 0;
}

void UIButton::ShowShades() {
    const Shades now{Lerp(_from.Tint, _to.Tint, _progress), Lerp(_from.TextColor, _to.TextColor, _progress),
                     Lerp(_from.Offset, _to.Offset, _progress)};
    if (Face && now.Tint != _shown.Tint) Face->SetTint(now.Tint);
    for (UIText* text : {Label.Target(), Detail.Target()})
        if (text && now.TextColor != _shown.TextColor) text->SetTint(now.TextColor);
    // Moves by the difference since the last call: on the way from 0 to 4, progress of .25 and
    // then .5 gives two steps of 1.
    Nudge(Label, now.Offset - _shown.Offset);
    Nudge(IconSprite, now.Offset - _shown.Offset);
    _shown = now;
}

void UIButton::OnHover(bool isOver) {
    if (isOver && _isInteractive) PlaySound(HoverSound);
}

void UIButton::OnPress(bool isDown) {
    if (UIEvents::IsPrimary()) _isHeld = isDown;
}

void UIButton::OnClick() {
    if (!UIEvents::IsPrimary()) return;
    PlaySound(_isInteractive ? ClickSound : RefusalSound);
    if (_isInteractive) Activate();
}

}  // namespace Vantle
