/*
 * Checks loading and checking of content together: text goes through GameDatabase::Load and, in
 * all tests but one, through CheckContent, and both write to one ContentReport whose mistakes are
 * compared. Small made-up records show that a mistake is found, worded and placed at its line. The
 * game's own files must give no mistakes, and then serve as material to damage, first by changing
 * one passage and then by exchanging tokens at random. The asset classes are registered before a
 * database is loaded.
 */
#include "assets/check/ContentCheck.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <random>

#include "assets/BoardAssets.h"
#include "assets/ContentForms.h"
#include "assets/RuleAssets.h"
#include "data/GameDatabase.h"
#include "tests/assets/OwnContent.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The content is loaded as a file named "file", which is where the expected messages get their
// beginning. One report goes through both steps, so the result holds the mistakes of loading and
// of checking.
std::vector<std::string> MistakesIn(const std::string& content) {
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    database.Load({{"file", content}}, report);
    CheckContent(database, report);
    return report.Mistakes();
}

TEST(ContentCheckTest, FindsWhatAMatchCannotUse) {
    // Each record stands in the third line.
    const struct {
        const char* Section;
        const char* Record;
        const char* Mistake;
    } cases[] = {
        // Members that don't suit the kind.
        {"LoadoutItems",
         R"("Effects": [{"StatusEffect": {"Type": "StatTickEffect", "StatTickEffectType": "DawnEffect"}}])",
         "StatTickEffect needs PeriodicStatChanges"},
        {"LoadoutItems",
         R"("Effects": [{"StatusEffect": {"Type": "CharacterStats", "StatChanges": {"Fight": 1}, "QuestBonus": 1}}])",
         "CharacterStats doesn't read QuestBonus"},
        {"KingsDeclarations", R"("Effect": "PerilsAnywhere")", "PerilsAnywhere needs CardIds"},
        {"LoadoutItems",
         R"("Effects": [{"StatusEffect": {"Type": "NegateHarmfulTileEffects", "TileContext": []}}])",
         "an effect without TileContext, Context or CombatRole is never active"},
        // Effects where nothing handles them.
        {"Cards", R"("Action": "Equip", "Effects": ["Rout"])", "no equipped card takes Rout"},
        {"Cards",
         R"("Action": "Instant", "TargetType": "Creature", "CreatureTarget": ["Hero"], "Effects": ["Arson"])",
         "no creature takes Arson"},
        {"Cards",
         R"("Action": "Instant", "TargetType": "Tile", "Effects": [{"StatusEffect": {"Type": "RerollOpponentMissedDice"}}])",
         "no tile takes a RerollOpponentMissedDice"},
        {"LoadoutItems",
         R"("Effects": [{"StatusEffect": {"Type": "SimpleEffect", "SimpleEffectType": "BlockTile"}}])",
         "no creature takes BlockTile"},
        // Numbers, references and tables.
        {"Clans", R"("BonusLoadoutItemAssetId": "X")", "BonusLoadoutItemAssetId: X is no loadout item"},
        {"ExploreTables", R"("ExploreOutcomeChanceMap": {"Bane": 1})", "its outcomes add up to 1, not 0"},
        {"Cards", R"("Type": "PalacePeril", "DeckCount": 1)", "there is no deck of the type PalacePeril"},
        {"Cards", R"("IsCooperative": true)",
         "computers help their enemies with it: a cooperative card is Beneficial, too"},
        {"Quests", R"("Actions": [{"Type": "Default", "Cost": {"Gold": 2}}])",
         "the Cost of an action is a stat below 0"},
        // The economy.
        {"InventoryItems", R"("Type": "Generator", "GeneratorItems": [{"Item": "X"}])", "it contains itself"},
        {"InventoryItems", R"("TransmogRecipe": {"Items": ["X"], "Amount": 3})", "a recipe takes 5 items"},
        {"InventoryItems", R"("Type": "Drop")", "the drop never gives anything"},
    };
    for (const auto& [section, record, mistake] : cases) {
        // The id X stands in the third line, hence file:3: X: in the message. The fixed id also
        // lets a record point at itself: the Generator lists X and so contains itself, while the X
        // named by the clan is a clan and no loadout item.
        const std::string content = R"({")" + std::string(section) + "\": {\n\n\"X\": {" + record + "}}}";
        const std::vector<std::string> mistakes = MistakesIn(content);
        // The whole message has to match, but others may stand beside it, as a count above zero is
        // enough.
        EXPECT_TRUE(std::ranges::count(mistakes, std::string("file:3: X: ") + mistake))
            << record << "\n"
            << (mistakes.empty() ? "no mistakes" : mistakes.front());
    }
}

