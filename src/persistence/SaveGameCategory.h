#pragma once

#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

// The groups in which the save store keeps things. Their names stand in the stored keys.
ENUM(SaveGameCategory, int, Options, PlayerStats, Tutorial, SavedGameState, SavedPrologueState, Analytics,
     AnalyticsEventCounts, InputBindings, Newsfeed, UserStats, Inventory, Store, CustomDeck, Account, Novella)

// The version of a category whose data is given up when it changes; 0 for the others. A saved match outlives
// changes by itself (engine/core/SaveSteps.h), so its version stays.
int GetVersion(SaveGameCategory category);
// Whether the category belongs to the player rather than to the device.
bool IsCategoryCloudSaved(SaveGameCategory category);

}  // namespace Veskaran::VantleCommon
