#pragma once

#include <future>

#include "vantle/core/Clock.h"

namespace Vantle {

// For work that must be done even when there are no more threads: whoever takes its result does it then.
constexpr std::launch InAnyCase = std::launch::async | std::launch::deferred;

// Whether to take the result of another thread in this frame. A clock that runs by frames always waits for
// it, so that what happens in a frame doesn't depend on the machine's speed.
template <class Future>
bool IsDue(const Future& result) {
    return Clock::CaptureFrameRate() > 0 ||
           result.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
}

}  // namespace Vantle
