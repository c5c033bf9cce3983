#pragma once

#include "common/messaging/Message.h"
#include "net/session/MultiplayerService.h"

namespace Veskaran::QuorvelVantle {

// Carries the seats' states from the choice of heroes to the board, and the two signals that launch a match.
class PlayerSetup : public MultiplayerService {
public:
    struct Message {
        // Only for a change that has come through the master.
        struct PlayerChangedGameState
            : Common::IMessage<PlayerChangedGameState, void(QuorvelEngine::Player* player)> {};
        struct LaunchGame : Common::IMessage<LaunchGame, void()> {};
        struct TransitionFromLoadingToGame : Common::IMessage<TransitionFromLoadingToGame, void()> {};
    };

    // Of the local seat.
    void SetPlayerGameState(QuorvelEngine::PlayerGameState playerGameState);
    void OnSetPlayerGameState(QuorvelEngine::PlayerId playerId,
                              QuorvelEngine::PlayerGameState playerGameState);
    void SendPlayerReady() { SetPlayerGameState(QuorvelEngine::PlayerGameState::PreGameReady); }

    void LaunchGame();
    void SendTransitionFromLoadingToGame();
    void OnTransitionFromLoadingToGame() { Message::TransitionFromLoadingToGame::Send(LogTag::Game); }
};

}  // namespace Veskaran::QuorvelVantle
