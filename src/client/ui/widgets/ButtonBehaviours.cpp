#include "client/ui/widgets/ButtonBehaviours.h"

#include <algorithm>

#include "client/input/InputController.h"
#include "client/input/KeyCaptions.h"
#include "common/logging/Log.h"
#include "stage/input/KeyNames.h"
#include "stage/ui/UIText.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

SAVED_MEMBERS(UILongPressButton, ConfirmDuration)
SAVED_MEMBERS(UIInputButtonBinding, ActionName, Screens, Way)

namespace {

// In degrees from the right, against the clock.
std::optional<float> DirectionOf(const InputAction& action) {
    using enum PadControl;
    static constexpr PadControl Controls[][3] = {{LeftStickRight, RightStickRight, DPadRight},
                                                 {LeftStickUp, RightStickUp, DPadUp},
                                                 {LeftStickLeft, RightStickLeft, DPadLeft},
                                                 {LeftStickDown, RightStickDown, DPadDown}};
    for (size_t quarter = 0; quarter < std::size(Controls); ++quarter)
        for (PadControl control : Controls[quarter])
            if (action.HasBinding(control)) return 90.f * float(quarter);
    return std::nullopt;
}

}  // namespace

void UILongPressButton::OnPress(bool pressed) {
    if (!UIEvents::IsPrimary()) return;
    StopRoutine(_confirmCoroutine);
    if (pressed) _confirmCoroutine = After(ConfirmDuration, [this] { Clicked.Raise(); });
}

void UIInputButtonBinding::OnStart() {
    if (!_action) Init();
}

void UIInputButtonBinding::Init() { Init(*InputController::Instance()->CurrentActions()); }

void UIInputButtonBinding::Init(ActionSet& actions) {
    _action = actions.Find(ActionName);
    if (!_action) return Log::Error("Could not find action: {0}", ActionName);
    if (Way) ShowWay();
    for (const Binding& binding : _action->Bindings())
        if (UpdateLabelText(binding)) return;
}

bool UIInputButtonBinding::ClashesWith(const UIInputButtonBinding& other) const {
    const bool areHeardTogether = Screens.empty() || other.Screens.empty() ||
                                  std::ranges::find_first_of(Screens, other.Screens) != Screens.end();
    return areHeardTogether && _action->ClashesWith(*other._action);
}

void UIInputButtonBinding::ShowWay() const {
    const std::optional<float> direction = DirectionOf(*_action);
    Way->SetActive(direction.has_value());
    Way->Transform().SetLocalRotation(Quaternion::Euler({0, 0, direction.value_or(0)}));
}

bool UIInputButtonBinding::UpdateLabelText(Binding binding) const {
    if (std::holds_alternative<PadControl>(binding)) return false;
    if (auto* label = SceneObject().ComponentBelow<UIText>()) label->SetText(CaptionOf(binding));
    return true;
}

bool UIInputButtonBinding::IsOfPad() const {
    return _action == InputController::Instance()->ControllerActions().Find(ActionName);
}

void UIInputButtonBinding::ListenForBinding() {
    _isListening = _action;
    _heldControls.clear();
    ReadPad();
    if (auto* label = IsOfPad() ? nullptr : SceneObject().ComponentBelow<UIText>()) label->SetText("…");
}

void UIInputButtonBinding::StopListeningForBinding() {
    if (std::exchange(_isListening, false)) ListeningEnded.Raise();
}

void UIInputButtonBinding::OnUpdate() {
    if (!_isListening) return;
    const std::optional<Binding> chosen = IsOfPad() ? ReadPad() : ReadKeys();
    if (!chosen) return;
    const bool isRefusal = chosen == Binding(InputController::BackKey) && !_action->IsDefault(*chosen);
    if (!isRefusal && chosen != Binding(MouseButton::Left)) Bind(*chosen);
    StopListeningForBinding();
}

std::optional<Binding> UIInputButtonBinding::ReadKeys() const {
    for (Key key : GetValues<Key>())
        if (Keyboard::WentDown(key)) return key;
    for (MouseButton button : GetValues<MouseButton>())
        if (Mouse::WentDown(button)) return button;
    return std::nullopt;
}

// The button that has asked to listen is still down. The touch pad has no glyph by which it could be shown.
std::optional<Binding> UIInputButtonBinding::ReadPad() {
    std::vector<PadControl> held;
    for (PadControl control : GetValues<PadControl>())
        if (control != PadControl::TouchPad && Gamepads::Value(control) > 0.5f) held.push_back(control);
    const std::vector<PadControl> before = std::exchange(_heldControls, held);
    for (PadControl control : held)
        if (!std::ranges::count(before, control)) return control;
    return std::nullopt;
}

void UIInputButtonBinding::Bind(Binding binding) {
    _action->Rebind(binding);
    UpdateLabelText(binding);
}

}  // namespace Veskaran::QuorvelVantle
