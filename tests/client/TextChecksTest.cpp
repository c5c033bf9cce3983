/*
 * Feeds small translations to CheckTranslation together with the English texts and those that come
 * from records, and compares the joined mistakes with one expected string, which is empty for a
 * translation that passes.
 */
#include "client/TextChecks.h"

#include <gtest/gtest.h>

#include "common/text/Text.h"

namespace Veskaran::QuorvelVantle {
namespace {

TEST(TextChecksTest, ATranslationHasEverythingButQuestsWithTheSamePlaces) {
    // Only keys listed here may be missing: QUEST_TEST begins like a quest's key but is still
    // required.
    const TextsByKey ofRecords{{"QUEST_A_NAME", "Away"}};
    const TextsByKey english{
        {"UI_WINS", "<hero> wins {0} ${hers[f]|his[m]}"}, {"QUEST_TEST", "test"}, *ofRecords.begin()};
    // The order of places may change, and the ${...} choice may be dropped.
    const TextsByKey::value_type wins{"UI_WINS", "{0} für <hero>"}, test{"QUEST_TEST", "Probe"};
    const std::pair<TextsByKey, std::string> cases[] = {
        {{wins, test}, ""},
        {{wins, test, {"QUEST_A_NAME", "Fort"}}, ""},
        {{test}, "it lacks UI_WINS"},
        {{wins}, "it lacks QUEST_TEST"},
        {{wins, test, {"UI_LOSES", "verliert"}}, "English has no UI_LOSES"},
        {{test, {"UI_WINS", "<held> gewinnt {0}"}}, "UI_WINS has other places to fill in than in English"},
    };
    for (const auto& [translation, mistakes] : cases)
        EXPECT_EQ(Common::Join("; ", CheckTranslation(translation, english, ofRecords)), mistakes);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
