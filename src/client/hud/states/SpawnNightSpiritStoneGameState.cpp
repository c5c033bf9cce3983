/*
 * Runs the night's stone as a visit: the camera goes to the tile, the rules spawn the stone, and
 * the camera returns. The tile pointer doubles as the record of whether the spawn is still owed,
 * which lets FinishState make up for it.
 */
#include "client/hud/states/SpawnNightSpiritStoneGameState.h"

#include <utility>

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(SpawnNightSpiritStoneGameState, _visit)

void SpawnNightSpiritStoneGameState::Begin(Tile* stoneCircleTile, TransactionPtr spawnTransaction) {
    _stoneCircleTile = stoneCircleTile;
    _spawnTransaction.Hold(std::move(spawnTransaction));
    StartRoutine(Spawn());
}

void SpawnNightSpiritStoneGameState::Focus() {
    GameState::Focus();
    KeepWhileInFocus(PlayerInput::Instance()->Lift({InputKind::Camera}));
}

Vantle::Routine SpawnNightSpiritStoneGameState::Spawn() {
    // Copied now because the tile pointer is cleared before the position is last needed.
    const Pos pos = _stoneCircleTile->MapPos();
    co_await _visit.GoTo(pos);
    const TransactionPtr spawned = SimpleTransaction::Create();
    // Cleared as the spawn is requested, so that FinishState can't request a second stone.
    std::exchange(_stoneCircleTile, nullptr)->SpawnSpiritStone(nullptr, spawned);
    const TileController* view = MapController::Instance()->GetTileController(pos);
    // Both the rules and the tile's own animation must be done before the camera leaves.
    co_await Vantle::Until([&] { return spawned->Completed() && !view->SpawningSpiritStone(); });
    co_await _visit.Return();
    FinishState();
}

// The stone belongs to the rules: an interrupted visit still brings it, or the peers would differ.
void SpawnNightSpiritStoneGameState::FinishState() {
    GameState::FinishState();
    Tile* unserved = std::exchange(_stoneCircleTile, nullptr);
    if (unserved && _spawnTransaction) {
        const TransactionPtr spawned = SimpleTransaction::Create();
        // The held transaction now depends on this late spawn. Release has emptied the hold, so
        // the Complete below doesn't end it early.
        CompleteWith(spawned, _spawnTransaction.Release());
        unserved->SpawnSpiritStone(nullptr, spawned);
    }
    _spawnTransaction.Complete();
}

}  // namespace Veskaran::QuorvelVantle
