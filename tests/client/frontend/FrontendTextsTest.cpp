/*
 * Checks how text is prepared for the front end: guide pages split into blocks, titles sorted,
 * credits read from comma-separated rows and a countdown put into words. Each test feeds literal
 * input to one function and compares the whole result.
 */
#include <gtest/gtest.h>

#include "client/frontend/CreditsState.h"
#include "client/frontend/MainMenuState.h"
#include "client/frontend/guide/GuideText.h"
#include "common/text/AlphabeticalOrder.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

TEST(GuideTextTest, LinesBecomeParagraphsAndPictures) {
    // Blank lines shrink to one empty block, and outer spaces go. A line naming a sprite becomes a
    // picture as a whole, and its other words are lost; sprite99 yields nothing, so its line
    // vanishes.
    const std::pair<std::string_view, std::vector<GuideBlock>> cases[] = {
        {"one\n\n two ", {{"one"}, {}, {"two"}}},
        {"a sprite, see sprite10 here\ntext", {{"guide/guide_Combat_SP010", true}, {}, {"text"}}},
        {"sprite99\ntext", {{"text"}}},
        {"<sprite_name_icons/sun>", {{"icons/sun", true}}},
        {"", {}}};
    for (const auto& [body, blocks] : cases) EXPECT_EQ(SplitGuideText(body), blocks) << body;
}

TEST(GuideTextTest, TitlesAreOrderedAsInADictionary) {
    std::vector<std::string> titles{"Zauber", "Überfall", "bann", "Unhold", "Ärger"};
    std::ranges::sort(titles, Common::AlphabeticalOrder());
    // Umlauts sort like their base letters and case is ignored: "Überfall" precedes "Unhold"
    // because b comes before n.
    EXPECT_EQ(titles, (std::vector<std::string>{"Ärger", "bann", "Überfall", "Unhold", "Zauber"}));
}

TEST(CreditsTest, ColumnsAreSectionsWhateverTheRowsLackOrAdd) {
    const auto sections =
        CreditsState::LoadCredits("A,B\nAda,\"Bo, the elder\",surplus\n,Cy\nDi\n\"open,quote\n");
    ASSERT_EQ(sections.size(), 2u);
    EXPECT_EQ(sections[0].SectionEntries, (std::vector<std::string>{"Ada", "Di"}));
    EXPECT_EQ(sections[1].SectionEntries, (std::vector<std::string>{"Bo, the elder", "Cy"}));
}

using BrawlCountdownTest = RunningGame;

TEST_F(BrawlCountdownTest, ShowsTheTwoLargestUnits) {
    // Smaller units are cut off, not rounded: 26 hours and 300 seconds give "1d 2h".
    const std::pair<long, std::string> cases[] = {{26 * 3600 + 300, "1d 2h"},
                                                  {3 * 3600 + 420, "3h 7m"},
                                                  {59 * 60, "0h 59m"},
                                                  {45, "45s"},
                                                  {0, ""},
                                                  {-9000, ""}};
    for (const auto& [seconds, text] : cases) EXPECT_EQ(MainMenuState::FormatBrawlCountdown(seconds), text);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
