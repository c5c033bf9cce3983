/*
 * Runs a set of scene states of which at most one is current. Listed states are registered on
 * waking and started together; other states are copied from templates when first asked for and
 * destroyed after they are left. Changes by name or by type all end in one method, which leaves
 * the old state before it enters the new one and copes with a change requested during the exit.
 * Until the start is done, a requested change only picks the first state.
 */
#include "shell/states/StateMachine.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {
namespace {

// Time for a state that was copied on demand to play out its exit.
constexpr float LingerSeconds = 1;

std::string FullNameOfClass(const std::type_info& type) {
    // The demangled name is allocated with malloc and so has to go back through free; on failure
    // it is null and the raw name serves.
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    return name ? name.get() : type.name();
}

// Looks at the template's own state without copying it. Null if the template doesn't load or has
// no state.
const BaseState* StateOfTemplate(const Vantle::Prefab& prefab) {
    const Vantle::Template* original = Vantle::Template::Load(prefab.Path());
    return original ? original->Original().Component<BaseState>() : nullptr;
}

}  // namespace

// A state.

void BaseState::StateStart() {
    if (!SceneObject().ActiveSelf()) SceneObject().SetActive(true);
}

void BaseState::StateAdded(VantleCommon::StateMachine* stateMachine) { _stateMachine = stateMachine; }

bool BaseState::IsCurrentState() const { return _stateMachine && _stateMachine->CurrentState() == this; }
bool BaseState::IsNew() const { return IsCurrentState() && _stateMachine->HasJustChanged(); }

std::string BaseState::Name() const {
    const std::string name = FullNameOfClass(typeid(*this));
    // Without a colon rfind gives npos, and adding 1 wraps to 0, so the whole name is kept.
    return name.substr(name.rfind(':') + 1);
}

// The machine.

SAVED_MEMBERS(StateMachine::PlatformState, Platform, Prefab)
SAVED_MEMBERS(StateMachine, StateList, StatePrefabs, PlatformStates, StatesParent, StartState, StartStateName)

void StateMachine::OnWake() {
    std::erase_if(StateList, [](const auto& state) { return !state; });
    // All are registered before the first one wakes, so StateAwake can already look up the others.
    for (BaseState* state : StateList) AddState(state);
    for (BaseState* state : StateList) state->StateAwake();
}

void StateMachine::Start() {
    if (_started) return;
    std::erase_if(StateList, [](const auto& state) { return !state; });
    for (BaseState* state : StateList) state->StateStart();
    for (BaseState* state : StateList) state->StateStarted();
    // Set only after both passes, so a change that a state asks for while starting is kept as
    // StartState and carried out below.
    _started = true;
    for (BaseState* state : StateList) {
        const bool isFirst = (StartState && typeid(*state) == typeid(*StartState.Target())) ||
                             Common::EqualsIgnoreCase(state->SceneObject().Name(), StartStateName);
        // Calls the base class directly, so a state's own override of SetEnabled doesn't run here.
        if (!isFirst) state->SceneBehaviour::SetEnabled(false);
    }
    if (StartState)
        ChangeState(StartState.Target());
    else if (!StartStateName.empty() && !ChangeState(StartStateName))
        Log::Error("Could not start state machine with {0}", SceneObject().Name());
}

void StateMachine::AddState(BaseState* state) {
    if (!state) return;
    state->SetEnabled(false);
    if (GetState(typeid(*state)))
        throw std::logic_error("State type already exists: " + FullNameOfClass(typeid(*state)));
    _states.emplace_back(state);
    state->StateAdded(this);
}

BaseState* StateMachine::GetState(const std::type_info& stateType) const {
    // Compares the exact class: a derived state isn't found under its base, and both can be
    // registered.
    for (BaseState* state : _states)
        if (state && typeid(*state) == stateType) return state;
    return nullptr;
}

