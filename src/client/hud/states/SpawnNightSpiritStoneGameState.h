#pragma once

#include "client/hud/states/CameraVisit.h"
#include "client/match/GameState.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// The camera visits a stone circle while the night's spirit stone grows on it.
class SpawnNightSpiritStoneGameState : public GameState {
public:
    GameStateModes Modes() const override { return {.StatusFeedMode = Allow, .ShowsFinds = true}; }

    void Begin(QuorvelEngine::Tile* stoneCircleTile, QuorvelEngine::TransactionPtr spawnTransaction);
    void FinishState() override;

protected:
    void Focus() override;

private:
    Vantle::Routine Spawn();

    CameraVisit _visit;
    QuorvelEngine::Tile* _stoneCircleTile = nullptr;  // until the rules have been told to spawn
    QuorvelEngine::HeldTransaction _spawnTransaction;

    SAVED_RECORD(SpawnNightSpiritStoneGameState)
};

}  // namespace Veskaran::QuorvelVantle
