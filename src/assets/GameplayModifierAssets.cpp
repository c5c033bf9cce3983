/*
 * Resolves which options a modifier has, which one a game mode starts with and whether the player
 * may choose it. A modifier stores only ids; FindOption turns an id into an asset after checking
 * that it belongs to the modifier. The default goes through the same check, so it too must be
 * among the options. Availability is left to the option, which asks for the asset it requires.
 */
#include "assets/GameplayModifierAssets.h"

#include <algorithm>

#include "assets/BoardAssets.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(GameplayModifierOptionAsset, GameDatabaseAsset, OptionName, Description, LongName)
SAVED_MEMBERS_OF(GameplayModifierBooleanAsset, GameplayModifierOptionAsset)
SAVED_MEMBERS_OF(GameplayModifierIntAsset, GameplayModifierOptionAsset)
SAVED_MEMBERS_OF(GameplayModifierMapAsset, GameplayModifierOptionAsset)
SAVED_MEMBERS_OF(GameplayModifierCreatureConfigAsset, GameplayModifierOptionAsset)
SAVED_MEMBERS_OF(GameplayModifierTimersAsset, GameplayModifierOptionAsset)
SAVED_MEMBERS(GameplayModifierAsset::DefaultIndexConfig, Availability, Prologue, Singleplayer, Multiplayer)
SAVED_MEMBERS_OF(GameplayModifierAsset, GameDatabaseAsset, _name, DisplayOrder, InteractionType, OnAsset,
                 OffAsset, StartsActive, Options, DefaultIndexOverrides, DisableIfOptionsActive, DebugOptions)

const GameplayModifierOptionEngineData* GameplayModifierOptionAsset::GameplayModifierOptionData() {
    const std::vector<EngineData*> records = GetEngineData();
    // The cast is unchecked, so the first record of an option must be of the option's record type.
    return records.empty() ? nullptr : static_cast<GameplayModifierOptionEngineData*>(records.front());
}

bool GameplayModifierOptionAsset::IsAvailable() const {
    const UnlockableGameDatabaseAsset* required = RequiredAsset();
    // An option that requires nothing is open to everyone.
    return !required || required->IsAvailableToLocalPlayerInCurrentGame();
}

const UnlockableGameDatabaseAsset* GameplayModifierMapAsset::RequiredAsset() const {
    return GameDatabase::Lookup<MapAsset>(Data.MapAssetId);
}

GameplayModifierOptionAsset* GameplayModifierAsset::FindOption(GameDatabaseAssetId optionId) const {
    // DebugOptions aren't part of AllOptions, so an id found only there gives null.
    if (!std::ranges::count(AllOptions(), optionId)) return nullptr;
    return GameDatabase::Lookup<GameplayModifierOptionAsset>(optionId);
}

std::vector<GameDatabaseAssetId> GameplayModifierAsset::AllOptions() const {
    if (InteractionType == QuorvelEngine::InteractionType::List) return Options;
    // A switch has off at index 0 and on at index 1, and so counts two options even if an id is
    // unset.
    return {OffAsset, OnAsset};
}

size_t GameplayModifierAsset::GetDefaultIndex(GameMode gameMode) const {
    // The first available entry decides, so the order of the overrides matters. If none is
    // available, the list starts at its first option.
    for (const DefaultIndexConfig& config : DefaultIndexOverrides) {
        if (!config.Availability.IsAvailable()) continue;
        switch (gameMode) {
            case GameMode::Prologue: return size_t(config.Prologue);
            case GameMode::SingleplayerMatch:
            case GameMode::CustomSingleplayer: return size_t(config.Singleplayer);
            // Modes that aren't named above take the multiplayer default.
            default: return size_t(config.Multiplayer);
        }
    }
    return 0;
}

GameDatabaseAssetId GameplayModifierAsset::GetDefaultOption(GameMode gameMode) const {
    // A switch ignores the index overrides and goes by StartsActive alone.
    if (InteractionType == QuorvelEngine::InteractionType::Toggle) return StartsActive ? OnAsset : OffAsset;
    const size_t index = GetDefaultIndex(gameMode);
    // With three options, index 2 gives the last and index 3 gives Invalid. A negative authored
    // index becomes a huge size_t and fails the same check.
    return index < Options.size() ? Options[index] : GameDatabaseAssetId::Invalid;
}

}  // namespace Veskaran::QuorvelEngine
