#pragma once

#include "data/GameDatabaseAssetId.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {

struct GameplayModifierOptionEngineData;
struct LoadoutItem;
struct SpecialStatusConfig;

// Authored records that aren't found by their exact class and id alone. Each gives null when there is none.

// An option of any class.
const GameplayModifierOptionEngineData* GetGameplayModifierOption(GameDatabaseAssetId optionAssetId);
// The one with the lowest id.
const SpecialStatusConfig* GetSpecialStatusConfig(SpecialStatusType specialStatusType);
// The hero's own bonus item, or else the clan's.
const LoadoutItem* GetClanBonusLoadoutItem(GameDatabaseAssetId heroAssetId);

}  // namespace Veskaran::QuorvelEngine
