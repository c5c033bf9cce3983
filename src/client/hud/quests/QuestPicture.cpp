#include "client/hud/quests/QuestPicture.h"

#include "assets/BoardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/RuleAssets.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "stage/ui/PictureData.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

const std::string& QuestPicture(const QuestInfo& quest, const Tile& tile) {
    const auto* asset = GameDatabase::Lookup<QuestInfoAsset>(quest.AssetId);
    return asset && Vantle::Pictures::Find(asset->Sprite) ? asset->Sprite
                                                          : GetTileAsset(tile.Type())->QuestSprite;
}

}  // namespace Veskaran::QuorvelVantle
