#include "common/util/ListExtensions.h"

#include <gtest/gtest.h>

#include <string>

namespace Veskaran::Common {
namespace {

TEST(ListExtensionsTest, FindsAndInsertsInASortedList) {
    const std::vector<int> odd{1, 3, 5};
    const std::pair<int, int> cases[] = {{3, 1}, {4, -3}, {0, -1}, {6, -4}};
    for (const auto& [value, index] : cases) EXPECT_EQ(BinarySearch(odd, value), index);
    EXPECT_EQ(BinarySearch(std::vector<int>{2, 2, 2, 2}, 2), 1);
    EXPECT_EQ(BinarySearch(std::vector<int>(), 2), -1);

    std::vector<std::string> names{"b2", "c1", "d1"};
    const auto byLetter = [](const std::string& a, const std::string& b) { return a[0] - b[0]; };
    EXPECT_FALSE(InsertInOrder(names, std::string("c2"), byLetter));
    EXPECT_TRUE(InsertInOrder(names, std::string("a1"), byLetter));
    EXPECT_EQ(names, (std::vector<std::string>{"a1", "b2", "c2", "c1", "d1"}));
}

TEST(ListExtensionsTest, GoesRoundAList) {
    const std::vector<int> list{7, 8, 9};
    EXPECT_EQ(WrapNext(list, 1), 9);
    EXPECT_EQ(WrapNext(list, 2), 7);
    EXPECT_EQ(WrapNext(list, IndexOf(list, 5)), 7);
    EXPECT_EQ(WrapPrev(list, 0), 9);
    EXPECT_EQ(WrapPrev(list, 2), 8);
    EXPECT_EQ(WrapNext(std::vector<int>(), 3), 0);
}

TEST(ListExtensionsTest, TakesElementsOut) {
    std::vector<int> list{1, 2, 1};
    EXPECT_TRUE(Remove(list, 1));
    EXPECT_FALSE(Remove(list, 5));
    EXPECT_EQ(PopLast(list), 1);
    EXPECT_EQ(PopLast(list), 2);
    EXPECT_EQ(PopLast(list), 0);
    EXPECT_EQ(FirstOrDefault(list), 0);
}

}  // namespace
}  // namespace Veskaran::Common
