#include <gtest/gtest.h>

#include <map>

#include "engine/king/KingsGuard.h"
#include "tests/engine/core/WholeMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr int Days = 15;

// Something may stand in a guard's way for a day, but not for longer.
TEST(KingsGuardPatrolTest, NoGuardStandsStillForDays) {
    for (int seed = 1; seed <= 10; ++seed) {
        WholeMatch match(seed);
        match.Play();
        std::map<const KingsGuard*, std::vector<Pos>> tracks;
        for (int day = 1; day <= Days; ++day) {
            ASSERT_TRUE(match.RunUntil([&] { return match->TurnIndex() == 2 * day; }));
            for (const KingsGuard* guard : match->KingsGuards()) tracks[guard].push_back(guard->MapPos());
        }
        EXPECT_FALSE(tracks.empty());
        for (const auto& [guard, track] : tracks)
            for (size_t day = 2; day < track.size(); ++day)
                EXPECT_FALSE(track[day] == track[day - 1] && track[day] == track[day - 2])
                    << "Seed " << seed << ", day " << day << ": " << guard->ToString();
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
