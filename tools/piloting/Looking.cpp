/*
 * Shows a template, saves the picture, times frames and reports memory for the steps that ask for
 * it. ShowTemplate replaces the scene; the others work on whatever is there. The timing rests on
 * Cost, which reads three clocks when it is made, so two of them give a span.
 */
#include "piloting/Looking.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <fstream>

#include "piloting/MatchHooks.h"
#include "piloting/Pilot.h"
#include "piloting/Step.h"
#include "stage/render/Camera.h"
#include "stage/render/Graphics.h"
#include "stage/ui/UIWidget.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Window.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/World.h"

namespace Piloting {

using namespace Vantle;

namespace {

double Milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// What a piece of work takes: of the clock, of this thread, and of all threads.
struct Cost {
    // The defaults read the clocks, so Cost() means now, and Cost().Since(start) is what has
    // passed since start.
    double Time = Milliseconds(CLOCK_MONOTONIC);
    double Own = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    double Whole = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);

    Cost Since(const Cost& start) const { return {Time - start.Time, Own - start.Own, Whole - start.Whole}; }
};

// A part of an interface needs a root above it to be seen.
void Stage(const Template& shown) {
    // Widgets without a camera of their own are put below an instance of the root. Anything else
    // stands at the top of the scene.
    const SceneObject& original = shown.Original();
    const bool needsRoot = original.ComponentBelow<UIWidget>() && !original.ComponentBelow<Camera>();
    const Template* root = needsRoot ? Template::Load("kit/Root") : nullptr;
    shown.Instantiate(root ? &root->Instantiate().Transform() : nullptr);
}

// Sorts the caller's list by the given part, so its order in time is lost. The list mustn't be
// empty and percent must be below 100: of 200 costs, 99 percent picks index 198.
double Percentile(std::vector<Cost>& costs, double Cost::*part, size_t percent) {
    std::ranges::sort(costs, {}, part);
    return costs[costs.size() * percent / 100].*part;
}

}  // namespace

void ShowTemplate(Pilot& pilot, const std::string& path) {
    const Template* shown = Template::Load(path);
    if (!shown) throw StepFailure("There is no template \"" + path + "\"");
    // A service that hasn't come up before the first scene is left never does.
    pilot.WaitUntil(MatchHooks::HasStarted);
    World::RegisterScene("Shown", [shown] { Stage(*shown); });
    World::LoadScene("Shown");
    pilot.Frames(3);
}

void SaveShot(const std::filesystem::path& file) {
    // A bare file name such as shot.png has no parent path, and so no folder to make.
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    if (!Graphics::Capture().SavePng(file)) throw StepFailure("\"" + file.string() + "\" can't be written");
}

void MeasureFrames(Pilot& pilot, int count) {
    if (count < 1) throw StepFailure("There must be a frame to measure");
    const auto draw = [] {
        FrameLoop::Draw();
        Window::Swap();
    };
    draw();  // the first loads what has never been drawn
    std::vector<Cost> updates, frames;
    for (int i = 0; i < count; ++i) {
        const Cost start;
        pilot.Frames(1);
        // Both spans begin at the same start, so a frame's cost includes that of its update.
        updates.push_back(Cost().Since(start));
        draw();
        frames.push_back(Cost().Since(start));
    }
    // The median and the rest are picked separately for each part, and may come from different
    // frames. The work of all threads can exceed the time of the clock when several run at once.
    std::printf("frame_ms median=%.2f p99=%.2f update_ms=%.3f own_ms=%.2f work_ms=%.2f\n",
                Percentile(frames, &Cost::Time, 50), Percentile(frames, &Cost::Time, 99),
                Percentile(updates, &Cost::Time, 50), Percentile(frames, &Cost::Own, 50),
                Percentile(frames, &Cost::Whole, 50));
}

void Weigh(Pilot& pilot) {
    long allPages = 0, residentPages = 0;
    std::ifstream("/proc/self/statm") >> allPages >> residentPages;
    // The second number of statm counts resident pages: 51200 pages of 4096 bytes are 200 MB. The
    // heap is what is in use in the arenas plus the blocks that were mapped directly.
    const struct mallinfo2 heap = mallinfo2();
    std::printf("objects=%zu memory_mb=%ld heap_kb=%zu longest_ms=%.1f\n", World::ObjectCount(),
                residentPages * getpagesize() >> 20, (heap.uordblks + heap.hblkhd) >> 10,
                pilot.TakeLongestMatchFrame());
}

}  // namespace Piloting
