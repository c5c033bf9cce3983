#include <gtest/gtest.h>

#include "common/core/Random.h"

namespace {

// What the game draws for show is the same in every run of a test, whichever tests ran before it.
struct SameNumbers : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Random::DefaultRandom().Reinitialise(1); }
};

[[maybe_unused]] const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new SameNumbers);
    return true;
}();

}  // namespace
