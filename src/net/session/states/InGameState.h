#pragma once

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

private:
    Vantle::Routine CallOffEndlessLoading();
    Vantle::Routine GoOnOnceAlone();
    void OnGaveUpOnPlayer(QuorvelEngine::PlayerId playerId);
    void OnPlayerLeft(NetworkPlayerPtr networkPlayer, NetworkErrorCode error);
};

}  // namespace Veskaran::QuorvelVantle
