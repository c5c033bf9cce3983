#include "common/core/Enum.h"

#include <gtest/gtest.h>

namespace Veskaran::Common {
namespace {

ENUM(Hand, int, None = -1, Left, Right)
ENUM(Flag, uint8_t, Low = 1 << 0, High = 0x80, Both = Low | High)
ENUM_FLAGS(Flag)

struct EnumOwner {
    INNER_ENUM(Kind, int64_t, Small = 1, Same = Small, Huge = 1LL << 40)
};

TEST(EnumTest, KnowsItsMembersByNameAndValue) {
    EXPECT_EQ(NameOf(Hand::None), "None");
    EXPECT_EQ(NameOf(Hand(7)), "7");
    EXPECT_EQ(NameOf(Flag::Both), "Both");
    EXPECT_EQ(NameOf(EnumOwner::Kind::Huge), "Huge");
    EXPECT_EQ(Parse<Hand>("Right"), Hand::Right);
    EXPECT_EQ(Parse<EnumOwner::Kind>("Same"), EnumOwner::Kind::Small);
    for (const char* wrong : {"", "0", "right", "Right "}) EXPECT_FALSE(Parse<Hand>(wrong)) << wrong;
    EXPECT_EQ(ParseIgnoringCase<Hand>("rIGHT"), Hand::Right);
    EXPECT_TRUE(IsMember(Flag::High));
    EXPECT_FALSE(IsMember(Flag(2)));
}

TEST(EnumTest, ListsItsValuesUpwardsAndTheNegativeOnesLast) {
    EXPECT_EQ(GetValues<Hand>(), (std::vector{Hand::Left, Hand::Right, Hand::None}));
    EXPECT_EQ(GetValues<Flag>(), (std::vector{Flag::Low, Flag::High, Flag::Both}));
    EXPECT_EQ(Count<EnumOwner::Kind>(), 3);
}

TEST(EnumTest, CombinesFlags) {
    const Flag low = Flag::Both & ~Flag::High;
    EXPECT_EQ(low, Flag::Low);
    EXPECT_TRUE(HasAny(low, Flag::Both));
    EXPECT_FALSE(HasAll(low, Flag::Both));
}

}  // namespace
}  // namespace Veskaran::Common
