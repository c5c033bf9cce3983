#pragma once

#include <functional>
#include <memory>

#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

// A condition that a task may wait for without using up steps.
class ITaskWaitable {
public:
    virtual ~ITaskWaitable() = default;
    virtual bool IsReady() = 0;
};

// Always ready: it only ends a step.
class EndFrame final : public ITaskWaitable {
public:
    bool IsReady() override { return true; }
};

// The base of whatever a task hands to its completion callback.
class ITaskYieldableResult {
public:
    virtual ~ITaskYieldableResult() = default;
};

// One piece of the scheduler's work.
struct Task {
    using Callback = std::function<void(const std::shared_ptr<ITaskYieldableResult>& result)>;

    Vantle::Routine PausableStack;  // with the routines that it awaits
    Callback OnComplete;
    std::shared_ptr<ITaskWaitable> Waiting{};
    std::shared_ptr<ITaskYieldableResult> LastResult{};
    bool Finished = false;
};

}  // namespace Veskaran::VantleCommon
