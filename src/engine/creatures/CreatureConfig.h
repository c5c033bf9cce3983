#pragma once

#include <string>
#include <vector>

#include "data/EngineData.h"

namespace Veskaran::QuorvelEngine {

// A kind of creature and what it carries from the start.
struct CreatureConfig : EngineData {
    std::string AssetIdString;
    std::vector<GameDatabaseAssetId> StartEquippedCards;
    std::vector<GameDatabaseAssetId> StartingLoadoutItems;

    SAVED_RECORD(CreatureConfig)
};

// The look of a creature, for the views.
struct CreatureSkin : EngineData {
    std::string PortraitSpriteName;
    std::string PortraitWithHeroPowerSpriteName;
    std::string ChatPortraitSpriteName;
    std::string CombatAtlasName;
    std::string CombatWithHeroPowerAtlasName;
    bool CombatWithHeroPowerAtlasIsIdleOnly = false;

    SAVED_RECORD(CreatureSkin)
};

}  // namespace Veskaran::QuorvelEngine
