/*
 * Two plain lookups by category, where one that isn't listed gets 0 or false.
 */
#include "persistence/SaveGameCategory.h"

namespace Veskaran::VantleCommon {

int GetVersion(SaveGameCategory category) {
    switch (category) {
        // A store that holds 77 here no longer matches, so CheckVersion puts the category aside
        // and marks the mismatch.
        case SaveGameCategory::SavedGameState: return 78;
        case SaveGameCategory::SavedPrologueState: return 6;
        case SaveGameCategory::Analytics: return 31;
        case SaveGameCategory::AnalyticsEventCounts: return 1;
        default: return 0;
    }
}

bool IsCategoryCloudSaved(SaveGameCategory category) {
    switch (category) {
        case SaveGameCategory::PlayerStats:
        case SaveGameCategory::Tutorial:
        case SaveGameCategory::SavedGameState:
        case SaveGameCategory::SavedPrologueState:
        case SaveGameCategory::UserStats: return true;
        default: return false;
    }
}

}  // namespace Veskaran::VantleCommon
