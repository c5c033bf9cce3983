#include "assets/check/ContentCheck.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "assets/ContentForms.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"

namespace Veskaran::QuorvelEngine {
namespace {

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
        {"Tiles", R"("MovementCost": 0)", "MovementCost is 0, not 1 to 4"},
        {"Clans", R"("BonusLoadoutItemAssetId": "X")", "BonusLoadoutItemAssetId: X is no loadout item"},
        {"ExploreTables", R"("ExploreOutcomeChanceMap": {"Bane": 1})", "its outcomes add up to 1, not 0"},
        {"Cards", R"("Type": "PalacePeril", "DeckCount": 1)", "there is no deck of the type PalacePeril"},
        {"Quests", R"("Actions": [{"Type": "Default", "Cost": {"Gold": 2}}])",
         "the Cost of an action is a stat below 0"},
    };
    for (const auto& [section, record, mistake] : cases) {
        const std::string content = R"({")" + std::string(section) + "\": {\n\n\"X\": {" + record + "}}}";
        const std::vector<std::string> mistakes = MistakesIn(content);
        EXPECT_TRUE(std::ranges::count(mistakes, std::string("file:3: X: ") + mistake))
            << record << "\n"
            << (mistakes.empty() ? "no mistakes" : mistakes.front());
    }
}

TEST(ContentCheckTest, FindsNothingInTheGamesOwnContent) {
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    ResourceBundle bundle("GameDatabase", {}, "content");
    std::vector<ContentFile> files;
    for (const auto& file : ResourceBundles::LoadAll<ContentFile>(&bundle, "", true)) files.push_back(*file);
    database.Load(files, report);
    CheckContent(database, report);
    EXPECT_EQ(report.Mistakes(), std::vector<std::string>());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
