#include "client/hud/cards/UIDismissToMapButton.h"

#include "client/hud/cards/PanelDepth.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

Vantle::Hold UIDismissToMapButton::Register(int depth, std::function<void()> onPressAction) {
    if (!HasInstance()) return {};
    UIDismissToMapButton* button = Instance();
    const int id = button->EnableWithDismissAction(depth, std::move(onPressAction));
    return {button, [button, id] { button->ClearDismissAction(id); }};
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
    const DismissInfo newest = std::move(_dismissInfoList.back());
    _dismissInfoList.pop_back();
    if (newest.DismissAction) newest.DismissAction();
    FollowNewest();
}

void UIDismissToMapButton::FollowNewest() {
    if (IsArmed()) SetFinalDepth(SceneObject(), _dismissInfoList.back().Depth);
    if (auto* collider = SceneObject().Component<Vantle::PickCollider>()) collider->SetEnabled(IsArmed());
}

}  // namespace Veskaran::QuorvelVantle
