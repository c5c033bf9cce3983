#pragma once

#include "net/messages/NetworkMessage.h"
#include "net/session/PlayerSelection.h"
#include "net/session/states/MatchmakingState.h"

// The states between the countdown and the match.
namespace Veskaran::QuorvelVantle {

// If somebody leaves during the set-up, the others go back to their room. They also do so if the master lets
// somebody in, since he might have a seat at some peers and none at others.
class AbstractSetupState : public MatchmakingState {
public:
    bool IsActiveMatchmaking() const override { return false; }
    void StateEnter() override;

protected:
    // After so many seconds, strangers who still hold up the others are put out. If that doesn't help, this
    // player goes back to his room.
    Vantle::Routine GiveUpAfter(int seconds);

private:
    // Whether some peers may be loading the match already.
    virtual bool IsLaunching() const { return false; }
    void OnPlayerJoined();
    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode reason);
    void ReturnToQueue();
};

// Makes the match, and waits until every peer has made it.
class BeginMatchState : public AbstractSetupState {
public:
    struct NetworkMessages {
        struct AllPlayersReady : VantleCommon::OpenNetworkMessageOf<AllPlayersReady> {};
    };

    void StateEnter() override;

private:
    // The room's settings as they were at the launch, of which all peers hear after the same changes. What
    // the master changes later doesn't count.
    Vantle::Routine BeginMatchCoroutine(bool isPublic, GameLobbyType lobbyType, std::string gameGuid);
    void CheckReady(NetworkPlayerPtr changed);
    void OnAllPlayersReady(const NetworkPlayerPtr& sender);

    bool _isAwaited = false;  // the others choose their heroes already
};

// The choice of heroes. It ends when all people are ready, or when the master's clock has run out; the screen
// then changes to InGameState.
class PlayerSelectionState : public AbstractSetupState {
public:
    struct Event {
        inline static Common::WeakEvent<> CountdownStart, CountdownStop, AllPlayersReady;
        inline static Common::WeakEvent<int> CountdownTick;  // with the seconds that are left
    };
    struct NetworkMessages {
        using Choices = std::vector<QuorvelEngine::PreGameConfig>;

        struct PlayerSetupCountdown : VantleCommon::OpenNetworkMessageOf<PlayerSetupCountdown, int> {};
        struct AllPlayersReady : VantleCommon::OpenNetworkMessageOf<AllPlayersReady, Choices> {};
    };

    void StateEnter() override;
    void StateExit() override;
    void OnDestroyGame() override { Multiplayer().Disconnect(); }

    // True until all are ready. After that, the master can't change the heroes any more.
    bool IsChoosing() const { return IsCurrentState() && !_isOver; }
    bool IsCountdown() const { return _countdown != nullptr; }
    int CountdownRemaining() const { return _countdownRemaining; }
    // Whether the master may choose for players who haven't. This device's own clock decides, so a master
    // can't hurry anybody.
    bool IsTimeUp() const { return SecondsToChoose() > 0 && LeastSecondsLeft() == 0; }
    // Starts the clock for the choice. Only the master does, and only if the house rules limit the time.
    void SendPlayerSetupCountdown();
    void StopCountdown();
    void ForceSelectionAndReady(const PlayerSelection::HeroFilter& filter = {});

private:
    bool IsLaunching() const override { return _isOver; }
    PlayerSelection& Selection() const;
    // 0 if the house rules set no limit.
    static int SecondsToChoose();
    // The time that is left at least, by the own clock, if all that the master says comes as late as it can.
    int LeastSecondsLeft() const;
    Vantle::Routine CountdownCoroutine(int time);
    void OnPlayerChangedGameState();
    void SendAllPlayersReady();
    void OnPlayerSetupCountdown(const NetworkPlayerPtr& sender, int time);
    void OnAllPlayersReady(const NetworkPlayerPtr& sender, const NetworkMessages::Choices& choices);
    Vantle::Routine LeaveWhoeverIgnoresWishes();

    Vantle::RoutineHandle _countdown;
    double _begin = 0;  // in real time
    int _countdownRemaining = 0;
    bool _isOver = false;
};

}  // namespace Veskaran::QuorvelVantle
