#pragma once

#include <unordered_map>
#include <vector>

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/MapAStar.h"
#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

// Finds free tiles for one player's next quest, as far from the origin as the player's tier asks for.
class QuestTileFinder {
public:
    struct Result {
        std::vector<Tile*> Tiles;  // all equally good
        int Deviation = 0;         // from the desired distance, in action points
    };

    // From an origin off the board every free tile is equally good.
    QuestTileFinder(const PlayerQuestData& questData, Pos origin,
                    const std::vector<Tile*>& additionalBlockedTiles);

    // None stands for any type.
    Result FindTiles(TileType tileType);

private:
    int DeviationOf(Tile* tile);

    std::vector<Tile*> _tilesBlockedForQuests;
    std::vector<Tile*> _tilesBlockedForPaths;
    Tile* _origin;
    const BaseCreatureStats* _stats;
    int _desiredDistance;
    MapAStar _mapAStar;
    std::unordered_map<const Tile*, int> _deviations;  // of the tiles asked for so far
};

}  // namespace Veskaran::QuorvelEngine
