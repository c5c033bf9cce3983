#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "common/core/SceneBehaviourSingleton.h"

namespace Veskaran::Common {

// Runs continuations once their conditions hold, looking once a frame, the newest job first. Jobs may be
// added and removed from any thread once the manager exists; conditions and continuations run on the main
// thread.
class ContinuationManager : public SceneBehaviourSingleton<ContinuationManager> {
public:
    struct Job {
        std::function<bool()> Condition;
        std::function<void()> ContinueWith;
    };
    using JobPtr = std::shared_ptr<const Job>;

    static JobPtr When(std::function<bool()> condition, std::function<void()> action);
    // Runs the action at the next look.
    static JobPtr Invoke(std::function<void()> action) { return When(nullptr, std::move(action)); }
    // After this many seconds of real time, whatever the time scale.
    static JobPtr Delay(float time, std::function<void()> action);
    // Does nothing about a job that has run or was removed.
    static void Remove(const JobPtr& job);

protected:
    void OnUpdate() override;

private:
    bool IsPending(const JobPtr& job);
    void Drop(const JobPtr& job);

    std::mutex _lock;
    std::vector<JobPtr> _jobs;
};

}  // namespace Veskaran::Common
