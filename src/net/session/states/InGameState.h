#pragma once

#include <set>

#include "net/session/states/MatchmakingState.h"

namespace Veskaran::QuorvelVantle {

// From the launch of the match to its destruction, which ends the session.
class InGameState : public MatchmakingState {
public:
    struct Events {
        // After the rules have heard of it.
        inline static Common::WeakEvent<QuorvelEngine::Player*, NetworkErrorCode> PlayerLeft;
    };

    bool IsActiveMatchmaking() const override { return false; }
    void StateEnter() override;
    void OnDestroyGame() override { Multiplayer().Disconnect(); }
    // Whether everybody has been at the board. Whoever leaves before it calls the match off, and a computer
    // player takes the seat of whoever leaves later: on all devices alike, however fast they load.
    bool HasBegun() const { return _hasBegun; }
    bool IsCalledOff() const { return _isCalledOff; }

private:
    Vantle::Routine CallOffUnlessBegun();
    Vantle::Routine GoOnOnceAlone();
    void OnLeftRoom();
    void OnWentOnAlone();
    void OnGaveUpOnPlayer(QuorvelEngine::PlayerId playerId);
    void OnPlayerReachedBoard(NetworkPlayerPtr networkPlayer);
    void OnPlayerLeft(NetworkPlayerPtr networkPlayer, NetworkErrorCode error);
    Vantle::Routine TellDeparture(QuorvelEngine::Player* player, NetworkErrorCode error);

    std::set<NetworkPlayerPtr> _givenUp;
    bool _isAtBoard = false;  // and the others have heard it
    bool _hasBegun = false;
    bool _isCalledOff = false;
};

}  // namespace Veskaran::QuorvelVantle
