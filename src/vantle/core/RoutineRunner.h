#pragma once

#include <memory>
#include <vector>

#include "vantle/core/Routine.h"

namespace Vantle {

// A routine that its runner steps. It can be awaited and stopped.
class RunningRoutine {
public:
    explicit RunningRoutine(Routine routine) : _routine(std::move(routine)) {}

    // Whether it has ended, failed or been stopped.
    bool IsComplete() const { return _isComplete; }
    // Takes effect at once, also from inside the routine: it ends at the wait that it comes to next.
    void Stop();
    void Step(Routine::Waits waits = Routine::Waits::Keep);

private:
    Routine _routine;
    bool _isComplete = false;
    bool _isStepping = false;
};

using RoutineHandle = std::shared_ptr<RunningRoutine>;

// Stops the routine, if there is one, and forgets it.
void StopRoutine(RoutineHandle& routine);

// Steps routines once a frame for an owner whose end is their end. A routine that throws is reported and
// dropped. The runner must outlive its own step.
class RoutineRunner {
public:
    RoutineRunner() = default;
    ~RoutineRunner() { StopAll(); }
    RoutineRunner(const RoutineRunner&) = delete;
    RoutineRunner& operator=(const RoutineRunner&) = delete;

    // The first step runs at once.
    std::shared_ptr<RunningRoutine> Start(Routine routine);
    void Step();
    void StopAll();
    bool IsIdle() const;
    // Adds those that still run now. Whoever steps several runners collects first, so that what starts within
    // a frame isn't stepped twice in it.
    void Collect(std::vector<std::shared_ptr<RunningRoutine>>& running);

private:
    std::vector<std::shared_ptr<RunningRoutine>> _routines;
};

}  // namespace Vantle
