/*
 * Takes a script through its life and reports what its handlers throw. RefreshActivation compares
 * what the object and the script's own flag ask for with the recorded state, and calls just the
 * handlers that the difference needs. Each flag is set before its handler runs, so a handler that
 * leads back here isn't called twice.
 */
#include "vantle/scene/SceneBehaviour.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

#include "vantle/core/EngineLog.h"
#include "vantle/scene/SceneObject.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

std::string ClassNameOf(const SceneBehaviour& behaviour) {
    const char* mangled = typeid(behaviour).name();
    char* readable = abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr);
    std::string name = readable ? readable : mangled;
    // The demangler allocates with malloc and returns null on failure, which free accepts.
    std::free(readable);
    return name;
}

// Both parameters are taken by value, so they live in the coroutine's frame while it waits.
Routine CallAfter(Until<Deadline> wait, std::function<void()> call) {
    co_await std::move(wait);
    call();
}

}  // namespace

Transform& SceneBehaviour::Transform() const { return _sceneObject->Transform(); }

void SceneBehaviour::SetEnabled(bool enabled) {
    _enabled = enabled;
    // Before Adopt has set the object only the flag is kept; Adopt refreshes later.
    if (_sceneObject) RefreshActivation();
}

bool SceneBehaviour::IsActiveAndEnabled() const { return _enabled && _sceneObject->ActiveInHierarchy(); }

RoutineHandle SceneBehaviour::StartRoutine(Routine routine) {
    if (!std::exchange(_hasRoutines, true)) World::EnlistRoutines(*this);
    return _routines.Start(std::move(routine));
}

RoutineHandle SceneBehaviour::After(float seconds, std::function<void()> call) {
    return StartRoutine(CallAfter(Seconds(seconds), std::move(call)));
}

RoutineHandle SceneBehaviour::AfterRealSeconds(float seconds, std::function<void()> call) {
    return StartRoutine(CallAfter(RealSeconds(seconds), std::move(call)));
}

void SceneBehaviour::Call(Handler handler) {
    try {
        (this->*handler)();
    } catch (...) {
        ReportFailure();
    }
}

void SceneBehaviour::Deliver(const Notice& notice) {
    try {
        // A disabled script still gets notices; only waking and ending count here.
        if (_isAwake && !_isEnded) OnNotice(notice);
    } catch (...) {
        ReportFailure();
    }
}

void SceneBehaviour::ReportFailure() const {
    EngineLog::WriteFailure(ClassNameOf(*this) + " on " + _sceneObject->Name() + " failed");
}

void SceneBehaviour::CallStart() {
    if (!std::exchange(_isStarted, true)) Call(&SceneBehaviour::OnStart);
}

void SceneBehaviour::RefreshActivation() {
    if (_isEnded) return;
    // Waking depends on the object alone, so a disabled script wakes as well.
    if (!_isAwake && _sceneObject->ActiveInHierarchy()) {
        _isAwake = true;
        World::Enlist(*this);
        Call(&SceneBehaviour::OnWake);
    }
    if (!_sceneObject->ActiveInHierarchy()) StopAllRoutines();
    // Worked out after OnWake, which may have disabled the script or its object; OnEnable is then
    // left out.
    const bool isRunning = _isAwake && IsActiveAndEnabled();
    if (isRunning == _isRunning) return;
    _isRunning = isRunning;
    Call(isRunning ? &SceneBehaviour::OnEnable : &SceneBehaviour::OnDisable);
}

void SceneBehaviour::End() {
    // A script that never woke ends without any handler being called.
    if (std::exchange(_isEnded, true) || !_isAwake) return;
    StopAllRoutines();
    if (std::exchange(_isRunning, false)) Call(&SceneBehaviour::OnDisable);
    Call(&SceneBehaviour::OnDestroy);
}

}  // namespace Vantle
