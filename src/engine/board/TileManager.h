#pragma once

#include <memory>
#include <vector>

#include "common/core/OrderedMap.h"
#include "engine/board/Tile.h"
#include "engine/board/TileInfo.h"

namespace Veskaran::QuorvelEngine {

// The tiles of the match, found by place, id, type, neighbourhood and distance, and the perils on them.
class TileManager : public Common::SavedObject {
public:
    TileManager();
    ~TileManager() override;

    void SetupTiles(const std::vector<TileInfo>& tileInfos, int randomSeed, Random& random);
    void Reset();
    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

    // By index of the grid, the King's last.
    const std::vector<Tile*>& Tiles() const { return _tiles; }
    // Empty where the board has none.
    const std::vector<Tile*>& TilesByType(TileType type) const;
    const std::vector<Tile*>& TilesByCategory(TileCategory category) const;
    // For what the views choose at random, alike on every peer and after every load.
    Random& MapRandom() { return *_mapRandom; }

    // Null off the board.
    Tile* GetTile(Pos pos) const;
    Tile* GetTileByInstanceId(InstanceId instanceId) const;
    Tile* KingTile() const;
    std::vector<Tile*> GetPalaceTiles(bool includeKingTile) const;
    bool IsInPalace(Pos pos, bool includeKingTile) const;
    std::vector<Tile*> UnoccupiedTiles() const;
    std::vector<Tile*> OwnedSettlements() const;

    // False for a place without a tile.
    bool IsOccupied(Pos pos) const;
    bool CanMoveTo(Pos pos) const;
    bool CanMoveFrom(Pos pos) const;
    bool IsDisabledForPrologue(Pos pos) const;
    bool IsPosAIBlocked(Pos pos) const;

    static bool TileTypeMatchesTileFlags(TileType type, TileTypeFlags flags);
    // Counts the tiles of the running match.
    static int TileCountMatchingTileFlags(TileTypeFlags flags);
    std::vector<Tile*> AllTilesMatchingTileFlags(TileTypeFlags flags) const;

    const std::vector<Tile*>& GetAdjacentTiles(Pos pos) const;
    std::vector<Pos> GetAdjacentPositions(Pos pos) const;
    static bool IsAdjacent(const Tile* tile, const Tile* other);
    std::vector<Tile*> GetAdjacentTilesOfType(const Tile* tile, TileType type) const;
    // The neighbour in a direction and the two that flank it.
    std::vector<Tile*> CalculateAdjacentTilesInDirection(Pos pos, Pos direction) const;
    // The connected tiles of the same type, the origin first.
    std::vector<Tile*> GetLinkedTilesOfSameType(Tile* originTile) const;

    // One of the tiles at the smallest or largest distance. Draws only when there is one; with "unoccupied",
    // only free tiles count.
    static Tile* GetClosestTile(const std::vector<Tile*>& tiles, Pos pos, Random& random, bool unoccupied);
    static Tile* GetFurthestTile(const std::vector<Tile*>& tiles, Pos pos, Random& random, bool unoccupied);
    Tile* GetClosestTileOfType(TileType type, Pos pos, Random& random, bool unoccupied) const;
    Tile* GetClosestTileOfCategory(TileCategory category, Pos pos, Random& random, bool unoccupied) const;
    Tile* GetFurthestTileOfType(TileType type, Pos pos, Random& random, bool unoccupied) const;
    Tile* GetFurthestTileOfCategory(TileCategory category, Pos pos, Random& random, bool unoccupied) const;

    // Perils, in the order in which they were laid.
    void PerilAdded(const Tile* tile, const Peril* peril);
    void PerilRemoved(const Tile* tile);
    bool HasPeril(Pos pos) const { return GetPeril(pos) != nullptr; }
    Peril* GetPeril(Pos pos) const;
    Tile* GetPerilTile(const Peril* peril) const;
    Tile* GetPerilTile(InstanceId perilInstanceId) const;
    Peril* GetPerilByInstanceId(InstanceId instanceId) const;
    Peril* GetPerilForCard(const Card* card) const;
    void RemovePeril(const Peril* peril);
    std::vector<Tile*> AllPerilTiles() const;
    std::vector<Peril*> AllPerils() const;

    void SwitchTileType(Pos pos, TileType newTileType);

private:
    void SetupTileDictionaries();
    void SetupAdjacentTiles();
    std::vector<Tile*> FindAdjacentTiles(const Tile* tile) const;
    void SetupStateData(Random& random);

    Common::OrderedMap<InstanceId, InstanceId> _perilDictionary;  // tile to peril
    int _setupSeed = 0;
    std::vector<Tile*> _tiles;
    Common::OrderedMap<TileCategory, std::vector<Tile*>> _tilesByCategory;
    Common::OrderedMap<TileType, std::vector<Tile*>> _tilesByType;
    std::unique_ptr<Random> _mapRandom;

    SAVED_CLASS(TileManager)
};

}  // namespace Veskaran::QuorvelEngine
