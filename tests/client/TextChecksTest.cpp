#include "client/TextChecks.h"

#include <gtest/gtest.h>

#include "common/text/Text.h"

namespace Veskaran::QuorvelVantle {
namespace {

TEST(TextChecksTest, ATranslationHasEverythingButQuestsWithTheSamePlaces) {
    const TextsByKey english{{"UI_WINS", "<hero> wins {0} ${hers[f]|his[m]}"}, {"QUEST_A_NAME", "Away"}};
    const TextsByKey::value_type wins{"UI_WINS", "{0} für <hero>"};
    const std::pair<TextsByKey, std::string> cases[] = {
        {{wins}, ""},
        {{wins, {"QUEST_A_NAME", "Fort"}}, ""},
        {{}, "it lacks UI_WINS"},
        {{wins, {"UI_LOSES", "verliert"}}, "English has no UI_LOSES"},
        {{{"UI_WINS", "<held> gewinnt {0}"}}, "UI_WINS has other places to fill in than in English"},
    };
    for (const auto& [translation, mistakes] : cases)
        EXPECT_EQ(Common::Join("; ", CheckTranslation(translation, english)), mistakes);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
