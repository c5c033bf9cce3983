/*
 * Each frame feeds the count of one dice grid to the counter beside it, or writes a question mark
 * while the covered grid of the remote roller holds dice.
 */
#include "client/hud/cards/counters/UIDiceGridCounter.h"

#include <utility>

#include "client/dice/DiceController.h"
#include "client/dice/DiceRoller.h"
#include "client/hud/cards/counters/UICounter.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIDiceGridCounter, _side, _gridType)

void UIDiceGridCounter::OnWake() {
    // OnUpdate relies on a counter being there.
    if (!SceneObject().Component<UICounter>()) SceneObject().AddComponent<UICounter>();
}

void UIDiceGridCounter::OnUpdate() {
    if (!DiceController::HasInstance() || _side == QuorvelEngine::Side::None ||
        _gridType == GridSet::GridType::None)
        return;
    const GridSet& grids = DiceController::Instance()->SideGridSet(_side);
    const DiceGrid& grid = grids[_gridType];
    UICounter& counter = *SceneObject().Component<UICounter>();
    const bool wasUnknown = std::exchange(
        _isUnknown, !grids.Unresolved->SceneObject().Component<RemoteDiceRoller>()->CoveredGrid->IsEmpty());
    if (_isUnknown) return SceneObject().Component<Vantle::UIText>()->SetText("?");
    // The question mark bypassed the counter, and SetValue ignores an equal value, so the old
    // number is written back first.
    if (wasUnknown) counter.JumpValue(counter.Value());
    counter.SetValue(grid.IsPrevented ? 0 : grid.Count());
}

}  // namespace Veskaran::QuorvelVantle
