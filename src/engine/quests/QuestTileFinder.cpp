/*
 * Finds the free tiles whose path cost from an origin comes closest to the distance set for the
 * player's tier. The constructor gathers two lists of blocked tiles, one for walking and a longer
 * one for placing quests. FindTiles filters by the second, while DeviationOf searches paths with
 * the first.
 */
#include "engine/quests/QuestTileFinder.h"

#include <cstdlib>

#include "common/util/ListExtensions.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr int DefaultDesiredDistance = 6;

int DesiredDistanceOf(int tier) {
    const std::vector<TierSettings>& settings = QuestManager::Config().TierSettings;
    // Tiers count from 1. With three settings, tier 1 reads entry 0, while tiers 0 and 4 fall back
    // to 6.
    const bool isSet = tier >= 1 && tier <= int(settings.size());
    return isSet ? settings[size_t(tier - 1)].DesiredDistance : DefaultDesiredDistance;
}

void Append(std::vector<Tile*>& tiles, const std::vector<Tile*>& more) {
    tiles.insert(tiles.end(), more.begin(), more.end());
}

}  // namespace

QuestTileFinder::QuestTileFinder(const PlayerQuestData& questData, Pos origin,
                                 const std::vector<Tile*>& additionalBlockedTiles)
    : _origin(BaseGame::Instance()->TileManager()->GetTile(origin)),
      _stats(questData.Hero()->Creature()->CreatureStats()),
      _desiredDistance(DesiredDistanceOf(questData.CurrentTier)) {
    const TileManager* tiles = BaseGame::Instance()->TileManager();
    _tilesBlockedForPaths = tiles->GetPalaceTiles(true);
    Append(_tilesBlockedForPaths, tiles->TilesByCategory(TileCategory::ClanCastle));
    if (questData.Hero()->Creature()->HasActiveStatus(SpecialStatusType::Corrupted))
        Append(_tilesBlockedForPaths, tiles->TilesByType(TileType::StoneCircle));

    // Starts as a copy, and what is added from here on bars only placing: a path may still cross
    // those tiles.
    _tilesBlockedForQuests = _tilesBlockedForPaths;
    Append(_tilesBlockedForQuests, additionalBlockedTiles);
    for (const Tile* castle : tiles->TilesByCategory(TileCategory::ClanCastle))
        Append(_tilesBlockedForQuests, castle->AdjacentTiles());
    for (Tile* tile : tiles->Tiles())
        if (BaseGame::Instance()->QuestManager()->TileHasQuestOrRumour(tile))
            _tilesBlockedForQuests.push_back(tile);
}

QuestTileFinder::Result QuestTileFinder::FindTiles(TileType tileType) {
    const TileManager* tiles = BaseGame::Instance()->TileManager();
    Result best;
    for (Tile* tile : tileType == TileType::None ? tiles->Tiles() : tiles->TilesByType(tileType)) {
        if (Common::Contains(_tilesBlockedForQuests, tile)) continue;
        const int deviation = DeviationOf(tile);
        // A better tile empties the list and an equal one joins it. With a desired distance of 6,
        // costs of 9, 5, 7 and 8 deviate by 3, 1, 1 and 2, so the tiles at 5 and 7 remain.
        if (best.Tiles.empty() || deviation < best.Deviation) best = {{}, deviation};
        if (deviation == best.Deviation) best.Tiles.push_back(tile);
    }
    return best;
}

int QuestTileFinder::DeviationOf(Tile* tile) {
    // Without an origin all tiles tie, and FindTiles returns every free one.
    if (!_origin) return 0;
    // Each tile's path is searched once per finder, and later calls of FindTiles reuse the stored
    // deviation.
    const auto [found, isNew] = _deviations.try_emplace(tile, 0);
    if (isNew)
        found->second =
            std::abs(_mapAStar.GetApCost(_origin, tile, _tilesBlockedForPaths, _stats) - _desiredDistance);
    return found->second;
}

}  // namespace Veskaran::QuorvelEngine
