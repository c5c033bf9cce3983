#pragma once

#include <memory>
#include <vector>

namespace Vantle {

class TweenRun;

// Keeps the tweens that run or are paused, and moves them once a frame, after the scripts' updates.
class TweenRunner {
public:
    // The run moves from the next step on.
    static void Enlist(const std::shared_ptr<TweenRun>& run);
    static const std::vector<std::shared_ptr<TweenRun>>& Runs();
};

}  // namespace Vantle
