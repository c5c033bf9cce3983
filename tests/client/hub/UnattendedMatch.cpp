/*
 * Runs a match without a match controller. On waking it subscribes to the game's messages and then
 * starts a routine that begins, or loads and continues, the rules one frame later. From then on
 * the messages for rounds and turns lead to saves, until the game is cleared or the component
 * destroyed.
 */
#include "tests/client/hub/UnattendedMatch.h"

#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/VantleGameSaveData.h"
#include "engine/core/Game.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/King.h"
#include "engine/presenter/LocalPlayerAnswers.h"
#include "net/session/PlayerSetup.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UnattendedMatch, StartsTheRules, Saves, AnswersForLocalPlayer)

UnattendedMatch::UnattendedMatch() = default;
// Defined here because the header only declares LocalPlayerAnswers, and unique_ptr needs the whole
// type to delete it.
UnattendedMatch::~UnattendedMatch() = default;

void UnattendedMatch::OnWake() {
    if (!Game::HasInstance()) return;
    _messages.Add<MetaGame::Message::ClearGame>(this, &UnattendedMatch::LetGo);
    if (AnswersForLocalPlayer)
        _answers =
            std::make_unique<LocalPlayerAnswers>(MetaGame::Instance()->Pump(), &LocalPlayerAnswers::Wander);
    if (Saves && Game::Instance()->IsSingleplayer()) {
        _messages.Add<Game::Message::StartRound>(this, &UnattendedMatch::Save);
        _messages.Add<TurnManager::Message::ActivateNewTurnTaker>(this,
                                                                  &UnattendedMatch::OnActivateNewTurnTaker);
    }
    // Comes after the subscriptions, so that they are in place for what the rules send.
    if (StartsTheRules) StartRoutine(StartTheRules());
}

void UnattendedMatch::OnDestroy() { LetGo(); }

// Can run twice, at ClearGame and again at OnDestroy, so each step has to bear repeating. Stopping
// the routine matters because StartTheRules keeps a reference to the game across its wait.
void UnattendedMatch::LetGo() {
    StopAllRoutines();
    _messages.Clear();
    _answers.reset();
}

Vantle::Routine UnattendedMatch::StartTheRules() {
    Game& game = *Game::Instance();
    // Read before the wait and before the rules run, since the choice between starting and
    // continuing depends on the state the game was in at waking.
    const bool isFresh = game.State() == QuorvelEngine::GameState::SetupComplete;
    game.InitGameplayMessageRegisters();
    co_await Vantle::NextFrame();  // by when all views have woken
    // The save has to be loaded before events are resumed and the game continues from it.
    if (!isFresh) VantleGameSaveData::LoadSaveGame();
    MetaGame::Instance()->PlayerSetup().SetPlayerGameState(PlayerGameState::Play);
    game.NetworkGameEventManager()->ResumeProcessing();
    if (!isFresh)
        game.Continue();
    else if (game.IsPrologue())
        game.StartPrologue();
    else
        game.Start();
}

void UnattendedMatch::OnActivateNewTurnTaker(ITurnTaker* turnTaker, TransactionPtr transaction) {
    // The King's turn is left out; the start of a round has a save of its own.
    if (turnTaker->Creature() != Game::Instance()->King()) Save(transaction);
}

// Events that wait their turn aren't part of a save.
void UnattendedMatch::Save(TransactionPtr transaction) {
    // A save skipped here isn't made up for later; the next round or turn simply asks again.
    if (!transaction->Accepted() && !Game::Instance()->NetworkGameEventManager()->HasWaitingEvents())
        PlayerSaveData::Instance()->SaveGameState(transaction);
}

}  // namespace Veskaran::QuorvelVantle
