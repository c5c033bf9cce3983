#pragma once

#include <map>
#include <vector>

#include "assets/Forward.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"

class Random;

namespace Veskaran::QuorvelEngine {
struct RandomMapConfig;
}

namespace Veskaran::QuorvelVantle {

// All that chance decides about the look of a board: season, castles, variants and names. It is drawn from
// the map's own generator in that order and for the tiles as they were first, so every peer and every
// continued match sees the same.
class MapDraw {
public:
    struct TileLook {
        const QuorvelEngine::TileModelAsset* Model = nullptr;
        int Variant = 0;
        uint32_t NameId = 0;
    };

    explicit MapDraw(QuorvelEngine::Game& game);

    const QuorvelEngine::MapAsset* Map() const { return _map; }
    // In the order of the rules' tiles.
    const std::vector<TileLook>& Tiles() const { return _tiles; }

    // The entry on which a number from 0 to 1 falls; null only for an empty list.
    static const QuorvelEngine::RandomMapConfig* Weighted(
        const std::vector<QuorvelEngine::RandomMapConfig>& maps, float number);

private:
    const QuorvelEngine::MapAsset* DrawMap() const;
    void ShuffleFreeCastles();
    const QuorvelEngine::ClanAsset* CastleClan(const QuorvelEngine::Tile& tile) const;
    const QuorvelEngine::TileModelAsset* GetModelAsset(const QuorvelEngine::Tile& tile);
    int DrawVariant(const QuorvelEngine::Tile& tile, const QuorvelEngine::TileModelAsset* model);
    uint32_t DrawName(const QuorvelEngine::Tile& tile);

    const QuorvelEngine::Game& _game;
    Random& _random;
    const QuorvelEngine::MapAsset* _map = nullptr;
    std::vector<TileLook> _tiles;
    std::vector<const QuorvelEngine::TileModelAsset*> _randomClanCastleModels;
    std::map<QuorvelEngine::TileType, std::vector<uint32_t>> _tileStringTableIds;  // not yet given out
};

}  // namespace Veskaran::QuorvelVantle
