/*
 * Loads a few gameplay modifiers from text and checks which option each starts with in a given
 * game mode, and that a single option counts as no choice.
 */
#include "assets/GameplayModifierAssets.h"

#include <gtest/gtest.h>

#include "assets/ContentForms.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The first override of List is bound to an empty list of platforms and must be passed over. Only
// then does Prologue get index 0, which is Off, and multiplayer index 1, which is On. Plain has no
// override and starts with its first option.
constexpr const char* Rules = R"({
  "GameplayModifiers": {
    "Switch": {"InteractionType": "Toggle", "OnAsset": "On", "OffAsset": "Off", "StartsActive": true},
    "List": {"Options": ["Off", "On"], "DefaultIndexOverrides": [
      {"Availability": {"Platforms": []}, "Prologue": 1, "Singleplayer": 1, "Multiplayer": 1},
      {"Prologue": 0, "Singleplayer": 0, "Multiplayer": 1}]},
    "Plain": {"Options": ["On", "Off"]},
    "Lonely": {"Options": ["On"]},
  },
  "BooleanOptions": {"On": {"Type": "FuryMode", "Value": true}, "Off": {"Type": "FuryMode"}},
})";

TEST(GameplayModifierAssets, StartWithTheOptionOfTheirGameMode) {
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    database.Load({{"rules", Rules}}, report);
    ASSERT_EQ(report.Mistakes(), std::vector<std::string>{});

    const struct {
        std::string_view Modifier;
        GameMode Mode;
        std::string Option;
    } cases[] = {{"Switch", GameMode::Prologue, "On"},
                 {"List", GameMode::CustomSingleplayer, "Off"},
                 {"List", GameMode::Prologue, "Off"},
                 {"List", GameMode::PublicMultiplayer, "On"},
                 {"Plain", GameMode::SingleplayerMatch, "On"}};
    for (const auto& [modifier, mode, option] : cases) {
        const auto* asset = database.GetAsset<GameplayModifierAsset>(GameDatabaseAssetId(modifier));
        ASSERT_TRUE(asset && asset->HasOptions()) << modifier;
        // The default option comes as an id and is turned back into its name for the comparison.
        EXPECT_EQ(database.LookupAssetIdString(asset->GetDefaultOption(mode)), option) << modifier;
    }
    EXPECT_FALSE(database.GetAsset<GameplayModifierAsset>(GameDatabaseAssetId("Lonely"))->HasOptions());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
