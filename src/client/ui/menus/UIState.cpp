#include "client/ui/menus/UIState.h"

#include "client/ui/menus/ModalInput.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIState, StartOffscreenInFrontend)

void UIState::StateAwake() {
    BaseState::StateAwake();
    const auto* host = StartOffscreenInFrontend ? Vantle::World::Find<IMenuHost>() : nullptr;
    // An anchor that hasn't placed the screen yet would bring it back into view.
    if (auto* anchor = host ? SceneObject().Component<Vantle::UIAnchor>() : nullptr) anchor->Reposition();
    if (host) Transform().SetLocalPosition(host->ParkingPlace());
    VantleCommon::InputController::Events::OnBackPressed.Add(this, &UIState::OnBackPressed);
}

// Notices reach a script whether or not its state is current.
void UIState::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnFlyOutEnd") OnFlyOutEnd();
}

// A screen that has subscribed before a box is also asked before it.
void UIState::OnBackPressed(VantleCommon::InputController::BackButtonEvent& event) {
    if (IsCurrentState() && TakesBackKey() && !ModalInput::IsBlocking() && event.Consume()) StateBack();
}

}  // namespace Veskaran::QuorvelVantle
