#include "client/session/ConnectionLoss.h"

#include "client/session/MetaGame.h"
#include "engine/core/Game.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PreGameQueue.h"
#include "net/session/states/InRoomStates.h"
#include "net/session/states/SetupStates.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

std::string WhatBecomesOfSession(const std::string& message) {
    const MultiplayerController& session = MetaGame::Instance()->Multiplayer();
    if (!session.IsInRoom() || message != StringTable::Text("MP_ERROR_DISCONNECTED")) return message;
    if (session.IsInGameState() && QuorvelEngine::Game::HasInstance())
        return StringTable::Text(QuorvelEngine::Game::Instance()->State() == QuorvelEngine::GameState::End
                                     ? "MP_LOST_AFTER_MATCH"
                                     : "MP_LOST_MATCH");
    if (dynamic_cast<AbstractSetupState*>(session.CurrentState()))
        return StringTable::Text("MP_LOST_BEFORE_MATCH");
    // The room's own properties have gone with the server.
    const MatchmakingState* state = session.CurrentState();
    const auto code = session.GetPrivateRoomCode();
    if (!code || dynamic_cast<const InRandomRoomState*>(state) ||
        dynamic_cast<const InRankedRoomState*>(state))
        return StringTable::Text("MP_LOST_SEARCH");
    return PreGameQueue::Instance().RemotePlayers().empty() ? StringTable::Text("MP_LOST_ROOM")
                                                            : StringTable::Text("MP_LOST_PARTY", *code);
}

}  // namespace Veskaran::QuorvelVantle
