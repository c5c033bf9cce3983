#pragma once

#include <source_location>
#include <string>

#include "common/messaging/Message.h"
#include "vantle/core/Routine.h"

namespace Veskaran::VantleCommon {

// Waits one frame and adds the real time of that to a total for its place in the code:
//     while (Bootstrap::IsLoading()) co_await StallDetector::Wait("SplashScreen:Bootstrap.IsLoading");
class StallDetector {
public:
    struct Message {
        // A total has passed its stall time. Sent once in a run, and on mobile devices only.
        struct DetectedLoadStall : Common::IMessage<DetectedLoadStall, void(const std::string& description)> {
        };
    };

    static constexpr float UsualStallTime = 30;  // seconds

    StallDetector(std::string description, float stallTime,
                  std::source_location place = std::source_location::current());
    bool KeepWaiting();

    static Vantle::Routine Wait(const char* description, float stallTime = UsualStallTime,
                                std::source_location place = std::source_location::current());

private:
    void AddToTotal() const;

    std::string _description;
    std::string _place;
    int _frameCount;
    double _startTime;
    float _stallTime;
    bool _isDone = false;
};

}  // namespace Veskaran::VantleCommon
