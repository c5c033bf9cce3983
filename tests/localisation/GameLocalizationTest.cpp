#include "localisation/GameLocalization.h"

#include <gtest/gtest.h>

#include "assets/ContentForms.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"
#include "engine/cards/CardCost.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardType.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelEngine {
namespace {

using VantleCommon::StringTable;
using VantleCommon::StringTableLanguage;
using enum GameLocalization::ReplacementKey;

class GameLocalizationTest : public testing::Test {
protected:
    GameLocalizationTest() {
        StringTable::Instance()->SetLanguage(StringTableLanguage::English);
        RegisterAssetClasses();
        ContentReport report;
        _database.Load({{"heroes", R"({"Heroes": {"Fox01": {"Name": "Vela", "Gender": "Female"},
                                                  "Fox02": {"Name": "Tod", "Gender": "Male"}}})"}},
                       report);
        EXPECT_EQ(report.Mistakes(), std::vector<std::string>());
        StringTable::Instance()->AddStringTableAsset(
            std::make_unique<VantleCommon::ContentStringTableAsset>(_database.Texts().All()));
    }

    GameDatabase _database;
};

TEST_F(GameLocalizationTest, AnAssetMayBringAStringTableOfItsOwn) {
    const std::filesystem::path bundle = testing::TempDir() + "quorvel_own_texts.vantle3d";
    BundleFile::Write({{"texts/Fox03/English.csv", "ID,English\nFOX03_GREETING,Well met\n"}},
                      {"GameDatabase", {}}, bundle);
    GameDatabaseBundle.Unload();
    GameDatabaseBundle.LookupResourceBundle()->InitCached("", BundleFile::Open(bundle));
    GameDatabase database;
    ContentReport report;
    database.Load({{"heroes", R"({"Heroes": {"Fox03": {"Name": "Ash"}}})"}}, report);
    GameDatabaseBundle.Unload();
    std::filesystem::remove(bundle);
    EXPECT_EQ(StringTable::Instance()->GetText("FOX03_GREETING"), "Well met");
}

TEST_F(GameLocalizationTest, FillsInValuesKeysAndLinks) {
    const struct {
        const char* Text;
        std::vector<GameLocalization::Replacement> Replacements;
        const char* Result;
    } cases[] = {
        {"<hero_name>, <hero_name> at <quest_tile>",
         {{hero_name, "Vela"}, {quest_tile, "UI_BACK"}},
         "Vela, Vela at Back"},
        {"<tile_name>. Rain at <tile_name>", {{tile_name, "The Drip"}}, "The Drip. Rain at the Drip"},
        {"<card> and <Card>",
         {{card, "[u]< stringtableid = STAT_GOLD >[/u]<b>"}},
         "[u]Gold[/u]<b> and <Card>"},
        {"<card>", {}, "<card>"},
        {"a < perilcard_url >trap</perilcard_url>, <perilcard_url>",
         {{format_perilcard_url, "MAG01"}},
         "a [url=\"card://MAG01\"][u]trap[/u][/url], <perilcard_url>"},
    };
    for (const auto& [text, replacements, result] : cases)
        EXPECT_EQ(GameLocalization::FormatLineReplacements(text, replacements), result);
}

// The log of a saved match can hold such words, and whoever has sent it chose them.
TEST_F(GameLocalizationTest, TagsWithoutAnEndTakeNoLongerThanOtherWords) {
    std::string words;
    for (int count = 0; count < 300'000; ++count) words += "<stringtableid=<tooltip_";
    EXPECT_EQ(GameLocalization::FormatLineReplacement("<card>", card, words), words);
    EXPECT_EQ(GameLocalization::StripLinkTags(words), words);
}

TEST_F(GameLocalizationTest, ChoosesWordsByTheHerosGender) {
    const char* text = "<hero> lost $HEROGENDER${her own[f]|his own[m]} key, <creature>";
    const auto fill = [&](GameLocalization::ReplacementKey key, const char* hero) {
        return GameLocalization::FormatLineReplacement(text, key,
                                                       std::string("<stringtableid=") + hero + "_NAME>");
    };
    EXPECT_EQ(fill(hero, "HERO_FOX_01"), "Vela lost her own key, <creature>");
    EXPECT_EQ(fill(hero, "HERO_FOX_02"), "Tod lost his own key, <creature>");
    EXPECT_EQ(fill(creature, "HERO_FOX_02"), "<hero> lost $HEROGENDER${her own[f]|his own[m]} key, Tod");
    EXPECT_EQ(GameLocalization::FormatGender(text, Gender::Cutie), text);
    EXPECT_EQ(
        GameLocalization::FormatGender("$HEROGENDER${Königin[f]|König[m]}$HEROGENDER${a|b}", Gender::Female),
        "Königin$HEROGENDER${a|b}");
}

TEST_F(GameLocalizationTest, LogsAnUnknownTagOnceAndLeavesIt) {
    testing::internal::CaptureStderr();
    for (int round = 0; round < 2; ++round)
        EXPECT_EQ(GameLocalization::FormatLineReplacements("<hreo> and <hero>", {}), "<hreo> and <hero>");
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 1) << log;
}

TEST_F(GameLocalizationTest, NamesTheThingsOfTheRules) {
    EXPECT_EQ(ToLocalizedString(TileType::StoneCircle), "Stone Circle");
    EXPECT_EQ(ToLocalizedString(CreatureStatsType::Rot), "Rot");
    EXPECT_EQ(ToLocalizedString(ValidationCode::NoActionPoints), "Not enough action points");
    EXPECT_EQ(ToLocalizedString(ValidationCode::IsValid), "");
    EXPECT_EQ(ToLocalizedString(CardCostType::None), "");
    EXPECT_EQ(ToLocalizedString(CardType::Trickery), "Trickery");
}

// Each reason to refuse the player something has words.
TEST_F(GameLocalizationTest, HasWordsForEachRefusal) {
    const auto expectWords = [](const auto& validator) {
        for (const auto& rule : validator.Rules())
            EXPECT_NE(ToLocalizedString(rule.Code), "") << NameOf(rule.Code);
    };
    expectWords(ActiveMoveValidator());
    expectWords(PlaceCardValidator());
    expectWords(EquipCardValidator(true, CardAction::Follower));
    expectWords(EquipCardValidator(true, CardAction::Equip));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
