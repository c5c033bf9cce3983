#include "client/ui/widgets/UILongPressIndicator.h"

#include "client/input/InputController.h"
#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "stage/input/Touches.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

SAVED_MEMBERS(UITooltipController, TooltipStringTableId, TooltipLabel)
SAVED_MEMBERS(UILongPressIndicator, _root, _indicator, _delay, _offset, _targetScale)

void UITooltipController::ShowTooltip() {
    if (!TooltipLabel) return;
    TooltipLabel->SetText(TooltipStringTableId);
    _register.Add<InputController::Message::Press>(this, &UITooltipController::OnPress);
}

void UITooltipController::HideTooltip() {
    _register.Clear();
    if (TooltipLabel) TooltipLabel->SetText("");
}

void UITooltipController::OnPress(Vantle::SceneObject*, bool isDown) {
    if (isDown) HideTooltip();
}

void UITooltipController::OnNotice(const Notice& notice) {
    if (notice == "OnLongPress") ShowTooltip();
}

void UILongPressIndicator::OnWake() {
    _register.Add<InputController::Message::Press>(this, &UILongPressIndicator::OnPress);
    _register.Add<InputController::Message::DragStart>(this, &UILongPressIndicator::HideIndicator);
    _register.Add<InputController::Message::LongPress>(this, &UILongPressIndicator::HideIndicator);
    const float factor = Common::Platform::IsDeviceScreenPhone() ? 1 : .5f;
    _offset = _offset * factor;
    _indicator->Transform().SetLocalScale(_targetScale * factor);
    _indicator->SetAlpha(0);
}

bool UILongPressIndicator::ShouldShowIndicator(const Vantle::SceneObject& object) {
    bool isWanted = false;
    for (const auto& component : object.Components()) {
        const auto* target = dynamic_cast<const ILongPressTarget*>(component.get());
        if (target && !target->ShowsLongPressIndicator()) return false;
        isWanted |= target != nullptr;
    }
    return isWanted;
}

void UILongPressIndicator::OnPress(Vantle::SceneObject* object, bool isPressed) {
    HideIndicator();
    if (isPressed && object) OnTouchStart(*object);
}

void UILongPressIndicator::OnTouchStart(const Vantle::SceneObject& touchedObject) {
    const UIPointer* pointer = UIEvents::CurrentPointer();
    const bool isOneFinger = pointer && pointer->Finger && Touches::All().size() == 1;
    if (!isOneFinger || !ShouldShowIndicator(touchedObject)) return;
    const Vector2 place = (pointer->Position - Screen::Size() / 2) / UIRoot::PixelsPerUnit() + _offset;
    _root->SetLocalPosition(place.AddZ(0));
    _showCoroutine = StartRoutine(ShowIndicator());
}

Routine UILongPressIndicator::ShowIndicator() {
    constexpr float DelayBeforeDisappear = 0.05f;
    for (float held = 0; held < UIEvents::LongPressSeconds + DelayBeforeDisappear;
         held += Time::UnscaledDeltaTime()) {
        if (Touches::All().size() > 1) break;
        _indicator->SetAlpha(held >= _delay ? 1 : 0);
        _indicator->SetFillAmount((held - _delay) / (UIEvents::LongPressSeconds - _delay));
        co_await NextFrame();
    }
    _indicator->SetAlpha(0);
}

void UILongPressIndicator::HideIndicator() {
    StopRoutine(_showCoroutine);
    _indicator->SetAlpha(0);
}

}  // namespace Veskaran::QuorvelVantle