TEST(ContentCheckTest, LeavesOutNumbersThatMakeNoSense) {
    RegisterAssetClasses();
    for (const auto& [record, mistake] :
         {std::pair(R"("MovementCost": 0)", "file:1: 0 isn't between 1 and 4"),
          std::pair(R"("EnterDamage": 1.5)", "file:1: 1.5 is no int32"),
          std::pair(R"("Category": 1)", "file:1: TileCategory has no 1"),
          std::pair(R"("QuantityPerQuadrantMin": 2)",
                    "file:1: QuantityPerQuadrantMin is 2, and QuantityPerQuadrantMax only 0")}) {
        // CheckContent isn't called here, so these mistakes come from reading the numbers alone.
        GameDatabase database;
        ContentReport report;
        database.Load({{"file", std::string(R"({"Tiles": {"Plains": {)") + record + "}}}"}}, report);
        // The list is compared as a whole, so one bad number must give exactly one mistake.
        EXPECT_EQ(report.Mistakes(), std::vector<std::string>{mistake});
        // In the first case the 0 is refused and the cost stays at 1, the same value as in the
        // cases that don't mention it.
        EXPECT_EQ(database.GetAsset<TileAsset>()->Data.MovementCost, 1);
    }
}

TEST(ContentCheckTest, FindsNothingInTheGamesOwnContent) {
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    database.Load(OwnContent(), report);
    CheckContent(database, report);
    EXPECT_EQ(report.Mistakes(), std::vector<std::string>());
}

TEST(ContentCheckTest, FindsWhatAMatchMisses) {
    RegisterAssetClasses();
    const struct {
        std::string_view Whole, Broken, Mistake;
    } cases[] = {{R"("..AABB..",)", R"("..AABB.",)", "no match can begin, as the log explains"},
                 {R"("Bane": "Bane01",)", "", "no match can begin, as the log explains"},
                 {R"("KingsPalaceWest": {)", R"("Lawn": {)", "there is no tile KingsPalaceWest"},
                 {R"("Singleplayer": 2)", R"("Singleplayer": 9)",
                  "GM_GAME_LENGTH: it has no default option for SingleplayerMatch"}};
    for (const auto& [whole, broken, mistake] : cases) {
        std::vector<ContentFile> files = OwnContent();
        // The passage is replaced at its first place in each file that has it. If no file had it,
        // the content would stay whole and the case would fail for want of its mistake, so an
        // outdated passage is noticed.
        for (ContentFile& file : files)
            if (const size_t at = file.Text.find(whole); at != std::string::npos)
                file.Text.replace(at, whole.size(), broken);
        GameDatabase database;
        ContentReport report;
        database.Load(files, report);
        CheckContent(database, report);
        EXPECT_TRUE(std::ranges::any_of(report.Mistakes(), [&](const std::string& found) {
            return found.ends_with(mistake);
        })) << mistake;
    }
}

// The file cut into names, texts, words and numbers and what stands between them.
std::vector<std::string> TokensOf(const std::string& text) {
    // The list starts with an empty token, so a caller can take a remainder by its size even for
    // an empty file. Joined in order, the tokens give the text back unchanged.
    std::vector<std::string> tokens(1);
    for (size_t at = 0; at < text.size();) {
        // Each round takes at least one character, so the loop ends. A text keeps its quotes and
        // spaces, 12 stays together, and a comma or brace stands alone. An unclosed quote takes
        // the rest of the file.
        const size_t start = at++;
        if (text[start] == '"')
            while (at < text.size() && text[at++] != '"') continue;
        else
            while (at < text.size() && std::isalnum(text[start]) && std::isalnum(text[at])) ++at;
        tokens.push_back(text.substr(start, at - start));
    }
    return tokens;
}

// Whatever is broken is reported or passed over, here and under the sanitizers.
TEST(ContentCheckTest, StandsBrokenFiles) {
    RegisterAssetClasses();
    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::minstd_rand noise(1);
    for (const ContentFile& file : OwnContent()) {
        const std::vector<std::string> tokens = TokensOf(file.Text);
        // Texts take the places of texts, and words of words.
        const auto areAlike = [](const std::string& a, const std::string& b) {
            // Of two tokens with the same first character only texts are alike, so 12 and 15
            // aren't exchanged, but 12 and 7 are. Punctuation between the tokens stays where it
            // is.
            return !a.empty() && !b.empty() &&
                   (a[0] == b[0] ? a[0] == '"' : std::isalnum(a[0]) && std::isalnum(b[0]));
        };
        for (int round = 0; round < 10; ++round) {
            std::string text;
            for (const std::string& token : tokens) {
                const std::string& other = tokens[noise() % tokens.size()];
                const bool isChanged = noise() % 60 == 0 && areAlike(token, other);
                text += isChanged ? other : token;
            }
            GameDatabase database;
            ContentReport report;
            // The first round loads only the second half of the text, so it can begin in the
            // middle of a record. Each file also comes without the others, which leaves references
            // between files open. Nothing is expected of the report: the test passes if nothing
            // crashes or throws.
            database.Load({{file.Name, round == 0 ? text.substr(text.size() / 2) : text}}, report);
            CheckContent(database, report);
        }
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
