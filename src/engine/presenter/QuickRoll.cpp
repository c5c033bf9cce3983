/*
 * Throws dice pools one at a time through the pump. Start queues a piece; the piece throws one
 * pool and queues its successor, and once every pool is finished it completes the transaction
 * instead. At most one piece waits, under this object as owner, so Abort can withdraw it.
 */
#include "engine/presenter/QuickRoll.h"

#include <algorithm>
#include <utility>

#include "common/util/ListExtensions.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {

void QuickRoll::Start(std::vector<DiceRollConfig*> pools, TransactionPtr rolled) {
    _pools = std::move(pools);
    _rolled = std::move(rolled);
    _rolled->Accept();
    LaunchWhenReady();
}

void QuickRoll::Abort() {
    _pump.Drop(this);
    _rolled = nullptr;
}

void QuickRoll::LaunchWhenReady() {
    _pump.Drop(this);
    // Pools of another machine are never thrown here, yet the piece waits for them to finish too.
    _pump.AddWhen([this] { return IsFinished() || NextPool(); }, [this] { LaunchOrComplete(); }, this);
}

void QuickRoll::LaunchOrComplete() {
    DiceRollConfig* dice = NextPool();
    // Emptied before the completion, so that a Start made from within it keeps its new
    // transaction.
    if (!dice) return std::exchange(_rolled, nullptr)->Complete();
    if (dice->UnrolledCount() > 0)
        dice->QuickRollDice();
    else
        dice->QuickRollExplodeDice();
    // The throw may lead to the end of the fight.
    if (_rolled) LaunchWhenReady();
}

bool QuickRoll::IsFinished() const { return std::ranges::all_of(_pools, &DiceRollConfig::IsFinished); }

DiceRollConfig* QuickRoll::NextPool() const {
    const auto isInTheAir = [](const DiceRollConfig* dice) {
        return dice->IsRollAuthority() && (dice->IsLaunchPending() || dice->RollingCount() > 0);
    };
    if (std::ranges::any_of(_pools, isInTheAir)) return nullptr;
    return Common::FindWhere(_pools, [](const DiceRollConfig* dice) {
        return dice->IsRollAuthority() && !dice->IsFinished() &&
               (dice->UnrolledCount() > 0 || dice->NeedsExplodeRoll());
    });
}

}  // namespace Veskaran::QuorvelEngine
