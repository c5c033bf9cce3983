/*
 * Checks helpers for lists: searching and inserting in order, stepping round the ends, taking
 * elements out and picking by a condition. Most cases are about the edges, such as an empty list,
 * a value that isn't there or several equal ones.
 */
#include "common/util/ListExtensions.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

namespace Veskaran::Common {
namespace {

TEST(ListExtensionsTest, FindsAndInsertsInASortedList) {
    const std::vector<int> odd{1, 3, 5};
    // A value that isn't found gives -(place + 1), where place is where it would go. 4 belongs at
    // index 2 and gives -3, so even place 0 differs from a find.
    const std::pair<int, int> cases[] = {{3, 1}, {4, -3}, {0, -1}, {6, -4}};
    for (const auto& [value, index] : cases) EXPECT_EQ(BinarySearch(odd, value), index);
    // Among equal elements the first one probed is the answer, here the middle of 0 to 3.
    EXPECT_EQ(BinarySearch(std::vector<int>{2, 2, 2, 2}, 2), 1);
    EXPECT_EQ(BinarySearch(std::vector<int>(), 2), -1);

    std::vector<std::string> names{"b2", "c1", "d1"};
    const auto byLetter = [](const std::string& a, const std::string& b) { return a[0] - b[0]; };
    // c2 equals c1 by its letter, so the answer is false, yet it is inserted, in front of c1. True
    // means that no equal element was there.
    EXPECT_FALSE(InsertInOrder(names, std::string("c2"), byLetter));
    EXPECT_TRUE(InsertInOrder(names, std::string("a1"), byLetter));
    EXPECT_EQ(names, (std::vector<std::string>{"a1", "b2", "c2", "c1", "d1"}));
}

TEST(ListExtensionsTest, GoesRoundAList) {
    const std::vector<int> list{7, 8, 9};
    EXPECT_EQ(WrapNext(list, 1), 9);
    EXPECT_EQ(WrapNext(list, 2), 7);
    // An element that isn't in the list leads to the first one.
    EXPECT_EQ(WrapNext(list, IndexOf(list, 5)), 7);
    EXPECT_EQ(WrapPrev(list, 0), 9);
    EXPECT_EQ(WrapPrev(list, 2), 8);
    EXPECT_EQ(WrapNext(std::vector<int>(), 3), 0);
}

TEST(ListExtensionsTest, TakesElementsOut) {
    std::vector<int> list{1, 2, 1};
    // Takes out the first 1 alone and leaves 2, 1 for the calls below. An empty list then gives 0,
    // the default value.
    EXPECT_TRUE(Remove(list, 1));
    EXPECT_FALSE(Remove(list, 5));
    EXPECT_EQ(PopLast(list), 1);
    EXPECT_EQ(PopLast(list), 2);
    EXPECT_EQ(PopLast(list), 0);
    EXPECT_EQ(FirstOrDefault(list), 0);
}

TEST(ListExtensionsTest, FindsAnElementOrNull) {
    const std::vector<std::string> names{"a", "bb", "cc"};
    // The result points into the list itself, so it lasts only until the vector moves its
    // elements.
    EXPECT_EQ(FindBy(names, 2u, &std::string::size), &names[1]);
    EXPECT_EQ(FindBy(names, 3u, &std::string::size), nullptr);

    const std::vector<const std::string*> pointers{&names[0], &names[2]};
    const auto isLong = [](const std::string* name) { return name->size() > 1; };
    EXPECT_EQ(FindWhere(pointers, isLong), &names[2]);
}

TEST(ListExtensionsTest, TakesAllThatHaveTheLeast) {
    const auto distance = [](int value) { return std::abs(value - 5); };
    // The distances are 4, 1, 4, 1, 1. All elements at distance 1 come back in their order,
    // repeats included.
    EXPECT_EQ(AllWithLeast(std::vector<int>{9, 6, 1, 4, 6}, distance), (std::vector<int>{6, 4, 6}));
    EXPECT_TRUE(AllWithLeast(std::vector<int>(), distance).empty());
}

}  // namespace
}  // namespace Veskaran::Common
