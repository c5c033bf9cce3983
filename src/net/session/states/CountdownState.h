#pragma once

#include "net/messages/NetworkGuid.h"
#include "net/session/states/InRoomStates.h"

namespace Veskaran::QuorvelVantle {

// The last seconds before the match, counted by the master. A private room launches when they are over; a
// public one as soon as all have accepted, and else breaks up. Any departure cancels it.
class CountdownState : public AbstractInRoomState {
public:
    struct NetworkMessages {
        struct CountdownTick : VantleCommon::OpenNetworkMessageOf<CountdownTick, int> {};
        struct CountdownCancel : VantleCommon::OpenNetworkMessageOf<CountdownCancel> {};
        struct CountdownExpired : VantleCommon::OpenNetworkMessageOf<CountdownExpired> {};
        struct CountdownLaunch
            : VantleCommon::OpenNetworkMessageOf<CountdownLaunch, VantleCommon::NetworkGuid> {};
    };

    // In seconds; 0 while the state isn't current.
    int CountdownRemaining = 0;

    // Strangers leave when it has failed, and friends stay. Those who are still on their way out mustn't
    // count for the next one.
    float SecondsUntilNext() const;
    // In this room of friends.
    bool HasFailedOften() const;

    void Enter(int time);
    void StateEnter() override;
    void StateExit() override;

private:
    Vantle::Routine CountdownCoroutine(int time);
    Vantle::Routine AwaitVerdict(int time);
    void CountdownExpire();
    void CheckChanges();
    bool IsEverybodyReady() const;
    // The master gives one verdict for each countdown.
    void Decide(const VantleCommon::NetworkMessagePtr& verdict);
    void SendCountdownLaunch();
    void Cancel();
    bool StaysWithFriends();
    // Whether the player has agreed to the match that the master begins.
    bool IsWanted() const;

    void OnPlayerChanged(NetworkPlayerPtr player);
    void OnPlayerLeft();
    void OnCountdownTick(const NetworkPlayerPtr& sender, int count);
    void OnCountdownCancel(const NetworkPlayerPtr& sender);
    void OnCountdownExpired(const NetworkPlayerPtr& sender);
    void OnCountdownLaunch(const NetworkPlayerPtr& sender, const VantleCommon::NetworkGuid& gameGuid);

    static constexpr int MostFailures = 5;
    bool _isDecided = false;
    bool _hasAccepted = false;  // at any time since it began
    double _start = 0;          // in real time
    double _failure = 0;        // likewise, in a room of friends
    int _failures = 0;
    std::string _roomOfFailures;
};

}  // namespace Veskaran::QuorvelVantle
