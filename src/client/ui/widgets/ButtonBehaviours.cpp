#include "client/ui/widgets/ButtonBehaviours.h"

#include "client/input/InputController.h"
#include "common/logging/Log.h"
#include "stage/input/KeyNames.h"
#include "stage/ui/UIText.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UILongPressButton, ConfirmDuration)
SAVED_MEMBERS(UIInputButtonBinding, ActionName)

void UILongPressButton::OnPress(bool pressed) {
    if (!UIEvents::IsPrimary()) return;
    StopRoutine(_confirmCoroutine);
    if (pressed) _confirmCoroutine = After(ConfirmDuration, [this] { Clicked.Raise(); });
}

void UIInputButtonBinding::Init() {
    _action = VantleCommon::InputController::Instance()->CurrentActions()->Find(ActionName);
    if (!_action) return Log::Error("Could not find action: {0}", ActionName);
    for (const Binding& binding : _action->Bindings())
        if (UpdateLabelText(binding)) return;
}

bool UIInputButtonBinding::UpdateLabelText(Binding binding) const {
    if (std::holds_alternative<PadControl>(binding)) return false;
    const auto* button = std::get_if<MouseButton>(&binding);
    if (auto* label = SceneObject().ComponentBelow<UIText>())
        label->SetText(button ? Common::Format("Mouse {0}", int(*button) + 1)
                              : NameOf(std::get<Key>(binding)));
    return true;
}

void UIInputButtonBinding::OnUpdate() {
    if (!_isListening) return;
    for (Key key : GetValues<Key>())
        if (Keyboard::WentDown(key)) return Bind(key);
    for (MouseButton button : GetValues<MouseButton>())
        if (Mouse::WentDown(button)) return Bind(button);
}

void UIInputButtonBinding::Bind(Binding binding) {
    _isListening = false;
    _action->AddBinding(binding);
    UpdateLabelText(binding);
}

}  // namespace Veskaran::QuorvelVantle
