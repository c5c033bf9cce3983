#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/core/Platform.h"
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

// The condition that unlocks an item on one platform, in place of the usual one.
struct PlatformOverrideUnlockCondition {
    Common::ResourcePlatform Platform{};
    LoadoutItemUnlockType UnlockType = LoadoutItemUnlockType::None;
    int32_t UnlockCount = 0;

    // Whether it holds for the platform that this program runs on.
    bool ShouldOverride() const { return HasAny(Platform, Common::Platform::ResourcePlatform()); }

    SAVED_RECORD(PlatformOverrideUnlockCondition)
};

// What a creature takes into a match besides its cards: an amulet, a signet ring, its power and others.
struct LoadoutItem : EngineData {
    std::string AssetIdString;
    LoadoutItemType Type = LoadoutItemType::Amulet;
    GameDatabaseAssetId ClanAssetId;  // of a signet that only one clan may wear
    std::vector<LoadoutItemEffect> Effects;
    LoadoutItemUnlockType DefaultUnlockType = LoadoutItemUnlockType::None;
    int32_t DefaultUnlockCount = 0;
    std::vector<PlatformOverrideUnlockCondition> UnlockConditionOverrides;  // the first that holds counts
    bool ShouldDisplayInBuffBar = false;

    // On this platform: what a player has to have done, and how often.
    LoadoutItemUnlockType UnlockType() const;
    int UnlockCount() const;

    bool IsAvailableToClan(GameDatabaseAssetId clanAssetId) const;

private:
    const PlatformOverrideUnlockCondition* CurrentUnlockConditionOverride() const;

    SAVED_RECORD(LoadoutItem)
};

}  // namespace Veskaran::QuorvelEngine
