/*
 * Holds the listed runs and advances them once a frame, by scaled or unscaled time. Those that are
 * complete, dead or part of another run leave the list after the loop, so that it isn't reordered
 * under the callbacks.
 */
#include "stage/tween/TweenRunner.h"

#include "stage/tween/TweenRun.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

std::vector<std::shared_ptr<TweenRun>>& ListedRuns() {
    // Never freed, so it outlasts the destruction of other statics at exit.
    static auto& runs = *new std::vector<std::shared_ptr<TweenRun>>;
    return runs;
}

// Objects that the callbacks of ended tweens hold are let go only once the list is in order again.
void DropFinishedTweens() {
    std::vector<std::shared_ptr<TweenRun>> ended;
    std::erase_if(ListedRuns(), [&](const auto& run) {
        run->IsListed = run->IsAlive() && !run->IsComplete && !run->IsPart;
        if (!run->IsListed) ended.push_back(run);
        return !run->IsListed;
    });
    for (const auto& run : ended)
        if (!run->IsAlive()) run->Release();
}

void StepTweens() {
    const float scaled = Clock::DeltaTime(), unscaled = Clock::UnscaledDeltaTime();
    const auto& runs = ListedRuns();
    // The count is taken first, so a run that a callback enlists waits for the next step. The
    // index stays good if the list reallocates.
    for (size_t i = 0, count = runs.size(); i < count; ++i) {
        TweenRun& run = *runs[i];
        if (!run.IsPaused && !run.IsComplete && !run.IsPart) run.Advance(run.IsUnscaled ? unscaled : scaled);
    }
    DropFinishedTweens();
}

}  // namespace

void TweenRunner::Enlist(const std::shared_ptr<TweenRun>& run) {
    if (std::exchange(run->IsListed, true)) return;
    if (ListedRuns().empty()) {
        World::AddSystem(FramePhase::AfterUpdate, &StepTweens);
        World::AddSystem(FramePhase::Clear, &DropFinishedTweens);
    }
    ListedRuns().push_back(run);
}

const std::vector<std::shared_ptr<TweenRun>>& TweenRunner::Runs() { return ListedRuns(); }

}  // namespace Vantle
