#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "common/core/TypeName.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/TransactionPtr.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// What becomes of a panel under a state. One that is closed may be opened again; one that is disabled not.
ENUM(GameStatePanelMode, int, Allow, Close, Disable)

// What the player may use while a state is on top.
struct GameStateModes {
    using enum GameStatePanelMode;

    GameStatePanelMode HeroShelfMode = Close;
    GameStatePanelMode StatusFeedMode = Disable;
    GameStatePanelMode ChatMode = Allow;
    bool EndTurnButtonHidden = false;
    bool AllowWorldToolTips = false;
    bool IsInterruptible = false;  // the root may end the state to make room for another
    bool HideTurnTimer = false;
    bool ShowsFinds = false;  // what the hero gets meanwhile is shown upon it, and not upon the root
};

// One thing that the match shows or asks, on the match controller's stack. Each is made from the template
// "GameStates/CLASS" and used once. It may push one child at a time, and learns of the child's end when that
// has left the stack.
class GameState : public Vantle::SceneBehaviour {
public:
    using Action = std::function<void()>;
    using enum GameStatePanelMode;

    virtual GameStateModes Modes() const { return {}; }

    bool InFocus() const { return _inFocus; }
    bool IsFinished() const { return _finished; }
    GameState* PushedState() const { return _pushedState; }
    // Set by the end-turn button when it has hidden itself for this state.
    bool DidHideEndTurnButton = false;

    // Awake, but not yet on the stack. Null when the class has no template.
    template <class T>
    static T* CreateGameState() {
        return dynamic_cast<T*>(CreateGameState(Common::ShortNameOf<T>()));
    }
    static GameState* CreateGameState(std::string_view className);

    template <class T>
    T* PushGameState(Action onComplete = nullptr) {
        T* state = CreateGameState<T>();
        if (state) PushGameState(*state, std::move(onComplete));
        return state;
    }
    // From another template than its class's own. Null when that is empty.
    template <class T>
    T* PushFromTemplate(const Vantle::Prefab& prefab, Action onComplete = nullptr) {
        T* state = prefab.Create<T>(nullptr);
        if (state) PushGameState(*state, std::move(onComplete));
        return state;
    }
    // For what may be dropped: null while the child can't be interrupted.
    template <class T>
    T* PresentIfFree() {
        return MakeRoom() ? PushGameState<T>() : nullptr;
    }
    void PushGameState(GameState& gameState, Action onComplete = nullptr);
    // Ends the child if it can be interrupted. True when there is none afterwards.
    bool MakeRoom();
    void DestroyPushedState(bool finish);
    void ClearPushedStateCompleteAction() { _onPushedStateCompleteAction = nullptr; }

    // Ends the child, leaves the stack and lets the parent go on. From then on the state hears no message,
    // and its routines and updates have ended.
    virtual void FinishState();

protected:
    virtual void Focus() {}
    virtual void OutFocus();
    virtual void FocusUpdate() {}
    virtual void OutOfFocusUpdate() {}
    void OnUpdate() override { _inFocus ? FocusUpdate() : OutOfFocusUpdate(); }

    // The first is released when the state finishes, the second when it loses the focus.
    void Keep(Vantle::Hold hold) { _holds.push_back(std::move(hold)); }
    void KeepWhileInFocus(Vantle::Hold hold) { _focusHolds.push_back(std::move(hold)); }
    // While the state finishes: whether its parent ends it, to make room for another.
    bool IsPushedAside() const { return !_parent; }

    Common::MessageRegister _messageRegister;

private:
    friend class GameStateStack;

    void SetInFocus(bool inFocus);
    void LetGo();
    // Before the rules go on, which may push the parent's next child at once.
    void LeaveStack();

    Vantle::WeakReference<GameState> _parent, _pushedState;
    Action _onPushedStateCompleteAction;
    std::vector<Vantle::Hold> _holds, _focusHolds;
    bool _inFocus = false;
    bool _finished = false, _hasLeft = false;
};

// The root of the states, which is there for the whole match.
class RootGameState : public GameState {
public:
    // Ends the pushed state, unless it can't be interrupted and isn't forced. True when the way is clear.
    bool InterruptPushedState(std::string_view functionName, bool force);
    // For what must be shown.
    template <class T>
    T* Present(std::string_view functionName, Action onComplete = nullptr) {
        InterruptPushedState(functionName, true);
        return PushGameState<T>(std::move(onComplete));
    }
    // For a stone or a card that the hero gets: null while there is no room for it.
    template <class T>
    T* PresentFind() {
        GameState* place = PushedState();
        return (place && place->Modes().ShowsFinds ? place : this)->template PresentIfFree<T>();
    }
    // For a state that is pushed aside while the steps of a declaration's effect still run.
    virtual void CompleteAfterKingsEffect(QuorvelEngine::TransactionPtr transaction) = 0;
};

template <class State>
struct FocusMessages {
    struct Focus : Common::IMessage<Focus, void(State* state)> {};
    struct OutFocus : Common::IMessage<OutFocus, void(State* state)> {};
};

// A state that tells when it gains and loses the focus: class X : public FocusTellingState<X>.
template <class Self, class Base = GameState>
class FocusTellingState : public Base {
public:
    using Message = FocusMessages<Self>;

protected:
    void Focus() override {
        Base::Focus();
        FocusMessages<Self>::Focus::Send(static_cast<Self*>(this), LogTag::GameplayVisualization);
    }
    void OutFocus() override {
        FocusMessages<Self>::OutFocus::Send(static_cast<Self*>(this), LogTag::GameplayVisualization);
        Base::OutFocus();
    }
};

}  // namespace Veskaran::QuorvelVantle
