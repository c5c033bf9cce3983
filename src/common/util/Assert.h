#pragma once

#include <string_view>

#include "common/logging/StackTrace.h"
#include "common/text/Format.h"
#include "vantle/core/EngineLog.h"

namespace Veskaran::Common {

// A check whose failure is reported as an error while the caller goes on.
class Assert {
public:
    // The message is only put together when the test fails.
    template <class... T>
    static void IsTrue(bool test, std::string_view message, const T&... arguments) {
        if (test) return;
        const std::string text =
            sizeof...(arguments) == 0 ? std::string(message) : Format(message, arguments...);
        Vantle::EngineLog::Write(Vantle::LogType::Error, "AssertException: " + text + "\n" + StackTrace(0));
    }
};

}  // namespace Veskaran::Common
