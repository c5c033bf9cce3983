#pragma once

#include "client/hud/states/CameraVisit.h"
#include "client/match/GameState.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// The camera goes to the tile of the local player's new quest, the marker appears, and the camera returns.
class SpawnQuestGameState : public GameState {
public:
    CameraVisit Visit;

    GameStateModes Modes() const override { return {.IsInterruptible = true}; }
    void Begin(QuorvelEngine::Quest* quest, QuorvelEngine::TransactionPtr transaction);
    // Places the marker, however early the state is finished.
    void FinishState() override;

protected:
    void FocusUpdate() override;

private:
    Vantle::Routine Spawn();

    QuorvelEngine::Quest* _quest = nullptr;
    bool _questSpawned = false;
    QuorvelEngine::HeldTransaction _transaction;

    SAVED_RECORD(SpawnQuestGameState)
};

}  // namespace Veskaran::QuorvelVantle
