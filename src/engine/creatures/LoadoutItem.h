#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/EngineData.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/StatusEffectConfig.h"

namespace Veskaran::QuorvelEngine {

// One effect of a loadout item: a stat changed at once, or a status effect.
struct LoadoutItemEffect {
    LoadoutItemEffectType Type = LoadoutItemEffectType::None;
    CreatureStatsType InstantStatsType = CreatureStatsType::None;
    int32_t InstantStatsChangeAmount = 0;
    std::optional<QuorvelEngine::StatusEffectConfig> StatusEffectConfig;

    SAVED_RECORD(LoadoutItemEffect)
};

// What a creature takes into a match besides its cards: an amulet, a signet ring, its power and others.
struct LoadoutItem : EngineData {
    std::string AssetIdString;
    LoadoutItemType Type = LoadoutItemType::Amulet;
    GameDatabaseAssetId ClanAssetId;  // of a signet that only one clan may wear
    std::vector<LoadoutItemEffect> Effects;
    LoadoutItemUnlockType UnlockType = LoadoutItemUnlockType::None;
    int32_t UnlockCount = 0;
    bool ShouldDisplayInBuffBar = false;

    bool IsAvailableToClan(GameDatabaseAssetId clanAssetId) const;

    SAVED_RECORD(LoadoutItem)
};

}  // namespace Veskaran::QuorvelEngine
