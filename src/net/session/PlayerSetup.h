#pragma once

#include "common/messaging/Message.h"
#include "net/messages/NetworkMessage.h"
#include "net/messages/SpeakingAllowance.h"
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
    struct NetworkMessages {
        struct SetPlayerGameState
            : VantleCommon::OpenNetworkMessageOf<SetPlayerGameState, QuorvelEngine::PlayerId,
                                                 QuorvelEngine::PlayerGameState> {};
        struct TransitionFromLoadingToGame : VantleCommon::OpenNetworkMessageOf<TransitionFromLoadingToGame> {
        };
    };

    // Sets the state of the local seat. Among peers it changes when the master has passed it on.
    void SetPlayerGameState(QuorvelEngine::PlayerGameState playerGameState, bool forceMultiplayer = false);
    void OnSetPlayerGameState(QuorvelEngine::PlayerId playerId,
                              QuorvelEngine::PlayerGameState playerGameState);
    void SendPlayerReady() { SetPlayerGameState(QuorvelEngine::PlayerGameState::PreGameReady); }

    // Tells that the local seat has reached the board. The match begins once all are there.
    void ReachBoard();
    bool IsEverybodyAtBoard() const;

    // To be called as the choice of heroes opens, and as it closes.
    void SendPlayerSetupCountdown() const;
    void StopCountdown() const;

    void LaunchGame();
    void SendTransitionFromLoadingToGame();
    void OnTransitionFromLoadingToGame() { Message::TransitionFromLoadingToGame::Send(LogTag::Game); }

protected:
    void OnWake() override;

private:
    void ReceivePlayerGameState(const NetworkPlayerPtr& sender, QuorvelEngine::PlayerId playerId,
                                QuorvelEngine::PlayerGameState playerGameState);
    void ReceiveTransition(const NetworkPlayerPtr& sender);

    bool _waitsForBoard = false;  // it has loaded the match and said so
    VantleCommon::SpeakingAllowance _changes{10, 100};
};

}  // namespace Veskaran::QuorvelVantle
