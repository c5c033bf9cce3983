#include "engine/cards/ValidationCode.h"
#include "engine/cards/Validator.h"

#include <gtest/gtest.h>

namespace Veskaran::QuorvelEngine {
namespace {

using enum ValidationCode;

bool IsEven(const int& number, const ValidationContext&) { return number % 2 == 0; }
bool IsSmall(const int& number, const ValidationContext&) { return number < 10; }

const Validator<int> EvenAndSmall({{IsEven, NotAdjacent}, {IsSmall, Busy}});

TEST(ValidatorTest, FirstFailingRuleDecidesUnlessItIsIgnored) {
    EXPECT_EQ(EvenAndSmall.Validate(4, {}), ValidationCode::IsValid);
    EXPECT_EQ(EvenAndSmall.Validate(11, {}), NotAdjacent);
    EXPECT_EQ(EvenAndSmall.Validate(11, {}, {NotAdjacent}), Busy);
    EXPECT_TRUE(EvenAndSmall.IsValid(11, {}, {Busy, NotAdjacent}));
}

TEST(ValidatorTest, AllFailuresGiveOneBitEach) {
    EXPECT_EQ(EvenAndSmall.ValidateAll(4, {}), 0u);
    EXPECT_EQ(EvenAndSmall.ValidateAll(11, {}), (uint64_t(1) << 5) + (uint64_t(1) << 36));
}

TEST(ValidatorTest, TellsWhetherAnythingElseFails) {
    EXPECT_FALSE(EvenAndSmall.ValidateAnyNotEqual(3, {}, NotAdjacent));
    EXPECT_TRUE(EvenAndSmall.ValidateAnyNotEqual(11, {}, NotAdjacent));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
