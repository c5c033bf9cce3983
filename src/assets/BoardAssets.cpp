/*
 * Completes the records of the board after they are read and answers which look belongs to a tile.
 * A tile and an outcome of exploration take their type from the name they are authored under, and
 * a tile without pictures gets paths built from that name. Models are linked by id and looked up
 * when asked for. The effect configs are searched in their authored order.
 */
#include "assets/BoardAssets.h"

#include <algorithm>

#include "common/core/Platform.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(TileModelAsset, GameDatabaseAsset, ModelPrefabLow, ModelPrefabHigh, GameAudioTerrainType)
SAVED_MEMBERS_OF(TileAsset, GameDatabaseAsset, TileModelAssetId, VisualEffectConfigs, SwitchEffectConfigs,
                 TileFlagVisualConfigs, QuestAnimation, Sprite, QuestSprite)
SAVED_MEMBERS_OF(TileHighlightAsset, GameDatabaseAsset, ValidColor, ValidSelectedColor, InvalidColor,
                 TweenDuration, TweenEaseType, PulseTweenDuration, PulseTweenEaseType)
SAVED_MEMBERS_OF(MapAsset, UnlockableGameDatabaseAsset, TimeOfDay, TextureSwapPrefix, Snow, CloudPrefabs,
                 AmbientParticles)
SAVED_MEMBERS_OF(ExploreTableAsset, GameDatabaseAsset)
SAVED_MEMBERS_OF(ExploreOutcomeAsset, GameDatabaseAsset)

namespace {

// The result points into the given list, so it becomes invalid when the list changes. With
// duplicate keys the authored order decides.
template <class Config, class Key>
const Config* FindFirst(const std::vector<Config>& configs, Key Config::*member, Key key) {
    const auto found = std::ranges::find(configs, key, member);
    return found == configs.end() ? nullptr : &*found;
}

}  // namespace

// Either reason alone is enough for the plain model, as || binds tighter than the conditional.
const std::string& TileModelAsset::GetModelPrefab(bool useLowQualityTileModels) const {
    return useLowQualityTileModels || Common::Platform::IsMobilePlatform() ? ModelPrefabLow : ModelPrefabHigh;
}

// The type needs its namespace here, because inside the class the bare name means this method.
const TileModelAsset* TileAsset::TileModelAsset() const {
    return GameDatabase::Lookup<QuorvelEngine::TileModelAsset>(TileModelAssetId);
}

const TileSwitchEffectConfig* TileAsset::GetSwitchConfig(TileType oldTileType) const {
    return FindFirst(SwitchEffectConfigs, &TileSwitchEffectConfig::SwitchFromTileType, oldTileType);
}

const TileFlagVisualConfig* TileAsset::GetFlagConfig(TileFlagSet tileFlagSet) const {
    return FindFirst(TileFlagVisualConfigs, &TileFlagVisualConfig::ApplicableTileFlagSet, tileFlagSet);
}

// A name that is no TileType gives None and raises no error here. Authored pictures stay, as only
// empty ones are filled in.
void TileAsset::OnContentRead() {
    Data.Type = Parse<TileType>(AssetName()).value_or(TileType::None);
    if (Sprite.empty()) Sprite = "tiles/" + AssetName();
    if (QuestSprite.empty()) QuestSprite = "quests/" + AssetName();
}

// None and any unknown state give a clear colour, so the tile shows no light.
Vantle::Color TileHighlightAsset::GetColor(TileHighlightState state) const {
    switch (state) {
        case TileHighlightState::Valid: return ValidColor;
        case TileHighlightState::ValidSelected: return ValidSelectedColor;
        case TileHighlightState::Invalid: return InvalidColor;
        default: return Vantle::Color::Clear;
    }
}

// An unknown name becomes Nothing, the same as an outcome authored under that name.
void ExploreOutcomeAsset::OnContentRead() {
    Data.ExploreOutcome = Parse<ExploreOutcomeType>(AssetName()).value_or(ExploreOutcomeType::Nothing);
}

}  // namespace Veskaran::QuorvelEngine
