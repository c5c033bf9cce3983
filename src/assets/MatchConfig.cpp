#include "assets/MatchConfig.h"

#include "assets/BoardAssets.h"
#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "assets/RuleAssets.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/board/HexGrid.h"
#include "engine/core/Game.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr int LeastKingHealth = 2;

// The creature with its first look. False when there is none.
bool SetupNPC(const GameDatabase& database, GameDatabaseAssetId id, const CreatureConfig*& creatureConfig,
              StatsConfig& statsConfig, GameDatabaseAssetId& skin) {
    const NPCAsset* asset = database.GetAsset<NPCAsset>(id);
    if (!Log::CheckError(LogTag::Game, asset, "The game database has no creature {0}",
                         database.LookupAssetIdString(id)))
        return false;
    creatureConfig = &asset->Data;
    statsConfig = asset->StatsConfig;
    if (const CreatureSkinAsset* baseSkin = FindBaseSkin(database, id)) skin = baseSkin->AssetId();
    return true;
}

Quadrant QuadrantOf(char letter) {
    constexpr std::string_view letters = "ABCD";  // in the order of the quadrants
    const size_t index = letters.find(letter);
    return index == letters.npos ? Quadrant::None : Quadrant(index);
}

bool HaveHeroesClans(const GameDatabase& database) {
    bool areComplete = true;
    for (const HeroAsset* hero : database.GetAssets<HeroAsset>())
        areComplete &=
            Log::CheckError(LogTag::Game, database.GetAsset<ClanAsset>(hero->HeroConfig.ClanAssetId),
                            "{0} has no clan", hero->AssetIdString());
    return areComplete;
}

// Every second row is one hex shorter.
bool IsBoardComplete(const GameAsset& asset) {
    const size_t rows = asset.Quadrants.size();
    if (rows != size_t(asset.Config.NumYTiles) || rows != asset.Angles.size()) return false;
    for (size_t row = 0; row < rows; ++row) {
        const size_t width = size_t(asset.Config.NumXTiles) - row % 2;
        if (asset.Quadrants[rows - 1 - row].size() != width || asset.Angles[rows - 1 - row].size() != width)
            return false;
    }
    return true;
}

void SetupBoard(const GameAsset& asset, GameConfig& config) {
    for (const Quadrant quadrant :
         {Quadrant::None, Quadrant::Southeast, Quadrant::Southwest, Quadrant::Northwest, Quadrant::Northeast})
        config.QuadrantPosListDictionary[quadrant];
    const size_t rows = asset.Quadrants.size();
    for (size_t row = 0; row < rows; ++row) {
        const std::string& letters = asset.Quadrants[rows - 1 - row];
        const std::vector<float>& angles = asset.Angles[rows - 1 - row];
        for (size_t column = 0; column < letters.size(); ++column) {
            const Pos pos = HexGrid::ZigZagToSlant({int(column), int(row)});
            config.QuadrantPosListDictionary[QuadrantOf(letters[column])].push_back(pos);
            config.PosAngleDictionary[pos] = angles[column];
        }
    }
}

}  // namespace

std::unique_ptr<GameConfig> SetupGameConfig(const GameDatabase& database) {
    const GameAsset* asset = database.GetAsset<GameAsset>();
    if (!Log::CheckError(LogTag::Game, asset, "The game database has no configuration")) return nullptr;
    if (!Log::CheckError(LogTag::Game, IsBoardComplete(*asset), "The board is incomplete") ||
        !HaveHeroesClans(database))
        return nullptr;
    auto config = std::make_unique<GameConfig>(asset->Config);
    SetupBoard(*asset, *config);

    for (const CardAsset* card : database.GetAssets<CardAsset>())
        config->CardList.push_back(card->CardData());
    for (const CardAsset* card : database.GetAssets<PalacePerilCardAsset>())
        config->PalacePerilCardList.push_back(card->CardData());
    for (const QuestInfoAsset* quest : database.GetAssets<QuestInfoAsset>())
        config->QuestList.push_back(&quest->Data);
    for (const KingsDeclarationAsset* declaration : database.GetAssets<KingsDeclarationAsset>())
        config->KingsDeclarationList.push_back(&declaration->Data);
    for (const TileAsset* tile : database.GetAssets<TileAsset>())
        config->TileConfigList.push_back(tile->Data);
    for (const ExploreTableAsset* table : database.GetAssets<ExploreTableAsset>())
        config->ExploreTableList.push_back(table->Data);
    for (const ExploreOutcomeAsset* outcome : database.GetAssets<ExploreOutcomeAsset>())
        config->ExploreOutcomeInfoList.push_back(outcome->Data);

    if (!SetupNPC(database, asset->Bane, config->BaneCreatureConfig, config->BaneStatsConfig,
                  config->BaneSkinAssetId) ||
        !SetupNPC(database, asset->KingsGuard, config->KingsGuardCreatureConfig,
                  config->KingsGuardStatsConfig, config->KingsGuardSkinAssetId) ||
        !SetupNPC(database, asset->King, config->KingCreatureConfig, config->KingStatsConfig,
                  config->KingSkinAssetId))
        return nullptr;
    if (!Log::CheckError(LogTag::Game, config->KingStatsConfig.Health >= LeastKingHealth,
                         "The King would be dead before the first day"))
        return nullptr;
    if (const auto* timers = database.GetAsset<GameplayModifierTimersAsset>(asset->FuryModeTimers))
        config->FuryModeConfig = &timers->Data;
    return config;
}

void SetupDefaultGameplayModifiers(const GameDatabase& database, Game& game) {
    std::vector<const GameplayModifierEngineData*> modifiers;
    std::vector<const GameplayModifierOptionEngineData*> options;
    for (const GameplayModifierAsset* modifier : database.GetAssets<GameplayModifierAsset>()) {
        if (!modifier->HasOptions()) continue;
        const GameDatabaseAssetId optionId = modifier->GetDefaultOption(game.GameMode());
        auto* option = database.GetDerivedAsset<GameplayModifierOptionAsset>(optionId);
        if (!Log::CheckError(LogTag::Game, option, "{0} has no default option", modifier->AssetIdString()))
            continue;
        modifiers.push_back(&modifier->Data);
        options.push_back(option->GameplayModifierOptionData());
    }
    game.SetupGameplayModifiers(modifiers, options);
}

}  // namespace Veskaran::QuorvelEngine
