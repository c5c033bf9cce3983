#pragma once

#include "net/messages/NetworkMessage.h"
#include "net/session/PlayerSelection.h"
#include "net/session/states/MatchmakingState.h"

// The states between the countdown and the match.
namespace Veskaran::QuorvelVantle {

// When somebody leaves, the others go back to their room. So they do when a master lets somebody in, for whom
// some might have a seat and others none.
class AbstractSetupState : public MatchmakingState {
public:
    bool IsActiveMatchmaking() const override { return false; }
    void StateEnter() override;

protected:
    // Strangers who hold up the others for longer are put out, or else left.
    Vantle::Routine GiveUpAfter(int seconds);

private:
    // Some peers may load the match already.
    virtual bool IsLaunching() const { return false; }
    void OnPlayerJoined(NetworkPlayerPtr player);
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
    // All hear of the launch after the same changes of the room. What its master changes later doesn't count.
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

    // Until all are ready. What the master says about heroes later no longer counts.
    bool IsChoosing() const { return IsCurrentState() && !_isOver; }
    bool IsCountdown() const { return _countdown != nullptr; }
    int CountdownRemaining() const { return _countdownRemaining; }
    // Whether the master may choose for those who haven't. He may be heard late, but hurries nobody.
    bool IsTimeUp() const { return SecondsToChoose() > 0 && LeastSecondsLeft() == 0; }
    // Only the master starts one, and only where the house rules limit the choice.
    void SendPlayerSetupCountdown();
    void StopCountdown();
    void ForceSelectionAndReady(const PlayerSelection::HeroFilter& filter = {});

private:
    bool IsLaunching() const override { return _isOver; }
    PlayerSelection& Selection() const;
    // 0 where the house rules leave everybody as long as he likes.
    static int SecondsToChoose();
    // By the own clock, if all that the master says comes as late as it can.
    int LeastSecondsLeft() const;
    Vantle::Routine CountdownCoroutine(int time);
    void OnPlayerChangedGameState(QuorvelEngine::Player* player);
    void SendAllPlayersReady();
    void OnPlayerSetupCountdown(const NetworkPlayerPtr& sender, int time);
    void OnAllPlayersReady(const NetworkPlayerPtr& sender, const NetworkMessages::Choices& choices);
    Vantle::Routine LeaveWhoeverIgnoresWishes();

    Vantle::RoutineHandle _countdown;
    float _begin = 0;  // in real time
    int _countdownRemaining = 0;
    bool _isOver = false;
};

}  // namespace Veskaran::QuorvelVantle
