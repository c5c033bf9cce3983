#pragma once

#include <cstdint>
#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/saving/Saved.h"
#include "shell/tasks/Task.h"

namespace Veskaran::VantleCommon {

// Steps long work in what is left of each frame's time. Every wait of a task's routine ends one step:
//
//     co_await NextFrame();                      // goes on in this frame while there is time
//     co_await Scheduler::WaitFor(download);     // rests until that is ready
//     co_await Scheduler::Yield(bestPlan);       // what the completion callback gets
class Scheduler : public Common::SceneBehaviourSingleton<Scheduler> {
public:
    void RegisterTask(Vantle::Routine pausable, Task::Callback onComplete = nullptr);
    // None of them is stepped again or completes.
    void DropTasks();

    // For the routine of a task.
    static Vantle::NextFrame WaitFor(std::shared_ptr<ITaskWaitable> waitable);
    static Vantle::NextFrame Yield(std::shared_ptr<ITaskYieldableResult> result);

    // In steps of 100 nanoseconds, from the start of the frame.
    int64_t TargetFrameTicks = 333'333;

protected:
    void OnStart() override;

private:
    static constexpr int MinRunsPerFrame = 4;

    Vantle::Routine RunAtEndOfFrame();
    void RunTasks();
    // Returns whether the task is still registered.
    bool Run(const std::shared_ptr<Task>& task);
    void Step(Task& task);
    bool ShouldKeepRunning() const { return _bucketTicks > 0 || _runsThisFrame < MinRunsPerFrame; }

    inline static Task* _stepping = nullptr;

    std::vector<std::shared_ptr<Task>> _tasks;
    int64_t _bucketTicks = 0;
    int _runsThisFrame = 0;

    SAVED_RECORD(Scheduler)
};

}  // namespace Veskaran::VantleCommon
