/*
 * Measures how long a place in the code keeps waiting, summed over many short-lived detectors. The
 * totals live in a static map keyed by file and line, so a loop that makes a new detector on each
 * pass still adds to one sum.
 */
#include "shell/tasks/StallDetector.h"

#include <map>
#include <utility>

#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "common/text/Format.h"

namespace Veskaran::VantleCommon {

StallDetector::StallDetector(std::string description, float stallTime, std::source_location place)
    : _description(std::move(description)),
      _place(Common::Format("{0}:{1}", place.file_name(), place.line())),
      _frameCount(Time::FrameCount()),
      _startTime(Time::RealTimeSinceStart()),
      _stallTime(stallTime) {}

bool StallDetector::KeepWaiting() {
    // Made in frame 10, it waits through frame 10 and adds its time once in frame 11.
    if (Time::FrameCount() > _frameCount && !std::exchange(_isDone, true)) AddToTotal();
    return !_isDone;
}

void StallDetector::AddToTotal() const {
    static std::map<std::string, float> loadingTimes;
    static bool bugSent = false;

    float& total = loadingTimes[_place];
    total += Time::RealTimeSinceStart() - _startTime;
    if (total <= _stallTime) return;
    // Counting starts again here even where no message is sent.
    total = 0;
    if (Common::Platform::IsMobilePlatform() && !std::exchange(bugSent, true))
        Message::DetectedLoadStall::Send(_description);
}

Vantle::Routine StallDetector::Wait(const char* description, float stallTime, std::source_location place) {
    // The caller's place is handed on, since the default argument would name this line for all
    // callers.
    StallDetector detector(description, stallTime, place);
    co_await Vantle::Until([&] { return !detector.KeepWaiting(); });
}

}  // namespace Veskaran::VantleCommon
