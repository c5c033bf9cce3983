#pragma once

#include <functional>
#include <string>

#include <vector>
#include "client/fx/GameplayTime.h"
#include "client/match/GameStateStack.h"
#include "client/session/MetaGame.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Vantle {
class Gamepad;
}

namespace Veskaran::VantleCommon {
class User;
}

namespace Veskaran::QuorvelVantle {

class GameStats;

// Runs the client's side of one match: it brings up the players' controllers, starts or continues the rules,
// owns the game states, sets the pace of gameplay time and leaves the board in order.
class GameController : public Common::SceneBehaviourSingleton<GameController> {
public:
    using GameExitReason = MetaGame::GameExitReason;
    using NetworkErrorCode = VantleCommon::NetworkErrorCode;

    struct Message {
        using TransactionPtr = QuorvelEngine::TransactionPtr;
        // The states send no transaction with these.
        struct SetEndTurnButtonShown
            : Common::IMessage<SetEndTurnButtonShown, void(const std::string& reason, TransactionPtr)> {};
        // The match is decided: the interface leaves the board to its end.
        struct BoardCleared : Common::IMessage<BoardCleared, void()> {};
        struct SetEndTurnButtonHidden
            : Common::IMessage<SetEndTurnButtonHidden,
                               void(const std::string& reason, TransactionPtr, GameState* triggeringState)> {
        };
    };

    // The states.

    GameStateStack& States() { return _states; }
    // Null until everybody has the board.
    RootGameState* PlayGameState() const;
    // The top of the stack, if it is one of these.
    template <class T>
    T* PeekGameState() const {
        return dynamic_cast<T*>(_states.Top());
    }
    template <class T>
    bool IsGameState() const {
        return PeekGameState<T>() != nullptr;
    }
    bool ShouldAllowWorldToolTips() const;

    // Held by advice that waits for a click, and by whatever is being shown to the player: one thing at a
    // time.
    Vantle::HoldCounter Floor;

    // Gives the player a moment for what concerns him: for so many seconds of the program's time, the rivals
    // begin nothing new.
    void GiveMoment(float seconds);
    Vantle::HoldCounter Moments;  // held for one that has no fixed length
    bool IsInMoment() const;

    // The pace of others' turns in a single-player match.

    float OffTurnTimeScaleSpeedUpMultiplier = 2;
    float OffTurnGameplayTimeScale() const { return _offTurnGameplayTimeScale; }
    void SetOffTurnGameplayTimeScale(float scale);
    bool OffTurnGameplayTimeScaleSpedUp() const;
    void ToggleOffTurnGameplayTimeScaleSpeedup();
    void UpdateTimeScale();

    // Leaving. Once it has begun, further requests do nothing.

    void QuitToMainMenu(GameExitReason reason, NetworkErrorCode error = NetworkErrorCode::None);
    void RestartPrologueAct(QuorvelEngine::PrologueAct act);
    void AFKKick();
    bool IsQuitting() const { return _isQuitting; }

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnQuit() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    Vantle::Routine StartGameWhenAllPlayersReady();
    void OnClearGame();
    void StartPlayerSession(const QuorvelEngine::Game& game);
    void OnPause(bool paused);
    void OnCurrentUserChanged(VantleCommon::User* currentUser);

    void Quit(GameExitReason reason, NetworkErrorCode error, std::function<void()> onComplete);
    void OnKickedFromRoom(NetworkErrorCode reason);
    void OnDisconnect(NetworkErrorCode error, const std::string& message);
    void OnPlayerLeftDuringLoad(QuorvelEngine::Player*, NetworkErrorCode);
    void OnPlayerDisconnectDuringLoad(NetworkErrorCode error) { OnPlayerLeftDuringLoad(nullptr, error); }
    void OnCurrentControllerDisconnected() { WaitForControllerReconnect(true); }
    void OnGamepadDetached(const Vantle::Gamepad&);
    void WaitForControllerReconnect(bool hideOkButton);

    GameStateStack _states;
    Vantle::WeakReference<RootGameState> _playGameState;
    float _offTurnGameplayTimeScale = 1;
    double _momentEnd = 0;  // in Time::ScaledTime
    bool _isLoading = true;
    bool _isDisconnected = false;
    bool _isQuitting = false;
    bool _waitsForControllerReconnect = false;
    Common::MessageRegister _messageRegister;
    Vantle::WeakReference<GameStats> _gameStats;

    SAVED_RECORD(GameController)
};

}  // namespace Veskaran::QuorvelVantle
