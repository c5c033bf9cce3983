#pragma once

#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {

struct AIConfig;
struct SpecialStatusConfig;

// Authored records that aren't found by their exact class and id alone. Each gives null when there is none.

// An option of any class.
const GameplayModifierOptionEngineData* GetGameplayModifierOption(GameDatabaseAssetId optionAssetId);
// The one with the lowest id.
const SpecialStatusConfig* GetSpecialStatusConfig(SpecialStatusType specialStatusType);
// The hero's own bonus item, or else the clan's.
const LoadoutItem* GetClanBonusLoadoutItem(GameDatabaseAssetId heroAssetId);

// How computer players play a hero; for a hero of whom nothing is authored, the usual way.
const AIConfig& GetAIConfig(GameDatabaseAssetId heroAssetId);
const NewAIConfig& GetNewAIConfig(GameDatabaseAssetId heroAssetId);

}  // namespace Veskaran::QuorvelEngine
