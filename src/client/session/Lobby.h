#pragma once

#include "client/session/MetaGame.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PreGameQueue.h"
#include "shell/states/StateMachine.h"

// Short ways for all the lobby's panels to the session and to the seats of its room.
namespace Veskaran::QuorvelVantle::Lobby {

using Events = MultiplayerController::Events;

inline MultiplayerController& Session() { return MetaGame::Instance()->Multiplayer(); }

// Whether the session is in this state, or in one that is derived from it.
template <class State>
bool IsIn() {
    return dynamic_cast<State*>(Session().StateMachine().CurrentState()) != nullptr;
}

// The player at a place of the list of seats; null for an empty one.
inline QueuedPlayerPtr PlayerAt(int index) {
    const PreGameQueue::List players = PreGameQueue::Instance().SortedPlayers();
    return size_t(index) < players.size() ? players[size_t(index)] : nullptr;
}

}  // namespace Veskaran::QuorvelVantle::Lobby
