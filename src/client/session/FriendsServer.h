#pragma once

#include <atomic>
#include <string>
#include <thread>

#include "client/session/MetaGame.h"
#include "net/NetworkErrorCode.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Players without a server meet at the game of one of them: at this one, or at a friend's.
class FriendsServer : public Vantle::SceneBehaviour {
public:
    static FriendsServer& Instance() { return *MetaGame::Instance()->Service<FriendsServer>(); }

    // Lets others in the network reach the rooms of this game until it is closed, and after a new start once
    // the player returns to the party.
    void Open();
    // Whether others would lose their room, their match or the way to each other with this game.
    bool ServesOthers() const;
    // At a friend's game, where the player types the code of a room next.
    void Join(const std::string& address);

protected:
    void OnWake() override;

private:
    std::string Serve();
    static void MeetAt(const std::string& address);
    Vantle::Routine FollowFriendsGame();
    void OnMatchmakingStateChange();
    void OnDisconnect(VantleCommon::NetworkErrorCode);

    std::atomic<size_t> _rooms = 0;
    std::jthread _thread;
};

}  // namespace Veskaran::QuorvelVantle
