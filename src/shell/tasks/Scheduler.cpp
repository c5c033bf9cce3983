/*
 * Runs registered tasks at the end of the frame, in the order of their registration. RunTasks
 * works out the time left, Run steps one task until it waits, ends or uses up the budget, and Step
 * charges the time taken. While a step runs, _stepping points to its task, which is how the static
 * WaitFor and Yield reach it.
 */
#include "shell/tasks/Scheduler.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "shell/app/App.h"
#include "vantle/core/Failure.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(Scheduler, TargetFrameTicks)

void Scheduler::RegisterTask(Vantle::Routine pausable, Task::Callback onComplete) {
    _tasks.push_back(std::make_shared<Task>(Task{std::move(pausable), std::move(onComplete)}));
}

void Scheduler::DropTasks() { _tasks.clear(); }

Vantle::NextFrame Scheduler::WaitFor(std::shared_ptr<ITaskWaitable> waitable) {
    // Outside a step there is no task to hold the waitable, so it is let go.
    if (_stepping) _stepping->Waiting = std::move(waitable);
    return {};
}

Vantle::NextFrame Scheduler::Yield(std::shared_ptr<ITaskYieldableResult> result) {
    if (_stepping) _stepping->LastResult = std::move(result);
    return {};
}

void Scheduler::OnStart() { StartRoutine(RunAtEndOfFrame()); }

Vantle::Routine Scheduler::RunAtEndOfFrame() {
    while (true) {
        co_await Vantle::EndOfFrame();
        RunTasks();
        co_await Vantle::NextFrame();
    }
}

void Scheduler::RunTasks() {
    if (_tasks.empty()) return;
    // With 333333 target ticks and 250000 elapsed, 83333 are left. A late frame gives a negative
    // budget, yet MinRunsPerFrame still grants four steps.
    _bucketTicks = TargetFrameTicks - App::Instance()->ElapsedFrameTicks();
    _runsThisFrame = 0;
    for (size_t index = 0; index < _tasks.size() && ShouldKeepRunning();) {
        const std::shared_ptr<Task> task = _tasks[index];  // which may drop itself
        // When Run returns false the task has left the list, so the same index already holds the
        // next one.
        if (Run(task)) ++index;
    }
}

bool Scheduler::Run(const std::shared_ptr<Task>& task) {
    try {
        while (ShouldKeepRunning()) {
            if (task->Finished) {
                // Removed before its callback runs, so a callback that throws or registers tasks
                // finds it gone.
                std::erase(_tasks, task);
                if (task->OnComplete) task->OnComplete(task->LastResult);
                return false;
            }
            if (task->Waiting && !task->Waiting->IsReady()) break;
            task->Waiting = nullptr;
            Step(*task);
            // The step may have called DropTasks, after which the task must not complete.
            if (std::ranges::find(_tasks, task) == _tasks.end()) return false;
        }
        return true;
    } catch (...) {
        // An exception skips the reset in Step, and the pointer would outlive the task.
        _stepping = nullptr;
        Log::Error("A scheduled task failed and is dropped: {0}", Vantle::FailureText());
        std::erase(_tasks, task);
        return false;
    }
}

void Scheduler::Step(Task& task) {
    const int64_t before = App::Instance()->ElapsedFrameTicks();
    ++_runsThisFrame;
    _stepping = &task;
    task.Finished = !task.PausableStack.Step();
    _stepping = nullptr;
    _bucketTicks -= App::Instance()->ElapsedFrameTicks() - before;
}

}  // namespace Veskaran::VantleCommon
