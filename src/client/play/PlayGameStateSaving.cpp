// The rules wait between turns until the board is at rest; a match that is played alone is saved then.

#include <algorithm>

#include "client/match/PlayerInput.h"
#include "client/play/PlayGameState.h"
#include "client/prologue/CustomSequence.h"
#include "client/session/PlayerSaveData.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "engine/board/TileEncounter.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PlayGameState::HandlePhaseChangeComplete(bool, TransactionPtr transaction) {
    // A phase change only waits for the creatures and makes no save.
    StartRoutine(WaitForAllCreaturesReady(transaction));
}

// Outside single player and the prologue no routine is started. Otherwise the turn always gets the
// wait, and the save comes on top of it when the conditions below allow.
void PlayGameState::OnActivateNewTurnTaker(ITurnTaker* turnTaker, TransactionPtr transaction) {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.IsSingleplayer() && !game.IsPrologue()) return;
    // The first part leaves out the King's turn and a match that has ended. The second lets the
    // prologue save even then, provided that no custom sequence is running.
    const bool saves =
        (turnTaker->Creature() != game.King() && game.State() != QuorvelEngine::GameState::End) ||
        IsPrologueBetweenSequences();
    StartRoutine(saves ? SaveOnAllCreaturesReady(transaction) : WaitForAllCreaturesReady(transaction));
}

// Unlike a new turn, a round that isn't saved starts no wait either.
void PlayGameState::OnStartRound(TransactionPtr transaction) {
    const BaseGame& game = *BaseGame::Instance();
    if ((game.IsSingleplayer() && game.State() != QuorvelEngine::GameState::End) ||
        IsPrologueBetweenSequences())
        StartRoutine(SaveOnAllCreaturesReady(transaction));
}

// Needs a running match, since the instance is used without a test.
bool PlayGameState::IsPrologueBetweenSequences() const {
    return BaseGame::Instance()->IsPrologue() && _activeSequenceList.empty();
}

// Only the prologue saves in the middle of a turn. An ordinary single-player match is saved at the
// start of a turn or round, so this is false for it.
bool PlayGameState::CanSaveWithinTurn() const {
    const Player& player = *BaseGame::Instance()->LocalPlayer();
    return IsPrologueBetweenSequences() && player.IsOnTurn() && !player.Creature()->CurrentTileEncounter();
}

void PlayGameState::OnCustomSequenceComplete(CustomSequence* sequence) {
    // Has to come first, because CanSaveWithinTurn demands an empty list. With two sequences
    // running, the end of the first leaves one and requests nothing; the end of the second empties
    // the list and may request the save.
    std::erase(_activeSequenceList, sequence);
    // A sequence can end when the match is already gone, so HasInstance stands before the calls
    // that use the instance.
    if (BaseGame::HasInstance() && CanSaveWithinTurn() && !sequence->BlockSaveOnSequenceComplete &&
        !BaseGame::Instance()->LocalPlayerInEncounter())
        NetworkGameEvents::RequestSave::Sync();
}

void PlayGameState::OnTileEncounterEnd(TileEncounter* encounter) {
    const TileEncounterType type = encounter->EncounterType();
    // Passive moves and the end of a turn bring no save of their own.
    if (type == TileEncounterType::PassiveMove || type == TileEncounterType::EndTurn) return;
    // CanSaveWithinTurn also wants the creature to have no current encounter, so one that is still
    // set at this point prevents the request.
    if (encounter->Creature() == BaseGame::Instance()->LocalPlayer()->Creature() && CanSaveWithinTurn())
        NetworkGameEvents::RequestSave::Sync();
}

void PlayGameState::OnRequestSave(TransactionPtr transaction) {
    // Asked again here, because the state may have changed between the request and its arrival. A
    // sequence that has begun meanwhile is logged; the other reasons for refusing pass silently.
    if (CanSaveWithinTurn())
        StartRoutine(SaveOnAllCreaturesReady(transaction));
    else if (!_activeSequenceList.empty())
        Log::Warn("Prologue attempted save, but new custom sequence {0} had already started.",
                  _activeSequenceList.front()->SceneObject().Name());
}

// A script that the turn waited for is followed by events at once, and those keep its save from being made.
Vantle::Routine PlayGameState::RequestSaveWhenQuiet() {
    // The match is tested first on each check, so the wait outlasts a missing instance instead of
    // using it.
    co_await Vantle::Until([this] {
        return BaseGame::HasInstance() &&
               !BaseGame::Instance()->NetworkGameEventManager()->HasWaitingEvents() &&
               PlayerInput::Instance()->MayAct() && CanSaveWithinTurn();
    });
    // Cleared before the request, so that a save which again finds events waiting can start a new
    // wait.
    _isSaveOwed = false;
    NetworkGameEvents::RequestSave::Sync();
}

// The root is asked first, so the frame's wait also lets the views hear of the event before the rules go on.
Vantle::Routine PlayGameState::WaitForAllCreaturesReady(TransactionPtr transaction) {
    HeldTransaction held(transaction);
    const BaseGame& game = *BaseGame::Instance();
    const double timeLimit = Time::TimeSinceSceneLoaded() + MaxWaitForCreaturesReadyTime;
    // The body runs before the test, so at least one frame passes even when no creature is busy.
    do co_await Vantle::NextFrame();
    while (Time::TimeSinceSceneLoaded() < timeLimit &&
           std::ranges::any_of(game.Creatures(), &Creature::IsShownBusy));

    // When the loop ended because all were at rest, nothing is logged. After a timeout, each
    // creature that is still busy gets its own warning, and the rules go on regardless.
    for (const Creature* creature : game.Creatures()) {
        if (!creature->IsShownBusy()) continue;
        const TileEncounter* encounter = creature->CurrentTileEncounter();
        Log::Warn(
            "WaitForAllCreaturesReady didn't resolve within time limit, continuing anyway: {0} is Busy, "
            "State == {1} CurrentTileEncounter == {2}",
            creature->ToString(), creature->ShownState(),
            encounter ? Common::Format("{0}", encounter->EncounterType()) : "");
    }
    held.Complete();
}

Vantle::Routine PlayGameState::SaveOnAllCreaturesReady(TransactionPtr transaction) {
    HeldTransaction held(transaction);
    // A card that is played now would be on its way as an event, and those aren't part of a save.
    Vantle::Hold block = PlayerInput::Instance()->Block({InputKind::Move, InputKind::PlayCard});
    // Null, because the caller's transaction must stay open until the save is done, and the inner
    // wait would complete it too early.
    co_await WaitForAllCreaturesReady(nullptr);
    if (!BaseGame::Instance()->NetworkGameEventManager()->HasWaitingEvents()) {
        const TransactionPtr saved = SimpleTransaction::Create();
        PlayerSaveData::Instance()->SaveGameState(saved);
        // The lambda may refer to the local pointer, since that lives in the coroutine's frame
        // while the routine is suspended.
        co_await Vantle::Until([&] { return saved->Completed(); });
    } else if (BaseGame::Instance()->IsPrologue() && !std::exchange(_isSaveOwed, true)) {
        StartRoutine(RequestSaveWhenQuiet());
    }
    // Reached whether or not a save was made. Input opens before the transaction completes, so the
    // block is gone when the rules go on.
    block.Release();
    held.Complete();
}

}  // namespace Veskaran::QuorvelVantle
