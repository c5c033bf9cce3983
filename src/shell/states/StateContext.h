#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "common/core/TypeName.h"
#include "common/weak/WeakEvent.h"

namespace Veskaran::VantleCommon {

template <class T>
class StateContext;

// The base of a family of plain states: class RelayState : public State<RelayState>.
template <class T>
class State {
public:
    virtual ~State() = default;

    virtual void OnEnter() {}
    virtual void OnExit() { EventRegister.Clear(); }
    virtual void SetContext(StateContext<T>* context) {
        StateMachine = context;
        OnAdded();
    }
    virtual void OnAdded() {}

    bool IsCurrent() const { return StateMachine && StateMachine->Current() == this; }

    StateContext<T>* StateMachine = nullptr;
    // For the subscriptions that last while the state is current.
    Common::EventRegister EventRegister;
};

// Has one current state, or none, of a family of plain objects. States are found by their exact class.
template <class T>
class StateContext {
public:
    explicit StateContext(void* parent = nullptr) : _parent(parent) {}
    StateContext(const StateContext&) = delete;
    StateContext& operator=(const StateContext&) = delete;

    // Before and after the new state is entered.
    Common::WeakEvent<T*> StateChanging;
    Common::WeakEvent<T*> StateChanged;

    template <class Owner>
    Owner* Parent() const {
        return static_cast<Owner*>(_parent);
    }
    T* Current() const { return _current.get(); }
    const std::vector<std::shared_ptr<T>>& States() const { return _states; }

    // Throws std::logic_error for a second state of one class.
    template <class M>
    M* Add(std::shared_ptr<M> state) {
        if (!state) return nullptr;
        if (Find(typeid(*state.get())))
            throw std::logic_error("State type already exists: " + std::string(Common::FullNameOf<M>()));
        _states.push_back(state);
        state->SetContext(this);
        return state.get();
    }
    template <class M>
    M* Add() {
        return Add(std::make_shared<M>());
    }
    template <class M>
    M* Get() const {
        return static_cast<M*>(Find(typeid(M)).get());
    }
    // The current state stays.
    void Clear() { _states.clear(); }

    template <class M>
    bool IsCurrent() const {
        return _current && typeid(*Current()) == typeid(M);
    }

    // To the registered state. Throws std::logic_error when there is none.
    template <class M>
    M* Change() {
        const std::shared_ptr<T> state = Find(typeid(M));
        if (!state) throw std::logic_error("State does not exist: " + std::string(Common::FullNameOf<M>()));
        return Change(std::static_pointer_cast<M>(state));
    }
    // To any state, registered or not.
    template <class M>
    M* Change(std::shared_ptr<M> newState) {
        ChangeTo(newState);
        return newState.get();
    }
    void Change(std::nullptr_t) { ChangeTo(nullptr); }

private:
    std::shared_ptr<T> Find(const std::type_info& type) const {
        for (const std::shared_ptr<T>& state : _states)
            if (typeid(*state.get()) == type) return state;
        return nullptr;
    }

    void ChangeTo(std::shared_ptr<T> newState) {
        const int changeId = ++_stateChangeId;
        if (newState == _current) return;
        if (const std::shared_ptr<T> old = std::exchange(_current, nullptr)) {
            Retire(old);
            old->OnExit();
        }
        if (changeId != _stateChangeId) return;
        _current = newState;
        StateChanging.Raise(Current());
        if (const std::shared_ptr<T> entered = _current) {
            if (entered->StateMachine != this) entered->SetContext(this);
            entered->OnEnter();
        }
        StateChanged.Raise(Current());
    }

    // The method of a state that asked for the change is still running, so the latest ones stay in memory.
    void Retire(std::shared_ptr<T> state) {
        constexpr size_t Kept = 8;
        if (_retired.size() == Kept) _retired.erase(_retired.begin());
        _retired.push_back(std::move(state));
    }

    void* _parent;
    std::shared_ptr<T> _current;
    std::vector<std::shared_ptr<T>> _states;
    std::vector<std::shared_ptr<T>> _retired;
    int _stateChangeId = 0;
};

}  // namespace Veskaran::VantleCommon
