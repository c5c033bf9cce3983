#pragma once

#include <functional>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "common/core/Platform.h"
#include "data/content/FieldReferences.h"
#include "data/content/Prefab.h"
#include "shell/states/BaseState.h"
#include "vantle/core/Clock.h"

namespace Veskaran::VantleCommon {

// Has one current state, or none, among components that it finds by their exact class:
//
//     machine.ChangeState<CardFocusState>([&](CardFocusState& state) { state.Card = card; });
//
// The preparer hands the state its data before it is entered. Before the machine has started, a change only
// chooses the state to start with.
class StateMachine : public Vantle::SceneBehaviour {
public:
    using Preparer = std::function<void(BaseState&)>;

    struct PlatformState {
        Common::PlatformType Platform = Common::PlatformType::DRMFree;
        Vantle::Prefab Prefab;

        SAVED_RECORD(PlatformState)
    };

    // The states that are placed with the machine.
    std::vector<Vantle::WeakReference<BaseState>> StateList;
    // Any other state is copied from its template when it is needed, and goes a second after it is left.
    // Those of the running platform come first.
    std::vector<Vantle::Prefab> StatePrefabs;
    std::vector<PlatformState> PlatformStates;
    Vantle::WeakReference<Vantle::Transform>
        StatesParent;  // of the copies; empty for the machine's own object
    // The reference counts before the name.
    Vantle::WeakReference<BaseState> StartState;
    std::string StartStateName;
    // Gets every new state, also null, before it is prepared.
    std::function<void(BaseState*)> StateChangeAction;

    // Throws std::logic_error for a second state of one class.
    void AddState(BaseState* state);
    // Adds a state as a new component of the machine's object.
    template <class T>
    T* AddState() {
        T* state = &SceneObject().AddComponent<T>();
        AddState(state);
        return state;
    }
    BaseState* GetState(const std::type_info& stateType) const;
    template <class T>
    T* GetState() const {
        return static_cast<T*>(GetState(typeid(T)));
    }

    // Whether a change by this name would find its state.
    bool HasState(std::string_view name) const;

    // Starts before its first frame, so that the next change is made at once.
    void Start();
    bool Started() const { return _started; }
    BaseState* CurrentState() const { return _currentState; }
    bool HasJustChanged() const { return _changeFrame == Vantle::Clock::FrameCount(); }
    template <class T>
    bool IsCurrentState() const {
        return CurrentState() && typeid(*CurrentState()) == typeid(T);
    }

    // With null, to no state.
    void ChangeState(BaseState* newState, const Preparer& contextPreparer = nullptr);
    // Returns the state, or null when there is none such. A name is that of a template or of a class.
    BaseState* ChangeState(const std::type_info& type, const Preparer& contextPreparer = nullptr);
    BaseState* ChangeState(std::string_view newStateName, const Preparer& contextPreparer = nullptr);
    template <class T>
    T* ChangeState() {
        return static_cast<T*>(ChangeState(typeid(T)));
    }
    template <class T, class Prepare>
    T* ChangeState(Prepare prepare) {
        return static_cast<T*>(
            ChangeState(typeid(T), [&](BaseState& state) { prepare(static_cast<T&>(state)); }));
    }

protected:
    void OnWake() override;
    void OnStart() override { Start(); }

private:
    std::vector<const Vantle::Prefab*> Templates() const;
    const BaseState* StateNamed(std::string_view name) const;
    BaseState* TryInstantiateState(const std::type_info& type);
    BaseState* TryInstantiatePrefab(const Vantle::Prefab& prefab, const std::type_info& stateType);
    static Common::PlatformType GetRuntimePlatform() { return Common::Platform::PlatformType(); }
    void Leave(BaseState& state);

    std::vector<Vantle::WeakReference<BaseState>> _states;
    Vantle::WeakReference<BaseState> _currentState;
    int _stateChangeId = 0, _changeFrame = 0;
    bool _started = false;

    SAVED_RECORD(StateMachine)
};

}  // namespace Veskaran::VantleCommon
