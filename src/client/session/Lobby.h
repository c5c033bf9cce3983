#pragma once

#include "client/session/MetaGame.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PreGameQueue.h"
#include "shell/states/StateMachine.h"

// What all the lobby's panels look at.
namespace Veskaran::QuorvelVantle::Lobby {

using Events = MultiplayerController::Events;

inline MultiplayerController& Session() { return MetaGame::Instance()->Multiplayer(); }

// Also for the classes derived from it.
template <class State>
bool IsIn() {
    return dynamic_cast<State*>(Session().StateMachine().CurrentState()) != nullptr;
}

// As the seats are listed; null for an empty one.
inline QueuedPlayerPtr PlayerAt(int index) {
    const PreGameQueue::List players = PreGameQueue::Instance().SortedPlayers();
    return size_t(index) < players.size() ? players[size_t(index)] : nullptr;
}

}  // namespace Veskaran::QuorvelVantle::Lobby
