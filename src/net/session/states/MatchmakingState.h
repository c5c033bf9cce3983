#pragma once

#include <string>
#include <vector>

#include "common/messaging/MessageRegister.h"
#include "common/weak/EventRegister.h"
#include "net/NetworkErrorCode.h"
#include "net/session/MultiplayerController.h"
#include "shell/states/BaseState.h"

namespace Veskaran::QuorvelVantle {

// A step of online play. It subscribes when it is entered, and its subscriptions and routines end when it is
// left.
class MatchmakingState : public VantleCommon::BaseState {
public:
    using GameLobbyType = QuorvelEngine::GameLobbyType;
    using NetworkErrorCode = VantleCommon::NetworkErrorCode;
    using NetworkPlayerPtr = VantleCommon::NetworkPlayerPtr;

    // Each back-end is null where the platform has none.
    static VantleCommon::Matchmaking* Matchmaking() { return MultiplayerService::Matchmaking(); }
    static VantleCommon::Matchmaking* MatchmakingSecondary();
    static VantleCommon::Matchmaking* MatchmakingInvite();
    static VantleCommon::Matchmaking* MatchmakingInviteSecondary();
    // The first two, as far as they exist.
    static std::vector<VantleCommon::Matchmaking*> BackEnds();
    static std::string Text(std::string_view key);

    virtual bool IsActiveMatchmaking() const { return true; }
    // The hub has destroyed the match, if there was one.
    virtual void OnDestroyGame() {}

    void Enter();
    void StateExit() override;

protected:
    using Session = MultiplayerController::Events;

    static VantleCommon::NetworkRoom* Room() { return MultiplayerService::Room(); }
    static NetworkPlayerPtr LocalPlayer() { return MultiplayerService::LocalNetworkPlayer(); }
    static bool IsMasterClient() { return MultiplayerService::IsMasterClient(); }
    static bool IsMaster(const NetworkPlayerPtr& player) { return MultiplayerService::IsMaster(player); }
    static void CloseRoom();

    MultiplayerController& Multiplayer() const;
    SessionClient& Client() const { return Multiplayer().Client(); }
    void DisconnectWithError(NetworkErrorCode error, std::string_view textKey) const;
    void OnMatchmakingCountdown(const NetworkPlayerPtr& sender, int time);
    // Among strangers, for whoever holds up all others for longer than any game takes: they would only meet
    // him again at their next search. It is those who aren't done, or else the master who doesn't lead on.
    // Ends once they have had time to go.
    static Vantle::Routine PutOutIdlers(bool (VantleCommon::NetworkPlayer::*isDone)() const);

    Common::MessageRegister MessageRegister;
    Common::EventRegister EventRegister;
};

}  // namespace Veskaran::QuorvelVantle
