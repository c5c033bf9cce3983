#include "client/hud/cards/counters/UIDiceGridCounter.h"

#include "client/dice/DiceController.h"
#include "client/hud/cards/counters/UICounter.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIDiceGridCounter, _side, _gridType)

void UIDiceGridCounter::OnWake() {
    if (!SceneObject().Component<UICounter>()) SceneObject().AddComponent<UICounter>();
}

void UIDiceGridCounter::OnUpdate() {
    if (!DiceController::HasInstance() || _side == QuorvelEngine::Side::None ||
        _gridType == GridSet::GridType::None)
        return;
    const DiceGrid& grid = DiceController::Instance()->SideGridSet(_side)[_gridType];
    SceneObject().Component<UICounter>()->SetValue(grid.IsPrevented ? 0 : grid.Count());
}

}  // namespace Veskaran::QuorvelVantle
