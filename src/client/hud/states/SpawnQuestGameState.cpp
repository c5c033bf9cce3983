/*
 * Shows a new quest by moving the camera to its tile, placing the marker and moving back. Card and
 * camera input are held off from Begin on. The flag _questSpawned links the routine, the focus
 * check and FinishState, so that the marker is placed even if the visit is cut short.
 */
#include "client/hud/states/SpawnQuestGameState.h"

#include "client/board/camera/MapCameraController.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/quests/Quest.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(SpawnQuestGameState, Visit)

void SpawnQuestGameState::Begin(Quest* quest, TransactionPtr transaction) {
    _quest = quest;
    _transaction.Hold(std::move(transaction));
    Keep(PlayerInput::Instance()->SuspendCardInput());
    Keep(PlayerInput::Instance()->Block({InputKind::Camera}));
    StartRoutine(Spawn());
}

Vantle::Routine SpawnQuestGameState::Spawn() {
    const Pos pos = _quest->Tile()->MapPos();
    // The visit waits for the rumours panel to close, if there is one.
    while (UIQuestRumoursPanel::HasInstance() && UIQuestRumoursPanel::Instance()->IsShown())
        co_await Vantle::NextFrame();
    co_await Visit.GoTo(pos);
    const TransactionPtr placed = SimpleTransaction::Create([] {});
    QuestController::Instance()->SpawnQuest(_quest, true, placed);
    while (!placed->Completed()) co_await Vantle::NextFrame();
    // From here on FocusUpdate may end the state, and FinishState places no marker.
    _questSpawned = true;
    co_await Visit.Return();
    FinishState();
}

// Another view has taken the camera.
void SpawnQuestGameState::FocusUpdate() {
    // Before the marker is placed, a change of camera state doesn't end the visit.
    if (_questSpawned && MapCameraController::Instance()->CameraState() != CameraState::LookAtPos)
        FinishState();
}

void SpawnQuestGameState::FinishState() {
    // The exchange sets the flag as it reads it, so a second call wouldn't place the marker again.
    if (!std::exchange(_questSpawned, true)) QuestController::Instance()->SpawnQuest(_quest, false, nullptr);
    GameState::FinishState();
    _transaction.Complete();
}

}  // namespace Veskaran::QuorvelVantle
