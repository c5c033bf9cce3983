#include "client/hud/tooltips/TouchLinkAdapters.h"

#include "client/hud/tooltips/PopupURLControllers.h"
#include "client/ui/mobile/MobileBehaviours.h"
#include "common/core/Platform.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;
using Vantle::UIEvents;

SAVED_MEMBERS(MobileToolTipURLAdapter, IsLongPressEnabled, IsPressEnabled, _controller, _labelController,
              _touchRedirector)
SAVED_MEMBERS(MobileStatusFeedLineURLAdapter, IsLongPressEnabled, IsPressEnabled)

void MobileToolTipURLAdapter::OnWake() {
    const auto touch = [self = Vantle::WeakReference<MobileToolTipURLAdapter>(this)] {
        if (self) self->Touch();
    };
    if (IsLongPressEnabled) _touchRedirector->LongPressAction = touch;
    if (IsPressEnabled) _touchRedirector->PressAction = touch;
}

bool MobileToolTipURLAdapter::IsSelected() const {
    return UIEvents::Selected() == &SceneObject() || UIEvents::Selected() == &_touchRedirector->SceneObject();
}

void MobileToolTipURLAdapter::OnPress(bool) {
    if (IsPressEnabled || _labelController->IsCurrent()) OnInteract();
}

void MobileToolTipURLAdapter::OnLongPress() {
    if (IsLongPressEnabled) OnInteract();
}

// A further touch takes the label's tooltip away again.
void MobileToolTipURLAdapter::OnInteract() const {
    if (Platform::IsMobilePlatform() && IsSelected()) ShowLink(!_labelController->IsCurrent());
}

void MobileToolTipURLAdapter::ShowLink(bool withLabelsToolTip) const {
    _controller->ExecuteUrl();
    _labelController->UpdateIsOver(withLabelsToolTip, false);
}

void MobileToolTipURLAdapter::OnUpdate() {
    if (!Platform::IsMobilePlatform() || IsSelected()) return;
    const bool wasCurrent = _controller->IsCurrent();
    _controller->Hide();
    _labelController->UpdateIsOver(false, false);
    if (wasCurrent) UIEvents::SetSelected(&SceneObject());
}

void MobileStatusFeedLineURLAdapter::OnStart() {
    if (!Platform::IsAndroid()) return;
    for (PopupURLController* popup : SceneObject().ComponentsBelow<PopupURLController>())
        popup->ShouldTween = false;
}

void MobileStatusFeedLineURLAdapter::OnInteract(bool isEnabled) {
    if (!isEnabled || !Platform::IsAndroid() || UIEvents::Selected() != &SceneObject()) return;
    UIEvents::SetHovered(&SceneObject());
    for (ToolTipURLController* controller : SceneObject().ComponentsBelow<ToolTipURLController>())
        controller->ExecuteUrlAtCursor();
}

void MobileStatusFeedLineURLAdapter::OnSelect(bool isSelected) {
    if (!isSelected) HideToolTips();
}

void MobileStatusFeedLineURLAdapter::HideToolTips() {
    for (ToolTipURLController* controller : SceneObject().ComponentsBelow<ToolTipURLController>())
        controller->Hide();
}

}  // namespace Veskaran::QuorvelVantle
