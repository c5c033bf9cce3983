#pragma once

#include "assets/RecordAsset.h"
#include "assets/economy/UnlockableAsset.h"
#include "assets/views/ViewRecords.h"
#include "engine/board/ExploreTable.h"
#include "engine/board/TileConfig.h"

namespace Veskaran::QuorvelEngine {

// The model of a tile in two levels of detail.
class TileModelAsset : public GameDatabaseAsset {
public:
    std::string ModelPrefabLow;
    std::string ModelPrefabHigh;
    QuorvelEngine::GameAudioTerrainType GameAudioTerrainType = QuorvelEngine::GameAudioTerrainType::None;

    // Phones and tablets have the plainer model whatever the options say.
    const std::string& GetModelPrefab(bool useLowQualityTileModels) const;

    SAVED_CLASS(TileModelAsset)
};

// A kind of tile; it is authored under the name of its type.
class TileAsset : public RecordAsset<TileConfig> {
public:
    GameDatabaseAssetId TileModelAssetId;
    std::vector<TileVisualEffectConfig> VisualEffectConfigs;
    std::vector<TileSwitchEffectConfig> SwitchEffectConfigs;
    std::vector<TileFlagVisualConfig> TileFlagVisualConfigs;
    std::string QuestAnimation;
    std::string Sprite;       // unless given, the one with its name: "tiles/Forest"
    std::string QuestSprite;  // above a quest that lies there; unless given, "quests/Forest"

    const QuorvelEngine::TileModelAsset* TileModelAsset() const;
    // The first for the type that the tile had before, or null.
    const TileSwitchEffectConfig* GetSwitchConfig(TileType oldTileType) const;
    // The first for the set of flags, or null where they keep their usual place.
    const TileFlagVisualConfig* GetFlagConfig(TileFlagSet tileFlagSet) const;

    void OnContentRead() override;

    SAVED_CLASS(TileAsset)
};

// The light on tiles that may be chosen, authored under the name of its type.
class TileHighlightAsset : public GameDatabaseAsset {
public:
    Vantle::Color ValidColor = Vantle::Color::White;
    Vantle::Color ValidSelectedColor = Vantle::Color::White;
    Vantle::Color InvalidColor = Vantle::Color::White;
    float TweenDuration = 0.1f;
    std::string TweenEaseType = "Linear";
    float PulseTweenDuration = 0.325f;
    std::string PulseTweenEaseType = "QuadInOut";

    TileHighlightType Type() const {
        return Parse<TileHighlightType>(AssetName()).value_or(TileHighlightType::None);
    }
    Vantle::Color GetColor(TileHighlightState state) const;

    SAVED_CLASS(TileHighlightAsset)
};

// How the board looks as a whole.
class MapAsset : public UnlockableGameDatabaseAsset {
public:
    std::string TimeOfDay;
    std::string TextureSwapPrefix;  // the coat of all scenery
    float Snow = 0;                 // 1 lays it on whatever faces up
    std::vector<std::string> CloudPrefabs;
    std::string AmbientParticles;

    std::string LocalizedType() const override { return GetLocalizedText("UI_ASSETTYPE_MAPS"); }

    SAVED_CLASS(MapAsset)
};

// A table of the things that may be found on a tile. Status effects unlock it by its name.
class ExploreTableAsset : public RecordAsset<ExploreTable> {
public:
    void OnContentRead() override { Data.Id = AssetName(); }

    SAVED_CLASS(ExploreTableAsset)
};

// The reward of one outcome of an exploration, authored under the name of that outcome.
class ExploreOutcomeAsset : public RecordAsset<ExploreOutcomeInfo> {
public:
    void OnContentRead() override;

    SAVED_CLASS(ExploreOutcomeAsset)
};

}  // namespace Veskaran::QuorvelEngine
