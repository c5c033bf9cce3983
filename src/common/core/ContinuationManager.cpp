#include "common/core/ContinuationManager.h"

#include <algorithm>
#include <exception>

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"

namespace Veskaran::Common {

ContinuationManager::JobPtr ContinuationManager::When(std::function<bool()> condition,
                                                      std::function<void()> action) {
    const auto job = std::make_shared<const Job>(Job{std::move(condition), std::move(action)});
    if (ContinuationManager* manager = Instance()) {
        const std::lock_guard guard(manager->_lock);
        manager->_jobs.push_back(job);
    }
    return job;
}

ContinuationManager::JobPtr ContinuationManager::Delay(float time, std::function<void()> action) {
    const double start = Time::RealTimeSinceStart();
    return When([=] { return Time::RealTimeSinceStart() > start + time; }, std::move(action));
}

void ContinuationManager::Remove(const JobPtr& job) {
    if (HasInstance()) Instance()->Drop(job);
}

void ContinuationManager::OnUpdate() {
    std::vector<JobPtr> present;
    {
        const std::lock_guard guard(_lock);
        present = _jobs;
    }
    for (auto job = present.rbegin(); job != present.rend(); ++job) {
        // An earlier continuation may have removed it.
        if (!IsPending(*job)) continue;
        try {
            if ((*job)->Condition && !(*job)->Condition()) continue;
            (*job)->ContinueWith();
        } catch (const std::exception& failure) {
            Log::Error(failure.what());
        } catch (...) {
            Log::Error("A continuation failed");
        }
        Drop(*job);
    }
}

bool ContinuationManager::IsPending(const JobPtr& job) {
    const std::lock_guard guard(_lock);
    return Contains(_jobs, job);
}

void ContinuationManager::Drop(const JobPtr& job) {
    const std::lock_guard guard(_lock);
    if (const auto found = std::find(_jobs.begin(), _jobs.end(), job); found != _jobs.end())
        _jobs.erase(found);
}

}  // namespace Veskaran::Common
