/*
 * Keeps the world's objects and script lists and runs its frame. A script that wakes enters the
 * lists through Enlist, and RunFrame walks them to start, update and step routines before it
 * destroys what is doomed and changes the scene. The lists hold bare pointers to components that
 * their objects own, so ForgetEnded has to strike those out before they are freed. Handlers may
 * wake further scripts during a walk, so the loops that call scripts go by index.
 */
#include "vantle/scene/World.h"

#include <algorithm>

#include "vantle/core/Clock.h"
#include "vantle/core/EngineLog.h"
#include "vantle/scene/WorldState.h"

namespace Vantle {

// Never destroyed, so that it doesn't matter in which order the program's other statics go.
World::State& World::Present() {
    static State& state = *new State;
    return state;
}

// The serial is raised before use, so the first object gets 1 and the list stays sorted by serial;
// BuildScene tells new objects from old by it.
SceneObject& World::Add(std::string name, bool isLive) {
    State& state = Present();
    state.Objects.push_back(std::make_unique<SceneObject>(std::move(name), isLive, ++state.LastSerial));
    return *state.Objects.back();
}

SceneObject& World::NewObject(std::string name, Transform* parent) {
    // A root is live; a child takes this from its parent, so ObjectCount leaves out what is made
    // below a template.
    SceneObject& object = Add(std::move(name), !parent || parent->SceneObject()._isLive);
    object.Transform().SetParent(parent);
    return object;
}

size_t World::ObjectCount() {
    return size_t(
        std::ranges::count_if(Present().Objects, [](const auto& object) { return object->_isLive; }));
}

// The visitor ends the whole walk by returning false. It mustn't make objects or add components,
// since growing either list would break these loops.
void World::Visit(Inactive inactive, const std::function<bool(SceneBehaviour&)>& visitor) {
    for (const auto& object : Present().Objects)
        if (inactive == Inactive::Include ? object->_isLive : object->ActiveInHierarchy())
            for (const auto& component : object->_components)
                if (!visitor(*component)) return;
}

SceneObject* World::FindByName(std::string_view name) {
    for (const auto& object : Present().Objects)
        if (object->ActiveInHierarchy() && object->Name() == name) return object.get();
    return nullptr;
}

SceneObject* World::FindByTag(std::string_view tag) {
    for (const auto& object : Present().Objects)
        if (object->ActiveInHierarchy() && object->Tag() == tag) return object.get();
    return nullptr;
}

void World::Enlist(SceneBehaviour& awake) {
    State& state = Present();
    // Numbers grow with waking, so appending keeps the lists sorted by them.
    awake._wakingNumber = ++state.LastWakingNumber;
    state.Scripts.push_back(&awake);
    state.Unstarted.push_back(&awake);
    for (auto& scripts : state.Recurring) scripts.push_back(&awake);
}

void World::EnlistRoutines(SceneBehaviour& owner) {
    auto& owners = Present().RoutineOwners;
    // An owner may begin routines long after it woke: with owners 2 and 5 listed, number 3 goes
    // between them.
    owners.insert(std::ranges::upper_bound(owners, owner._wakingNumber, {}, &SceneBehaviour::_wakingNumber),
                  &owner);
}

// Scripts that wake meanwhile take part from the next call on.
void World::CallRunning(void (SceneBehaviour::*handler)()) {
    const auto& scripts = Present().Scripts;
    for (size_t i = 0, count = scripts.size(); i < count; ++i)
        if (scripts[i]->_isRunning) scripts[i]->Call(handler);
}

void World::CallRecurring(SceneBehaviour::Recurring kind, void (SceneBehaviour::*handler)()) {
    auto& scripts = Present().Recurring[kind];
    for (size_t i = 0, count = scripts.size(); i < count; ++i)
        if (scripts[i]->_isRunning && scripts[i]->_isStarted) scripts[i]->Call(handler);
    std::erase_if(scripts, [kind](const SceneBehaviour* script) { return script->_ignores[kind]; });
}

// A script that is made or activated by a script's start starts in the same frame.
void World::StartScripts() {
    auto& scripts = Present().Unstarted;
    for (size_t i = 0; i < scripts.size(); ++i)
        if (scripts[i]->_isRunning) scripts[i]->Call(&SceneBehaviour::CallStart);
    // A script that wasn't running stays listed and gets its chance at a later call.
    std::erase_if(scripts, [](const SceneBehaviour* script) { return script->_isStarted; });
}

void World::CollectRoutines() {
    State& state = Present();
    std::erase_if(state.RoutineOwners, [&](SceneBehaviour* owner) {
        // Growth of the shared list shows whether this owner had routines: from 3 to 5 it stays
        // listed, from 3 to 3 it leaves.
        const size_t before = state.DueRoutines.size();
        owner->_routines.Collect(state.DueRoutines);
        owner->_hasRoutines = state.DueRoutines.size() > before;
        return !owner->_hasRoutines;
    });
}

void World::StepRoutines(Routine::Waits waits) {
    auto& routines = Present().DueRoutines;
    for (const RoutineHandle& routine : routines) routine->Step(waits);
    routines.clear();
}

void World::AddSystem(FramePhase phase, void (*step)()) {
    auto& systems = Present().Systems;
    if (std::ranges::find(systems, std::pair(phase, step)) == systems.end())
        systems.emplace_back(phase, step);
}

void World::RunSystems(FramePhase phase) {
    const auto& systems = Present().Systems;
    // The size is read anew, so a system added by another still runs in this pass if its phase
    // fits. A failure is caught inside the loop and doesn't stop the later systems.
    for (size_t i = 0; i < systems.size(); ++i) try {
            if (systems[i].first == phase) systems[i].second();
        } catch (...) {
            EngineLog::WriteFailure("A system failed");
        }
}

void World::RunFrame() {
    // Gathered before scripts act, so a routine begun in this frame's starts or updates isn't
    // among those stepped after OnUpdate.
    CollectRoutines();
    RunSystems(FramePhase::Input);
    StartScripts();
    for (int step = 0; step < Clock::FixedStepsDue(); ++step) {
        CallRecurring(SceneBehaviour::FixedUpdates, &SceneBehaviour::OnFixedUpdate);
        RunSystems(FramePhase::FixedStep);
    }
    CallRecurring(SceneBehaviour::Updates, &SceneBehaviour::OnUpdate);
    StepRoutines(Routine::Waits::Keep);
    RunSystems(FramePhase::AfterUpdate);
    // Scripts that woke during the updates start here, and so can get OnLateUpdate in this frame
    // though they missed OnUpdate.
    StartScripts();
    CallRecurring(SceneBehaviour::LateUpdates, &SceneBehaviour::OnLateUpdate);
    if (Routine::TakeEndOfFrameRequest()) {
        CollectRoutines();
        StepRoutines(Routine::Waits::EndOfFrameOnly);
    }
    RunSystems(FramePhase::AfterLateUpdate);

    // Expiry dooms and the next call removes, so an object whose time is up goes in this very
    // frame.
    DestroyExpired();
    DestroyDoomed();
    ChangeScene();
}

void World::DrawGui(ImmediateGui& gui) {
    auto& scripts = Present().Recurring[SceneBehaviour::GuiDrawing];
    for (size_t i = 0, count = scripts.size(); i < count; ++i)
        if (scripts[i]->_isRunning) scripts[i]->OnDrawGui(gui);
    std::erase_if(scripts, [](const auto* script) { return script->_ignores[SceneBehaviour::GuiDrawing]; });
}

void World::Quit() { CallRunning(&SceneBehaviour::OnQuit); }

}  // namespace Vantle
