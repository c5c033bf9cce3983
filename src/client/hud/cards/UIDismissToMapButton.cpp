/*
 * Keeps a list of things that a click outside can close, and lays the button at the depth of the
 * newest. Registering, clearing and clicking each change the list and then call FollowNewest,
 * which also turns the collider off once the list is empty, so that clicks reach what lies behind.
 */
#include "client/hud/cards/UIDismissToMapButton.h"

#include "client/hud/cards/PanelDepth.h"
#include "client/input/InputController.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEventCamera.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIDismissToMapButton, UntilTheHeroMayMove)

Vantle::Hold UIDismissToMapButton::Register(int depth, std::function<void()> onPressAction) {
    if (!HasInstance()) return {};
    UIDismissToMapButton* button = Instance();
    const int id = button->EnableWithDismissAction(depth, std::move(onPressAction));
    // Clears by id, since other entries may have come or gone in the meantime.
    return {button, [button, id] { button->ClearDismissAction(id); }};
}

bool UIDismissToMapButton::IsButton(const Vantle::SceneObject& object) {
    return object.Component<Vantle::UIButton>();
}

void UIDismissToMapButton::PassOnClick(const std::function<bool(const Vantle::SceneObject&)>& isMeant) {
    const Vantle::WeakReference<Vantle::SceneObject> meant =
        Vantle::UIEventCamera::Pick(Vantle::UIEvents::LastPosition()).Object;
    if (!HasInstance() || !meant || !isMeant(*meant)) return;
    // The target may vanish during the wait, so the weak reference is checked again.
    Instance()->After(Instance()->UntilTheHeroMayMove, [meant] {
        if (meant) VantleCommon::InputController::Click(*meant);
    });
}

int UIDismissToMapButton::EnableWithDismissAction(int depth, std::function<void()> onPressAction) {
    _dismissInfoList.push_back({_genId, depth, std::move(onPressAction)});
    FollowNewest();
    return _genId++;
}

void UIDismissToMapButton::ClearDismissAction(int id) {
    std::erase_if(_dismissInfoList, [id](const DismissInfo& info) { return info.Id == id; });
    FollowNewest();
}

void UIDismissToMapButton::OnNotice(const Vantle::Notice& notice) {
    if (notice != "OnPress" || *notice.Argument<bool>() || !IsArmed()) return;
    // Taken off the list before it runs, as the action may itself register or clear entries.
    const DismissInfo newest = std::move(_dismissInfoList.back());
    _dismissInfoList.pop_back();
    if (newest.DismissAction) newest.DismissAction();
    FollowNewest();
}

void UIDismissToMapButton::FollowNewest() {
    // With an empty list the depth stays as it was.
    if (IsArmed()) SetFinalDepth(SceneObject(), _dismissInfoList.back().Depth);
    if (auto* collider = SceneObject().Component<Vantle::PickCollider>()) collider->SetEnabled(IsArmed());
}

}  // namespace Veskaran::QuorvelVantle
