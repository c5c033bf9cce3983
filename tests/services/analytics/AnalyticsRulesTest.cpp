/*
 * Pins down which analytics events are sampled, how they are written out and which peer reports
 * them. The sampling tests recompute the expected choice from a hash, or compare categories with
 * equal, missing and out-of-range rates. The event tests check the JSON of a crash report and the
 * rule that picks the reporting peer.
 */
#include <gtest/gtest.h>

#include "common/core/Random.h"
#include "common/text/Format.h"
#include "common/util/Guid.h"
#include "services/analytics/AnalyticsProviders.h"
#include "services/analytics/SessionAnalytics.h"
#include "services/playfab/PlayFabError.h"

namespace Veskaran::Analytics {

namespace {

using Category = AnalyticsSampling::SamplingCategories;

TEST(AnalyticsSamplingTest, AMatchIsSampledByItsIdsBytesAndTheRate) {
    const uint8_t bytes[] = {0,    0,    0,    0x3F, 0x33, 0x22, 0x11, 0,    0x55, 0x44,
                             0x77, 0x66, 0x88, 0x99, 0xAA, 0xBB, 0xCC, 0xDD, 0xEE};
    AnalyticsSampling sampling({.Game = 0.5f});
    int sampled = 0;
    for (int last = 0; last < 256; ++last) {
        uint32_t seed = 5381;
        // The hash is multiplied by 33 before a byte is added, and wraps at 32 bits. The 19 fixed
        // bytes come first; last follows as the twentieth, like the two hex digits that end the
        // ID.
        for (const uint8_t byte : bytes) seed = seed * 33 + byte;
        const bool isExpected = Random(int(seed * 33 + last)).Next(0.f, 1.f) <= 0.5f;
        const std::string id = Common::Format("00112233-4455-6677-8899-aabbccddee{0:x2}", last);
        ASSERT_EQ(sampling.Query(Category::Game, id).IsInSample, isExpected) << id;
    }
    for (int match = 0; match < 400; ++match)
        sampled += sampling.Query(Category::Game, Common::NewGuid()).IsInSample;
    // At a rate of 0.5 the count has a mean of 200 and a standard deviation of 10, so the
    // tolerance is seven deviations.
    EXPECT_NEAR(sampled, 200, 70);
}

TEST(AnalyticsSamplingTest, EqualRatesAreInOrOutTogetherAndOthersAreClamped) {
    const auto settings = VantleCommon::ParseJson<AnalyticsSettings>(
        R"({"SampleRates": {"Error": 0.5, "Account": 0.5, "Metagame": 0, "Game": -1, "Inventory": 3}})");
    // Two independent draws at 0.5 would agree in twenty runs about once in a million, so
    // agreement shows a shared choice.
    for (int run = 0; run < 20; ++run) {
        AnalyticsSampling sampling(settings.value().SampleRates);
        const auto query = [&](Category category) { return sampling.Query(category, "no GUID"); };
        EXPECT_EQ(query(Category::Error).IsInSample, query(Category::Account).IsInSample);
        EXPECT_FALSE(query(Category::Metagame).IsInSample || query(Category::Game).IsInSample);
        EXPECT_TRUE(query(Category::Inventory).IsInSample && query(Category::GameSession).IsInSample);
        EXPECT_EQ(query(Category::Inventory).Probability, 1);
        EXPECT_EQ(query(Category::Newsfeed).Probability, 0.01f);
    }
}

TEST(AnalyticsEventTest, ParametersAreFlatInOrderAndWithoutWhatIsAbsent) {
    AppData app;
    app.Version = app.mixpanel_app_version = "1";
    MetagameEvent event(EventType::CrashReport, app);
    event.Duration = 2.5;
    event.Set("CrashTime", VantleCommon::UtcTime{90}).Set("Version", std::string("own"));
    event.Set("Nothing", std::optional<int>());
    // Version keeps its place but takes the later value, 90 seconds become 00:01:30, and the empty
    // optional leaves no key.
    EXPECT_EQ(event.GetParameters().ToJson(),
              R"({"EventCount":0,"$duration":2.5,"Platform":"Steam","Version":"own","$app_version":"1",)"
              R"("Language":"English","CrashTime":"1970-01-01 00:01:30Z"})");
}

TEST(AnalyticsEventTest, ThePlayersPeerReportsOrElseTheAuthority) {
    AnalyticsGameEvent event;
    EXPECT_FALSE(event.IsEventValidForClient());
    for (const bool isAuthority : {false, true}) {
        event.GameData.emplace().IsAuthority = isAuthority;
        event.IsLocalPlayer.reset();
        EXPECT_EQ(event.IsEventValidForClient(), isAuthority);
        // The opposite of IsAuthority shows that IsLocalPlayer decides alone once it is set.
        event.IsLocalPlayer = !isAuthority;
        EXPECT_EQ(event.IsEventValidForClient(), !isAuthority);
    }
}

}  // namespace

}  // namespace Veskaran::Analytics
