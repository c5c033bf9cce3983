#include "vantle/core/RoutineRunner.h"

#include <algorithm>

#include "vantle/core/EngineLog.h"

namespace Vantle {

void RunningRoutine::Stop() {
    _isComplete = true;
    if (!_isStepping) _routine = Routine();
}

void RunningRoutine::Step(Routine::Waits waits) {
    if (_isComplete || _isStepping) return;
    _isStepping = true;
    try {
        if (!_routine.Step(waits)) _isComplete = true;
    } catch (...) {
        EngineLog::WriteFailure("A routine failed");
        _isComplete = true;
    }
    _isStepping = false;
    if (_isComplete) _routine = Routine();
}

void StopRoutine(RoutineHandle& routine) {
    if (const RoutineHandle stopped = std::exchange(routine, nullptr)) stopped->Stop();
}

std::shared_ptr<RunningRoutine> RoutineRunner::Start(Routine routine) {
    auto running = std::make_shared<RunningRoutine>(std::move(routine));
    _routines.push_back(running);
    running->Step();
    return running;
}

void RoutineRunner::Collect(std::vector<std::shared_ptr<RunningRoutine>>& running) {
    std::erase_if(_routines, [](const auto& routine) { return routine->IsComplete(); });
    running.insert(running.end(), _routines.begin(), _routines.end());
}

void RoutineRunner::Step() {
    std::vector<std::shared_ptr<RunningRoutine>> running;
    Collect(running);
    for (const auto& routine : running) routine->Step();
}

bool RoutineRunner::IsIdle() const {
    return std::all_of(_routines.begin(), _routines.end(), [](const auto& r) { return r->IsComplete(); });
}

void RoutineRunner::StopAll() {
    const auto present = std::move(_routines);
    _routines.clear();
    for (const auto& routine : present) routine->Stop();
}

}  // namespace Vantle
