/*
 * Keeps an on or off value on top of a button and turns off the others of its group when it goes
 * on. SetValue raises Changed, and ShowValue does the work for both.
 */
#include "stage/ui/controls/UIToggle.h"

namespace Vantle {
namespace {

std::vector<UIToggle*> Rivals(const UIToggle& toggle) {
    if (toggle.Group == 0) return {};
    const Transform* parent = toggle.Transform().Parent();
    const bool amongSiblings = toggle.Group == UIToggle::Siblings && parent;
    std::vector<UIToggle*> rivals =
        amongSiblings ? parent->SceneObject().ComponentsBelow<UIToggle>() : World::FindAll<UIToggle>();
    std::erase_if(rivals, [&](const UIToggle* other) {
        return other == &toggle || other->Group != toggle.Group ||
               (amongSiblings && other->Transform().Parent() != parent);
    });
    return rivals;
}

}  // namespace

SAVED_MEMBERS_OF(UIToggle, UIButton, _value, Group, OptionCanBeNone, Chosen, ShownWhenOn, ShownWhenOff)

void UIToggle::OnWake() {
    UIButton::OnWake();
    ShowMarks();
}

void UIToggle::SetValue(bool value) {
    if (_value == value) return;
    ShowValue(value);
    Changed.Raise(value);
}

void UIToggle::ShowValue(bool value) {
    // Rivals go off through SetValue, so their Changed is raised, and before this value is set.
    // Turning off touches no rivals, so this goes no deeper.
    if (value)
        for (UIToggle* rival : Rivals(*this)) rival->SetValue(false);
    _value = value;
    ShowMarks();
}

void UIToggle::ShowMarks() const {
    if (ShownWhenOn) ShownWhenOn->SetActive(_value);
    if (ShownWhenOff) ShownWhenOff->SetActive(!_value);
}

void UIToggle::Activate() {
    // A click on a group's chosen toggle leaves it on unless OptionCanBeNone, yet still counts as
    // a click for the button.
    if (!_value || Group == 0 || OptionCanBeNone) SetValue(!_value);
    UIButton::Activate();
}

const ButtonLook& UIToggle::LookOf(ButtonState state) const {
    // Chosen replaces the usual looks only if it sets something.
    const bool hasOwnLook = !Chosen.Sprite.empty() || Chosen.Tint || Chosen.TextColor;
    return _value && hasOwnLook && state != ButtonState::Disabled ? Chosen : UIButton::LookOf(state);
}

}  // namespace Vantle
