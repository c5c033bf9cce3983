/*
 * Checks the written account of a match, first from a few hand-made deeds and then over a whole
 * match. A Story turns single deeds into sentences on its stream, and a MatchTeller that exists
 * while a MatchRun plays writes the account of that match. The second test compares digests with
 * and without a teller, compares the account with that of a match that was saved on the way, and
 * searches the lines for typical slips of text building.
 */
#include "terminal/teller/MatchTeller.h"

#include <gtest/gtest.h>

#include <regex>
#include <sstream>

#include "assets/GameDatabaseManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/king/King.h"
#include "terminal/MatchContent.h"
#include "terminal/MatchRun.h"

namespace Veskaran::QuorvelEngine {
namespace {

class MatchTellerTest : public testing::Test {
protected:
    MatchTellerTest() {
        RegisterAssetServices();
        Content = std::make_unique<MatchContent>();
        // These tests need the texts as well, which the fixtures that only play matches don't
        // read.
        Content->ReadTexts();
    }

    MatchResult Play(std::ostream* telling, int saveAt = 0) const {
        MatchSetup setup;
        setup.SaveAt = saveAt;
        MatchRun run(Content->Database(), *Content->Config(), setup);
        // Stays empty when there is no stream, which gives the untold match to compare with. The
        // teller has to exist before run.Play() starts, and being declared after the run it is
        // destroyed before it.
        std::optional<MatchTeller> teller;
        if (telling) teller.emplace(*telling, Paper());
        return run.Play();
    }

    std::unique_ptr<MatchContent> Content;
};

TEST_F(MatchTellerTest, DeedsInARowBecomeSentencesBesideTheHerosName) {
    // Played only so that a real hero and the King exist to tell about.
    MatchRun run(Content->Database(), *Content->Config(), {});
    run.Play();
    const Creature* hero = BaseGame::Instance()->Heroes()[0]->Creature();
    const Creature* king = BaseGame::Instance()->King();
    const std::string duckpond = Story::MarkPlace("Duckpond"), drip = Story::MarkPlace("the Drip");
    std::ostringstream out;
    {
        // The block destroys the story before out is read below.
        Story story(out, Paper());
        story.Chapter("Day 1", "the King is well");
        story.Does(hero, "equips", "Pot Lid");
        story.Does(hero, "equips", "Waders");
        // The next deed names the same place again, and the sentence then says "there" instead of
        // repeating Duckpond.
        story.Does(hero, "takes", duckpond);
        story.Does(hero, "waits at", duckpond);
        story.Does(hero, "heads for", drip);
        story.Tells(king, drip + " is closed");
        story.Does(king, "sits down");
        story.Quotes(king,
                     "\"There are not enough forms in this kingdom. I have had some printed. Bring a pen.\"");
    }
    // Strips the colour codes, which the account on Paper() doesn't contain. They would also count
    // towards the ten columns to which the format pads the name.
    const std::string name = std::regex_replace(NameFor(hero), std::regex("\x1b\\[\\d+m"), "");
    EXPECT_EQ(
        out.str(),
        Common::Format(
            R"(── Day 1 ─────────────────────────────────────────────────────────────────────── the King is well ──
  {0,-10}equips Pot Lid and Waders. {1} takes Duckpond, waits there and heads for the Drip.
  The King  The Drip is closed. He sits down.
            "There are not enough forms in this kingdom. I have had some printed. Bring a pen."
)",
            name, Capitalised(PronounsOf(hero).Subject)));
}

// A telling that is right has no gaps, no tags and no line that is too long, and it leaves the match alone.
TEST_F(MatchTellerTest, AWholeMatchIsToldWithoutTouchingIt) {
    std::ostringstream telling, tellingOfSavedMatch;
    const MatchResult result = Play(&telling);
    EXPECT_EQ(result.Digest, Play(nullptr).Digest);
    Play(&tellingOfSavedMatch, 4000);
    // A save and reload in the middle must neither repeat nor drop a line.
    EXPECT_EQ(telling.str(), tellingOfSavedMatch.str());

    std::istringstream lines(telling.str());
    int count = 0;
    // Matches unfilled placeholders, tags, control characters, gaps within a sentence, empty or
    // badly spaced brackets, a space before a full stop or comma, doubled full stops and a space
    // at the end.
    static const std::regex mistake(R"(\{\d|<\w|\$HERO|[\x01-\x1f]|\S  +\S.*\.|\( |\(\)| [.,]|\.\.| $)");
    for (std::string line; std::getline(lines, line); ++count) {
        // Skips the continuation bytes of UTF-8, so characters are counted and not bytes: "é" is
        // C3 A9, of which only C3 counts.
        const auto isLetter = [](char byte) { return (byte & 0xC0) != 0x80; };
        EXPECT_LE(std::ranges::count_if(line, isLetter), 100) << line;
        // Leaves out the name column, two spaces and ten for the name, whose padding would look
        // like a gap. The min keeps substr from throwing on shorter lines.
        const std::string text = line.substr(std::min(line.size(), size_t(12)));
        EXPECT_FALSE(std::regex_search(text, mistake)) << line;
    }
    EXPECT_GT(count, 150);
    EXPECT_LT(count, 500);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
