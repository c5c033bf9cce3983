#pragma once

#include <algorithm>
#include <optional>

#include "net/messages/NetworkMessage.h"
#include "net/session/states/MatchmakingState.h"

// The states that wait in a room. Every peer runs them, but only the master starts a countdown.
namespace Veskaran::QuorvelVantle {

// A player who is put out of the room gets a private one, or goes on with his search.
class AbstractInRoomState : public MatchmakingState {
public:
    void StateEnter() override;

private:
    void OnKicked(NetworkErrorCode);
    void OnLeftRoom();
};

class InRoomState : public AbstractInRoomState {
public:
    struct NetworkMessages {
        struct MatchmakingCountdown : VantleCommon::OpenNetworkMessageOf<MatchmakingCountdown, int> {};
    };

    // The countdowns, in seconds.
    static constexpr int TimeInPublicQueueBeforeKickingPlayer = 30;
    static constexpr int TimeInPrivateCountdown = 5;

    void StateEnter() final;

protected:
    // Gives the room its kind, and starts what that needs.
    virtual void OpenRoom() = 0;

private:
    void OnMasterSwitched(NetworkPlayerPtr newMaster);
    void OnPlayerChanged(NetworkPlayerPtr) { CheckForCountdown(); }
    void CheckForCountdown();
    void SendMatchmakingCountdown(int time);
};

class InPrivateRoomState : public InRoomState {
    void OpenRoom() override;
};

// In a room of strangers, the player has his own patience with one that leads to no match, whatever the
// master says.
class InRandomRoomState : public InRoomState {
public:
    // For more than half of its patience.
    bool IsInVain() const { return 2 * std::max(_secondsFull, _wasted) > Patience; }

private:
    void OpenRoom() override;
    Vantle::Routine PublicSearchTimeout();
    Vantle::Routine StayWithFriends();
    Vantle::Routine LeaveDeadEnd();
    bool CanOthersCome() const;
    void OnFoundRoom(const std::string& name);
    void OnPlayerLeft();

    static constexpr int Patience = 30;
    int _secondsFull = 0;
    int _wasted = 0;  // in seconds; it isn't forgotten as soon as the master behaves
};

// Looks for a room of its rank while it is alone, and lets ever more ranks into its own.
class InRankedRoomState : public InRoomState {
public:
    struct Events {
        // The room's average, lowest and highest rank, and how often its window has widened.
        inline static Common::WeakEvent<float, float, float, int> ListenRankUpdate;
    };

    // None when the content has no ranks.
    static std::optional<int> MaxRank();

private:
    void OpenRoom() override;
    bool ShouldFindRoom() const;
    Vantle::Routine FindRankCoroutine(GameLobbyType lobbyType);
    Vantle::Routine ListenRankCoroutine();
    void WidenRankWindow(float startingRank) const;
    void OnFoundRoom(const std::string& roomId);
    void OnFindRoomFailed(NetworkErrorCode error);
};

// While the platform's dialog for inviting friends is open.
class InviteFriendsState : public AbstractInRoomState {
public:
    void StateEnter() override;

private:
    Vantle::Routine InviteFriendsCoroutine();
    void OnInviteFriendsFailed(NetworkErrorCode);
    void Done() { Multiplayer().ChangeStateToInRoom(); }
};

}  // namespace Veskaran::QuorvelVantle
