#pragma once

#include <future>
#include <memory>
#include <system_error>
#include <thread>

#include "vantle/core/Clock.h"

namespace Vantle {

// Does the work in a thread of its own. When there are no more threads, whoever takes its result does it
// then; so all is copied, as std::async has moved the rest into the thread that didn't start.
template <class... Work>
auto StartWork(const Work&... work) {
    return std::async(std::launch::async | std::launch::deferred, work...);
}

// For a task that may never end: its thread can be detached, which that of std::async can't. When there are
// no more threads, the task is done at once.
template <class Result>
std::jthread StartTask(std::packaged_task<Result(std::stop_token)> task) {
    const auto shared = std::make_shared<decltype(task)>(std::move(task));
    try {
        return std::jthread([shared](std::stop_token stop) { (*shared)(stop); });
    } catch (const std::system_error&) {
        (*shared)({});
        return {};
    }
}

// Whether to take the result of another thread in this frame. A clock that runs by frames always waits for
// it, so that what happens in a frame doesn't depend on the machine's speed.
template <class Future>
bool IsDue(const Future& result) {
    return Clock::CaptureFrameRate() > 0 ||
           result.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
}

}  // namespace Vantle
