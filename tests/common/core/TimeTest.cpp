#include "common/core/Time.h"

#include <stdexcept>
#include <string>
#include <thread>

#include "common/core/ContinuationManager.h"
#include "common/core/UnixEpochTime.h"
#include "tests/common/core/ServiceWorld.h"

namespace Veskaran::Common {
namespace {

TEST(TimeTest, CombinesScalesAndPause) {
    Time::SetCaptureFrameRate(10);
    Time::SetTimeScale(0.5f);
    Time::SetDebugTimeScale(4);
    EXPECT_EQ(Time::RealTimeScale(), 2);
    Vantle::Clock::Tick();
    EXPECT_FLOAT_EQ(Time::DeltaTime(), 0.2f);
    Time::SetPaused(true);
    Time::SetTimeScale(1);
    EXPECT_EQ(Time::TimeScale(), 0);
    Vantle::Clock::Tick();
    EXPECT_EQ(Time::DeltaTime(), 0);
    EXPECT_FLOAT_EQ(Time::UnscaledDeltaTime(), 0.1f);
    Time::SetPaused(false);
    EXPECT_EQ(Time::RealTimeScale(), 4);
    Vantle::Clock::Tick();
    EXPECT_EQ(Time::DeltaTime(), Time::MaximumDeltaTime());
    Time::SetDebugTimeScale(1);
    Time::SetCaptureFrameRate(0);
}

TEST(UnixEpochTimeTest, PairsSecondsAndDate) {
    using std::chrono::milliseconds;
    using std::chrono::seconds;
    EXPECT_EQ(UnixEpochTime(86'400).DateTime(), DateTime(std::chrono::days(1)));
    const struct {
        milliseconds Date;
        int64_t Seconds;
    } cases[] = {{milliseconds(1500), 2}, {milliseconds(2500), 2}, {milliseconds(-1400), -1}};
    for (const auto& [date, expected] : cases) EXPECT_EQ(UnixEpochTime(DateTime(date)).Seconds(), expected);
    EXPECT_THROW(UnixEpochTime(int64_t(1) << 40), std::invalid_argument);
}

class ContinuationManagerTest : public ServiceWorld {
protected:
    ContinuationManagerTest() { RegisterService<ContinuationManager>("ContinuationManager"); }

    std::string Frame() {
        _trace.clear();
        Vantle::World::RunFrame();
        return _trace;
    }
    auto Tell(const char* what) {
        return [=, this] { _trace += what; };
    }

    std::string _trace;
};

TEST_F(ContinuationManagerTest, RunsTheNewestFirstAndEachOnce) {
    bool isReady = false;
    ContinuationManager::Invoke(Tell("A"));
    ContinuationManager::When([&] { return isReady; }, Tell("B"));
    ContinuationManager::When([]() -> bool { throw std::runtime_error("broken"); }, Tell("!"));
    std::thread([&] {
        ContinuationManager::Invoke([this] { ContinuationManager::Invoke(Tell("D")); });
    }).join();
    ContinuationManager::Delay(0, Tell("C"));
    EXPECT_EQ(Frame(), "CA");
    isReady = true;
    EXPECT_EQ(Frame(), "DB");
    EXPECT_EQ(Frame(), "");
}

TEST_F(ContinuationManagerTest, AContinuationMayRemoveOthersAndItself) {
    const auto first = ContinuationManager::Invoke(Tell("A"));
    ContinuationManager::Invoke(Tell("B"));
    ContinuationManager::JobPtr last;
    last = ContinuationManager::Invoke([&] {
        ContinuationManager::Remove(first);
        ContinuationManager::Remove(last);
    });
    EXPECT_EQ(Frame(), "B");
    EXPECT_EQ(Frame(), "");
}

}  // namespace
}  // namespace Veskaran::Common
