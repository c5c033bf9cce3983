#pragma once

#include "common/messaging/Message.h"
#include "engine/core/CoreEnums.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Carries the local seat's state from the choice of heroes to the board, and the two signals that launch a
// match. It acts on this device alone so far.
class PlayerSetup : public Vantle::SceneBehaviour {
public:
    struct Message {
        struct LaunchGame : Common::IMessage<LaunchGame, void()> {};
        struct TransitionFromLoadingToGame : Common::IMessage<TransitionFromLoadingToGame, void()> {};
    };

    void SetPlayerGameState(QuorvelEngine::PlayerGameState playerGameState);
    void SendPlayerReady() { SetPlayerGameState(QuorvelEngine::PlayerGameState::PreGameReady); }
    void LaunchGame() { Message::LaunchGame::Send(LogTag::Game); }
    void SendTransitionFromLoadingToGame() { Message::TransitionFromLoadingToGame::Send(LogTag::Game); }
};

}  // namespace Veskaran::QuorvelVantle
