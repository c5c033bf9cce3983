/*
 * Checks that a failure repeated in every frame is not logged every time: 100,000 failures must
 * give the listener more than 100 lines but fewer than 5000.
 */
#include "vantle/core/EngineLog.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace Vantle {
namespace {

TEST(EngineLogTest, AFailureInEveryFrameFillsNoDisk) {
    int lines = 0;
    EngineLog::Listen([](void* count, LogType, std::string_view) { ++*static_cast<int*>(count); }, &lines);
    for (int frame = 0; frame < 100'000; ++frame) try {
            throw std::runtime_error("again");
        } catch (...) {
            EngineLog::WriteFailure("A script failed");
        }
    EngineLog::StopListening(&lines);
    EXPECT_GT(lines, 100);
    EXPECT_LT(lines, 5000);
}

}  // namespace
}  // namespace Vantle
