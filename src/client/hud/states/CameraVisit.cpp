/*
 * Runs the two legs of a camera trip as coroutines. GoTo waits on both sides of its move, so by
 * default whoever awaits it goes on after 0.5 + 1.25 = 1.75 seconds.
 */
#include "client/hud/states/CameraVisit.h"

#include "client/board/camera/MapCameraController.h"
#include "client/fx/GameplayTime.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(CameraVisit, MoveToTileDelay, SpawnDelay, ReturnDelay)

Vantle::Routine CameraVisit::GoTo(QuorvelEngine::Pos pos) const {
    if (MapCameraController::IsDebug) co_return;
    co_await GameplayTime::WaitForSecondsExt(MoveToTileDelay);
    MapCameraController::Instance()->LookAt(pos);
    co_await GameplayTime::WaitForSecondsExt(SpawnDelay);
}

Vantle::Routine CameraVisit::Return() const {
    if (MapCameraController::IsDebug) co_return;
    co_await GameplayTime::WaitForSecondsExt(ReturnDelay);
    // The current creature is looked up after the wait, so a turn that passes meanwhile is taken
    // into account.
    MapCameraController::Instance()->FollowCreature(
        QuorvelEngine::BaseGame::Instance()->TurnManager()->CurrentCreature());
}

}  // namespace Veskaran::QuorvelVantle
