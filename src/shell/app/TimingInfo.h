#pragma once

#include <string>

#include "common/core/Time.h"
#include "common/text/Format.h"

namespace Veskaran::VantleCommon {

// How long something has taken, in seconds since the scene was loaded.
struct TimingInfo {
    std::string Cause;
    double StartTime = 0;
    double EndTime = 0;  // 0 while it goes on

    float Duration() const { return (EndTime > 0 ? EndTime : Time::TimeSinceSceneLoaded()) - StartTime; }
    std::string ToString() const { return Common::Format("{0:0.00}: {1}", Duration(), Cause); }
};

}  // namespace Veskaran::VantleCommon
