#include "common/core/Random.h"

#include <gtest/gtest.h>

#include <array>
#include <climits>
#include <set>
#include <string>
#include <vector>

#include "common/saving/Bson.h"

namespace Veskaran::Common {
namespace {

// How many draws an action took, seen by a second generator that starts in the same state.
template <class Action>
int DrawsOf(Action action) {
    Random drawn(5), reference(5);
    action(drawn);
    const uint32_t next = drawn.NextUInt();
    for (int draws = 0; draws < 100; ++draws)
        if (reference.NextUInt() == next) return draws;
    return -1;
}

TEST(RandomTest, GivesTheSameNumbersEverywhere) {
    Random random(42);
    EXPECT_EQ(random.SerializedData(), "42:842502087:3579807591:273326509:42:0:1");
    EXPECT_EQ(random.NextUInt(), 273412830u);
    EXPECT_EQ(random.NextUInt(), 2659978919u);
    EXPECT_EQ(random.NextUInt(), 3082929838u);
    Random fresh(42);
    for (int expected : {1, 2, 4, 8, 4}) EXPECT_EQ(fresh.Next(10), expected);
}

TEST(RandomTest, KeepsToItsBounds) {
    Random random(-7);
    EXPECT_EQ(random.Seed(), -7);
    std::set<int> seen;
    bool negative = false, positive = false;
    for (int i = 0; i < 1000; ++i) {
        seen.insert(random.Next(-2, 2));
        (random.Next(INT_MIN, INT_MAX) < 0 ? negative : positive) = true;
        const float real = random.Next(2.0f, 3.0f);
        EXPECT_TRUE(real >= 2 && real <= 3);
    }
    EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1}));
    EXPECT_TRUE(negative && positive);
    EXPECT_EQ(random.Next(5, 5), 5);
}

TEST(RandomTest, EveryOperationTakesItsFixedNumberOfDraws) {
    std::vector<int> list{1, 2, 3, 4};
    std::array<uint8_t, 5> bytes;
    EXPECT_EQ(DrawsOf([&](Random& r) { r.Shuffle(list); }), 4);
    EXPECT_EQ(DrawsOf([&](Random& r) { r.ShuffleNoRepeat(list); }), 3);
    EXPECT_EQ(DrawsOf([&](Random& r) { r.Pick(list); }), 1);
    EXPECT_EQ(DrawsOf([&](Random& r) { r.Pick(std::vector<int>()); }), 0);
    EXPECT_EQ(DrawsOf([&](Random& r) { r.NextRandom(list); }), 4);
    EXPECT_EQ(DrawsOf([&](Random& r) { r.NextBytes(bytes); }), 2);
    EXPECT_EQ(DrawsOf([&](Random& r) { r.Next(3, 3); }), 1);
    EXPECT_EQ(DrawsOf([&](Random& r) { EXPECT_THROW(r.Next(5, 4), std::out_of_range); }), 0);
    EXPECT_EQ(DrawsOf([&](Random& r) { EXPECT_THROW(r.Next(-1), std::out_of_range); }), 0);
    EXPECT_EQ(DrawsOf([&](Random& r) {
                  for (int i = 0; i < 33; ++i) r.NextBool();
              }),
              2);
}

TEST(RandomTest, ShufflesForwardAndWithoutRepeatMovesEveryElement) {
    Random random(123456789), same(123456789);
    std::string letters = "abcdef", expected = letters;
    random.Shuffle(letters);
    for (int i = 0; i < 6; ++i) std::swap(expected[i], expected[same.Next(i, 6)]);
    EXPECT_EQ(letters, expected);
    for (int round = 0; round < 50; ++round) {
        std::string moved = "abc";
        random.ShuffleNoRepeat(moved);
        EXPECT_TRUE(moved == "bca" || moved == "cab") << moved;
    }
}

TEST(RandomTest, IsSavedAsOneTextAndGoesOnWhereItWas) {
    Random random(987654321);
    random.NextBool();
    random.NextDouble();
    const std::string saved = ToBson(random);

    Random restored(1);
    ObjectRegion region;
    std::string error;
    EXPECT_TRUE(FromBson(saved, restored, region, error)) << error;
    for (int i = 0; i < 40; ++i) EXPECT_EQ(restored.NextBool(), random.NextBool());
    EXPECT_EQ(restored.SerializedData(), random.SerializedData());

    EXPECT_FALSE(restored.SetSerializedData("1:2:3:4:5:6"));
    EXPECT_TRUE(restored.SetSerializedData("1:2:x:4:-5:6::more"));
    EXPECT_EQ(restored.SerializedData(), "1:2:0:4:-5:6:0");
}

}  // namespace
}  // namespace Veskaran::Common
