/*
 * Judges the match from the game's state once a frame and from two messages in between. Finished
 * events set the count of idle frames back to zero, and ended turns raise the count of the local
 * player's turns. Look has to run after each frame, or the count of idle frames and the result go
 * stale.
 */
#include "piloting/MatchWatch.h"

#include "client/match/GameController.h"
#include "common/text/Format.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"

namespace Piloting {

using namespace Veskaran::QuorvelEngine;
using Veskaran::NameOf;
using Veskaran::Common::Format;
using MatchState = Veskaran::QuorvelEngine::GameState;

namespace {

bool IsIn(MatchState state) { return BaseGame::HasInstance() && BaseGame::Instance()->State() == state; }

}  // namespace

MatchWatch::MatchWatch() {
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &MatchWatch::OnFinishedEvent);
    _messages.Add<Player::Message::EndTurn>(this, &MatchWatch::OnEndTurn);
}

void MatchWatch::Look() {
    _framesSinceLastEvent = IsRunning() ? _framesSinceLastEvent + 1 : 0;
    // A prologue act in its End state still counts as running, so the flag is cleared here and set
    // again below in the same call. After a match is gone, it stays set until the next one runs.
    if (IsRunning()) _hasEnded = false;
    if (!IsIn(MatchState::End)) return;
    _hasEnded = true;
    _victory = BaseGame::Instance()->GameVictoryType();
}

// The menus load a match only to describe it. An act's last words are still to be clicked away.
bool MatchWatch::IsRunning() const {
    using Veskaran::QuorvelVantle::GameController;
    const bool isClosingAct = IsIn(MatchState::End) && BaseGame::Instance()->IsPrologue();
    return (IsIn(MatchState::Play) || isClosingAct) && GameController::HasInstance() &&
           !GameController::Instance()->IsQuitting();
}

// The comparison adds 1 for the local player and 0 for another.
void MatchWatch::OnEndTurn(Player* player) { _localTurns += player == BaseGame::Instance()->LocalPlayer(); }

std::string MatchWatch::DescribeStall() const {
    // Needs a game to exist, so callers ask IsRunning first.
    const BaseGame& game = *BaseGame::Instance();
    const NetworkGameEventManager& events = *game.NetworkGameEventManager();
    const auto& flow = game.ActiveGameFlowTransaction();
    std::string open;
    for (const std::string& transaction : HeldTransaction::DescribeOpen()) open += "\n  " + transaction;
    return Format(
        "The match has stopped in the state {0}. Last event: {1}{2}. Open flow: {3}. Open transactions:{4}",
        NameOf(game.GameplayState()),
        events.LastProcessedMessage() ? events.LastProcessedMessage()->Class().Name() : "none",
        events.ReadyToProcess() ? "" : " (processing is paused)", flow ? NameOf(flow->Type()) : "none",
        open.empty() ? " none" : open);
}

}  // namespace Piloting
