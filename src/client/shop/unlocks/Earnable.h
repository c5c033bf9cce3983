#pragma once

#include <string>
#include <vector>

#include "assets/Forward.h"

namespace Veskaran::QuorvelEngine {
class AchievementAsset;
}

namespace Veskaran::VantleCommon {
class Catalog;
}

namespace Veskaran::QuorvelVantle {

// Something that the player can still earn or claim: a loadout item, counted for a clan, or an achievement.
struct Earnable {
    struct Progress {
        int Current, Total;
    };

    const QuorvelEngine::LoadoutItemAsset* LoadoutItem = nullptr;
    const QuorvelEngine::ClanAsset* Clan = nullptr;
    const QuorvelEngine::AchievementAsset* Achievement = nullptr;
    float SortKey = 0;

    std::string Name() const;
    std::string Conditions() const;
    const std::string& Sprite() const;
    // False for a feat that is either done or not.
    bool IsCounted() const;
    Progress CurrentProgress() const;
    bool IsClaimable() const;
    // The bundle that claiming grants; null where the content has none.
    const QuorvelEngine::InventoryAsset* EarnedAsset() const;
};

// None of the three is sorted.
std::vector<Earnable> EarnableAmulets(const VantleCommon::Catalog& catalog);
// A signet that several clans may wear is there once for each of them that counts towards it by itself.
std::vector<Earnable> EarnableSignets(const VantleCommon::Catalog& catalog);
std::vector<Earnable> EarnableAchievements();

}  // namespace Veskaran::QuorvelVantle