void StateMachine::ChangeState(BaseState* newState, const Preparer& contextPreparer) {
    if (!_started) {
        StartState = newState;
        return;
    }
    // Say A is current and a change to B gets id 5. If A's StateExit asks for C, that change gets
    // id 6 and is completed inside; back here 5 isn't 6, and B is never entered. The id rises
    // before the comparison below, so asking for no state during the exit also calls off B.
    const int changeId = ++_stateChangeId;
    if (newState == CurrentState()) return;
    // Cleared before leaving, so the old state is no longer current in its StateExit and a nested
    // change can't leave it twice.
    if (BaseState* old = std::exchange(_currentState, nullptr)) Leave(*old);
    if (changeId != _stateChangeId) return;  // the change that was asked for meanwhile stands

    _currentState = newState;
    _changeFrame = Vantle::Clock::FrameCount();
    if (StateChangeAction) StateChangeAction(newState);
    if (!newState) return;
    // Runs before the state is enabled, so its data is in place by StateEnter and the first
    // update.
    if (contextPreparer) contextPreparer(*newState);
    newState->SetEnabled(true);
    if (_currentState) _currentState->StateEnter();
}

void StateMachine::Leave(BaseState& state) {
    state.SetEnabled(false);
    state.StateExit();
    // Copies made on demand are never registered, so not finding the type marks one to be
    // destroyed. Registered states stay for the next visit.
    if (!GetState(typeid(state))) Vantle::World::Destroy(state.SceneObject(), LingerSeconds);
}

BaseState* StateMachine::ChangeState(const std::type_info& type, const Preparer& contextPreparer) {
    BaseState* state = GetState(type);
    if (!state) state = TryInstantiateState(type);
    if (state)
        ChangeState(state, contextPreparer);
    else
        Log::Error("Changing to non-existent state: {0}, {1}", FullNameOfClass(type), SceneObject().Name());
    return state;
}

BaseState* StateMachine::ChangeState(std::string_view newStateName, const Preparer& contextPreparer) {
    const BaseState* state = StateNamed(newStateName);
    // The state found may belong to a template, so only its type is used and the template itself
    // never becomes current.
    return state ? ChangeState(typeid(*state), contextPreparer) : nullptr;
}

bool StateMachine::HasState(std::string_view name) const { return StateNamed(name) != nullptr; }

// For one that is copied on demand, that of its template.
const BaseState* StateMachine::StateNamed(std::string_view name) const {
    // Templates go before registered states. A path "States/Menu" matches "menu" by its last part
    // in any case, while the class name of a template's state must match exactly.
    for (const Vantle::Prefab* prefab : Templates()) {
        const std::string& path = prefab->Path();
        const BaseState* state = StateOfTemplate(*prefab);
        if (state &&
            (Common::EqualsIgnoreCase(path.substr(path.rfind('/') + 1), name) || state->Name() == name))
            return state;
    }
    for (const BaseState* state : _states)
        if (state && Common::EqualsIgnoreCase(state->Name(), name)) return state;
    return nullptr;
}

// Those for the running platform come first and so win over a general one with the same state
// class.
std::vector<const Vantle::Prefab*> StateMachine::Templates() const {
    std::vector<const Vantle::Prefab*> templates;
    for (const PlatformState& entry : PlatformStates)
        if (entry.Platform == GetRuntimePlatform()) templates.push_back(&entry.Prefab);
    for (const Vantle::Prefab& prefab : StatePrefabs) templates.push_back(&prefab);
    return templates;
}

BaseState* StateMachine::TryInstantiatePrefab(const Vantle::Prefab& prefab, const std::type_info& stateType) {
    const BaseState* original = StateOfTemplate(prefab);
    // Checked on the template, so nothing is copied for a type that doesn't match.
    if (!original || typeid(*original) != stateType) return nullptr;
    return prefab.Create<BaseState>(StatesParent ? StatesParent.Target() : &Transform());
}

BaseState* StateMachine::TryInstantiateState(const std::type_info& type) {
    for (const Vantle::Prefab* prefab : Templates()) {
        BaseState* state = TryInstantiatePrefab(*prefab, type);
        if (!state) continue;
        // Goes through in one call what listed states go through on waking and starting, with the
        // machine set first so that the later steps can use it.
        state->StateAdded(this);
        state->StateAwake();
        state->StateStart();
        state->StateStarted();
        const Vantle::Vector3 scale = state->Transform().LocalScale();
        // One axis above 1 resets all three: (1.2, 0.5, 1) becomes (1, 1, 1), but (0.5, 0.5, 0.5)
        // stays. The small margin lets rounding errors pass.
        if (std::max({scale.x, scale.y, scale.z}) > 1.00001f)
            state->Transform().SetLocalScale(Vantle::Vector3::One);
        return state;
    }
    Log::Warn("Could not instantiate state {0}", FullNameOfClass(type));
    return nullptr;
}

}  // namespace Veskaran::VantleCommon
