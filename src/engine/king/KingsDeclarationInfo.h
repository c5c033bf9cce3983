#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

// The authored record of one decree that the King may issue.
struct KingsDeclarationInfo : EngineData {
    std::string AssetIdString;
    int Tier = 0;  // the King's rot tier at which it is on offer
    std::string ActionTextId;
    std::string DeclarationMessageId;
    KingsDeclarationEffect Effect = KingsDeclarationEffect::None;
    std::vector<GameDatabaseAssetId> CardIds;
    std::vector<RandomGrantedCardCategory> RandomCardCategories;
    TileTypeFlags TemporaryPerilTargetTileType{};
    std::optional<QuorvelEngine::StatusEffectConfig> StatusEffectConfig;

    SAVED_RECORD(KingsDeclarationInfo)
};

}  // namespace Veskaran::QuorvelEngine
