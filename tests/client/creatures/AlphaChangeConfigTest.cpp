#include "client/creatures/AlphaChangeConfig.h"

#include <gtest/gtest.h>

#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

TEST(AlphaChangeConfigTest, WaitsOutItsDelayAndThenFades) {
    AlphaChangeConfig fade;
    const auto faded = SimpleTransaction::Create(), delayed = SimpleTransaction::Create(),
               repeated = SimpleTransaction::Create();
    fade.SetAlphaConfig(0, 1, 0.5f, faded, delayed);
    fade.UpdateAlphaConfig(0.5f);
    EXPECT_TRUE(delayed->Completed());
    EXPECT_EQ(fade.CurrentAlpha(), 1);

    fade.UpdateAlphaConfig(0.75f);
    fade.SetAlphaConfig(0, 9, 0, repeated);
    EXPECT_FALSE(repeated->Accepted());
    EXPECT_EQ(fade.CurrentAlpha(), 0.25f);
    EXPECT_FALSE(faded->Completed());

    fade.UpdateAlphaConfig(0.5f);
    EXPECT_EQ(fade.CurrentAlpha(), 0);
    EXPECT_TRUE(faded->Completed());
}

TEST(AlphaChangeConfigTest, CompletesWhatWaitedForAFadeThatIsReplacedOrEnded) {
    for (const auto& [alpha, duration] : {std::pair{0.5f, 1.f}, {1.f, 1.f}, {0.f, 0.f}}) {
        AlphaChangeConfig fade;
        const auto faded = SimpleTransaction::Create(), delayed = SimpleTransaction::Create();
        fade.SetAlphaConfig(0, 1, 1, faded, delayed);
        fade.SetAlphaConfig(alpha, duration, 0);
        EXPECT_TRUE(faded->Completed() && delayed->Completed()) << alpha;
    }
}

}  // namespace Veskaran::QuorvelVantle
