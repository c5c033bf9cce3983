/*
 * Builds the tiles of a match from a list of records and keeps them in one vector, indexed by grid
 * position, so that finding a tile by place is a plain array access. Two maps derived from that
 * vector serve the lookups by type and category. They must be rebuilt whenever tiles are made,
 * loaded or change type, and before the neighbours are worked out, as the palace rules find tiles
 * by type. Perils are tracked by id in a further map, while the Peril objects are reached through
 * their tiles.
 */
#include "engine/board/TileManager.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Lookups return references, so a miss needs an empty list that outlives the call.
const std::vector<Tile*> NoTiles;

template <class Predicate>
std::vector<Tile*> TilesWhere(const std::vector<Tile*>& tiles, Predicate predicate) {
    std::vector<Tile*> result;
    std::copy_if(tiles.begin(), tiles.end(), std::back_inserter(result), predicate);
    return result;
}

const HexGrid& Grid() { return *BaseGame::Instance()->MapManager()->HexGrid(); }

// A type without configuration is logged and gets a default one, which is static because a
// reference to it is returned.
const TileConfig& ConfigOf(TileType type) {
    if (const TileConfig* config = BaseGame::Instance()->MapManager()->GetTileConfig(type)) return *config;
    Log::Error(LogTag::MapMaking, "There is no configuration for tiles of type {0}", type);
    static const TileConfig unknown;
    return unknown;
}

// The kind of state data follows the tile's current type, so the type must be set before this is
// called.
TileStateData* NewStateData(const Tile* tile) {
    auto& objects = BaseGame::Instance()->Objects();
    TileStateData* data = tile->Type() == TileType::StoneCircle  ? objects.New<StoneCircleStateData>()
                          : tile->Type() == TileType::Settlement ? objects.New<SettlementStateData>()
                                                                 : objects.New<TileStateData>();
    data->TileInstanceId = tile->InstanceId();
    return data;
}

// The nights in which the stone circles are charged for the first time. They come from the first and the
// second half of the match in turn, so that the stones are spread over it.
std::vector<int> DrawFirstChargingNights(size_t circleCount, int nightCount, Random& random) {
    std::vector<int> halves[2];
    // With 5 nights, 0, 1 and 2 fall into the first half and 3 and 4 into the second, as 2 * 2 < 5
    // but 3 * 2 is not.
    for (int night = 0; night < nightCount; ++night) halves[night * 2 < nightCount ? 0 : 1].push_back(night);

    std::vector<int> nights;
    size_t current = 0;
    while (nights.size() < circleCount) {
        std::vector<int>& half = halves[current];
        // The turn passes only to a half that still has nights, so an empty one here means that
        // both are used up. Only then can a night come twice: with 5 nights and 6 circles, the
        // sixth is drawn from all five again.
        if (half.empty()) {
            nights.push_back(random.Next(0, nightCount));
        } else {
            const auto drawn = half.begin() + random.Next(0, int(half.size()));
            nights.push_back(*drawn);
            // Drawn nights are taken out so that they don't repeat. The value has to be copied
            // first, as erasing invalidates the iterator.
            half.erase(drawn);
        }
        // When the other half is empty, the current one goes on alone. With halves of 3 and 2
        // nights the draws come from first, second, first, second, first.
        if (!halves[1 - current].empty()) current = 1 - current;
    }
    // Without this, the circles would get early and late nights alternately in board order, and
    // the first circle always one from the first half.
    random.Shuffle(nights);
    return nights;
}

}  // namespace

// The maps by type and category and the map's Random are left out, because OnSaveGameDeserialized
// derives them from the tiles and the seed.
SAVED_MEMBERS(TileManager, _perilDictionary, _setupSeed, _tiles)

TileManager::TileManager() : _mapRandom(std::make_unique<Random>(0)) {}
TileManager::~TileManager() = default;

// Building.

void TileManager::SetupTiles(const std::vector<TileInfo>& tileInfos, int randomSeed, Random& random) {
    // Kept so that a loaded match can restart the map's Random from the same seed.
    _setupSeed = randomSeed;
    // The place of a record in the list decides where its tile lies.
    std::vector<Pos> positions = Grid().Grid();
    // The King's place is appended to the grid's own positions, so his record must be the last one
    // in the list.
    positions.push_back(Pos::KingPos);
    _tiles.clear();
    // The shorter list sets the number of tiles, and surplus records or positions are ignored.
    for (size_t i = 0; i < std::min(positions.size(), tileInfos.size()); ++i) {
        const TileInfo& info = tileInfos[i];
        _tiles.push_back(BaseGame::Instance()->Objects().New<Tile>(
            positions[i], ConfigOf(info.TileType), info.InstanceId, info.PrologueBlocked,
            info.PrologueAIBlocked, info.PresetNameStringTableKey));
    }
    _mapRandom->Reinitialise(_setupSeed);
    // The order matters: neighbours need all tiles and the map by type, and the state data needs
    // that map to count the stone circles.
    SetupTileDictionaries();
    SetupAdjacentTiles();
    SetupStateData(random);
}

void TileManager::SetupTileDictionaries() {
    // Starting from empty maps lets this run again after a load or a change of type without
    // listing a tile twice.
    _tilesByCategory.Clear();
    _tilesByType.Clear();
    for (Tile* tile : _tiles) {
        _tilesByCategory[tile->Category()].push_back(tile);
        _tilesByType[tile->Type()].push_back(tile);
    }
}

void TileManager::SetupAdjacentTiles() {
    for (Tile* tile : _tiles) tile->SetupAdjacentTiles(FindAdjacentTiles(tile));
}

// The four palace tiles form a ring around the King's, so East and West don't touch.
std::vector<Tile*> TileManager::FindAdjacentTiles(const Tile* tile) const {
    using enum TileType;
    std::vector<Tile*> neighbours;
    for (const Pos pos : Grid().CalculateAdjacentPositionsInBounds(tile->MapPos()))
        if (Tile* neighbour = GetTile(pos)) neighbours.push_back(neighbour);

    // Adds the first tile of a type, and nothing if the board has none.
    const auto append = [&](TileType type) {
        const std::vector<Tile*>& tiles = TilesByType(type);
        if (!tiles.empty()) neighbours.push_back(tiles.front());
    };
    const auto remove = [&](TileType type) {
        std::erase_if(neighbours, [type](const Tile* neighbour) { return neighbour->Type() == type; });
    };
    // The grid supplies the neighbours by position, and the palace then departs from it. East and
    // West are struck from each other's lists, each of the four outer tiles gains the King's, and
    // the King's gains those four. Both sides of a link are changed here, so that adjacency holds
    // in both directions; a new exception needs the same care.
    switch (tile->Type()) {
        case KingsPalaceEast: remove(KingsPalaceWest); break;
        case KingsPalaceWest: remove(KingsPalaceEast); break;
        case KingsPalaceNorth:
        case KingsPalaceSouth: break;
        case King:
            for (const TileType type : PalaceTileTypes) append(type);
            return neighbours;
        default: return neighbours;
    }
    append(King);
    return neighbours;
}

// Draws one night for each stone circle and hands them out in board order. The iterator can't run
// past the end, because the same map by type gives the count and the state data is made from the
// same type.
void TileManager::SetupStateData(Random& random) {
    const int nightCount = BaseGame::Instance()->Config()->DefaultNightCount();
    const std::vector<int> nights =
        DrawFirstChargingNights(TilesByType(TileType::StoneCircle).size(), nightCount, random);
    auto night = nights.begin();
    for (Tile* tile : _tiles) {
        tile->SetStateData(NewStateData(tile));
        if (auto* circle = tile->StoneCircleStateData()) circle->NightToSpawn = *night++;
    }
}

void TileManager::Reset() {
    for (Tile* tile : _tiles) tile->Reset();
}

void TileManager::OnSaveGamePreSerialize() {
    for (Tile* tile : _tiles) tile->OnSaveGamePreSerialize();
}

void TileManager::OnSaveGameDeserialized() {
    // The tiles' own handlers run last, when the lookups, the neighbours and the reseeded Random
    // are ready for them.
    SetupTileDictionaries();
    SetupAdjacentTiles();
    _mapRandom->Reinitialise(_setupSeed);
    for (Tile* tile : _tiles) tile->OnSaveGameDeserialized();
}

// Lookups.

const std::vector<Tile*>& TileManager::TilesByType(TileType type) const {
    const std::vector<Tile*>* tiles = _tilesByType.Find(type);
    return tiles ? *tiles : NoTiles;
}

const std::vector<Tile*>& TileManager::TilesByCategory(TileCategory category) const {
    const std::vector<Tile*>* tiles = _tilesByCategory.Find(category);
    return tiles ? *tiles : NoTiles;
}

Tile* TileManager::GetTile(Pos pos) const {
    // A negative index turns into a huge one in the cast, so the single comparison rejects it
    // along with those that are too large.
    const size_t index = size_t(Grid().PosToIndex(pos));
    return index < _tiles.size() ? _tiles[index] : nullptr;
}

Tile* TileManager::GetTileByInstanceId(InstanceId instanceId) const {
    return Common::FindBy(_tiles, instanceId, &Tile::InstanceId);
}

Tile* TileManager::KingTile() const {
    const std::vector<Tile*>& tiles = TilesByType(TileType::King);
    return tiles.empty() ? nullptr : tiles.front();
}

std::vector<Tile*> TileManager::GetPalaceTiles(bool includeKingTile) const {
    // The King's tile is of the palace category too, so it can only be left out by its type.
    return TilesWhere(TilesByCategory(TileCategory::Palace),
                      [=](const Tile* tile) { return includeKingTile || tile->Type() != TileType::King; });
}

bool TileManager::IsInPalace(Pos pos, bool includeKingTile) const {
    const Tile* tile = GetTile(pos);
    return tile && tile->Category() == TileCategory::Palace &&
           (includeKingTile || tile->Type() != TileType::King);
}

std::vector<Tile*> TileManager::UnoccupiedTiles() const {
    return TilesWhere(_tiles, [](const Tile* tile) { return !tile->IsOccupied(); });
}

// A settlement drops out of this list when it is terrorised, as that clears its owner.
std::vector<Tile*> TileManager::OwnedSettlements() const {
    return TilesWhere(TilesByType(TileType::Settlement),
                      [](const Tile* tile) { return tile->SettlementOwner() != nullptr; });
}

bool TileManager::IsOccupied(Pos pos) const {
    const Tile* tile = GetTile(pos);
    return tile && tile->IsOccupied();
}

bool TileManager::CanMoveTo(Pos pos) const {
    const Tile* tile = GetTile(pos);
    return tile && tile->CanMoveTo();
}

bool TileManager::CanMoveFrom(Pos pos) const {
    const Tile* tile = GetTile(pos);
    return tile && tile->CanMoveFrom();
}

bool TileManager::IsDisabledForPrologue(Pos pos) const {
    const Tile* tile = GetTile(pos);
    return tile && tile->IsPrologueBlocked();
}

bool TileManager::IsPosAIBlocked(Pos pos) const {
    const Tile* tile = GetTile(pos);
    return tile && tile->IsPrologueAIBlocked();
}

bool TileManager::TileTypeMatchesTileFlags(TileType type, TileTypeFlags flags) {
    // Indexed by the value of TileType, so the entries must stand in the order of that enum. The
    // first holds no flag, the last five share Palace, and a type beyond the table matches
    // nothing.
    constexpr TileTypeFlags FlagOfType[] = {
        TileTypeFlags{},           TileTypeFlags::Plains,    TileTypeFlags::Swamp,
        TileTypeFlags::Forest,     TileTypeFlags::Mountains, TileTypeFlags::StoneCircle,
        TileTypeFlags::Settlement, TileTypeFlags::Dungeon,   TileTypeFlags::ClanGrounds,
        TileTypeFlags::Palace,     TileTypeFlags::Palace,    TileTypeFlags::Palace,
        TileTypeFlags::Palace,     TileTypeFlags::Palace};
    return size_t(type) < std::size(FlagOfType) && HasAny(FlagOfType[size_t(type)], flags);
}

int TileManager::TileCountMatchingTileFlags(TileTypeFlags flags) {
    return int(BaseGame::Instance()->TileManager()->AllTilesMatchingTileFlags(flags).size());
}

std::vector<Tile*> TileManager::AllTilesMatchingTileFlags(TileTypeFlags flags) const {
    std::vector<Tile*> matching;
    // The result is grouped by type in the order of the enum, and within a type in board order. As
    // a tile has one type, it can't appear twice.
    for (const TileType type : GetValues<TileType>()) {
        if (!TileTypeMatchesTileFlags(type, flags)) continue;
        const std::vector<Tile*>& tiles = TilesByType(type);
        matching.insert(matching.end(), tiles.begin(), tiles.end());
    }
    return matching;
}

// Neighbourhood.

const std::vector<Tile*>& TileManager::GetAdjacentTiles(Pos pos) const {
    const Tile* tile = GetTile(pos);
    return tile ? tile->AdjacentTiles() : NoTiles;
}

std::vector<Pos> TileManager::GetAdjacentPositions(Pos pos) const {
    std::vector<Pos> positions;
    for (const Tile* tile : GetAdjacentTiles(pos)) positions.push_back(tile->MapPos());
    return positions;
}

bool TileManager::IsAdjacent(const Tile* tile, const Tile* other) {
    return Common::Contains(tile->AdjacentTiles(), other);
}

std::vector<Tile*> TileManager::GetAdjacentTilesOfType(const Tile* tile, TileType type) const {
    return TilesWhere(tile->AdjacentTiles(),
                      [type](const Tile* neighbour) { return neighbour->Type() == type; });
}

std::vector<Tile*> TileManager::CalculateAdjacentTilesInDirection(Pos pos, Pos direction) const {
    const std::vector<Pos> positions = Grid().CalculateAdjacentPositionsInBoundsInDirection(pos, direction);
    // Filtering the tile's own neighbours, instead of looking up the positions, keeps the palace
    // exceptions in force: West isn't found from East, whatever the grid says.
    return TilesWhere(GetAdjacentTiles(pos),
                      [&](const Tile* tile) { return Common::Contains(positions, tile->MapPos()); });
}

namespace {

// Each tile's finds are searched in turn before those of the next.
void CollectLinkedTiles(Tile* tile, std::vector<Tile*>& linked) {
    const size_t firstFind = linked.size();
    for (Tile* neighbour : tile->AdjacentTiles())
        if (neighbour->Type() == tile->Type() && !Common::Contains(linked, neighbour))
            linked.push_back(neighbour);
    // A copy is needed, because the calls below append to the same vector and may move its
    // contents. Each tile is listed before it is searched, so circles of tiles end the recursion
    // instead of prolonging it.
    const std::vector<Tile*> finds(linked.begin() + ptrdiff_t(firstFind), linked.end());
    for (Tile* find : finds) CollectLinkedTiles(find, linked);
}

}  // namespace

std::vector<Tile*> TileManager::GetLinkedTilesOfSameType(Tile* originTile) const {
    // The origin is listed from the start, or its neighbours would find it again.
    std::vector<Tile*> linked{originTile};
    CollectLinkedTiles(originTile, linked);
    return linked;
}

// Distance.

namespace {

// One of the tiles where the sign times the distance is smallest.
Tile* PickByDistance(const std::vector<Tile*>& tiles, Pos pos, Random& random, bool unoccupied, int sign) {
    // A free tile must also allow movement onto it, which is stricter than UnoccupiedTiles.
    const std::vector<Tile*> candidates = TilesWhere(
        tiles, [=](const Tile* tile) { return !unoccupied || (!tile->IsOccupied() && tile->CanMoveTo()); });
    // The sign turns the search for the least into one for the greatest. For distances 2, 5 and 5,
    // a sign of 1 leaves the tile at 2, while -1 gives -2, -5 and -5 and so leaves both tiles at 5
    // to draw from.
    return random.Pick(Common::AllWithLeast(
        candidates, [=](const Tile* tile) { return sign * Pos::HexDistance(tile->MapPos(), pos); }));
}

}  // namespace

// A tile of the list that lies at the given position counts as well, with distance 0, unless
// "unoccupied" rules it out.
Tile* TileManager::GetClosestTile(const std::vector<Tile*>& tiles, Pos pos, Random& random, bool unoccupied) {
    return PickByDistance(tiles, pos, random, unoccupied, 1);
}

Tile* TileManager::GetFurthestTile(const std::vector<Tile*>& tiles, Pos pos, Random& random,
                                   bool unoccupied) {
    return PickByDistance(tiles, pos, random, unoccupied, -1);
}

Tile* TileManager::GetClosestTileOfType(TileType type, Pos pos, Random& random, bool unoccupied) const {
    return GetClosestTile(TilesByType(type), pos, random, unoccupied);
}

Tile* TileManager::GetClosestTileOfCategory(TileCategory category, Pos pos, Random& random,
                                            bool unoccupied) const {
    return GetClosestTile(TilesByCategory(category), pos, random, unoccupied);
}

Tile* TileManager::GetFurthestTileOfType(TileType type, Pos pos, Random& random, bool unoccupied) const {
    return GetFurthestTile(TilesByType(type), pos, random, unoccupied);
}

Tile* TileManager::GetFurthestTileOfCategory(TileCategory category, Pos pos, Random& random,
                                             bool unoccupied) const {
    return GetFurthestTile(TilesByCategory(category), pos, random, unoccupied);
}

// Perils.

void TileManager::PerilAdded(const Tile* tile, const Peril* peril) {
    _perilDictionary.Add(tile->InstanceId(), peril->InstanceId());
}

void TileManager::PerilRemoved(const Tile* tile) { _perilDictionary.Remove(tile->InstanceId()); }

Peril* TileManager::GetPeril(Pos pos) const {
    const Tile* tile = GetTile(pos);
    return tile ? tile->Peril() : nullptr;
}

Tile* TileManager::GetPerilTile(InstanceId perilInstanceId) const {
    // The map leads from tile to peril, so the way back is a search through its values.
    for (const auto& [tileId, perilId] : _perilDictionary)
        if (perilId == perilInstanceId) return GetTileByInstanceId(tileId);
    return nullptr;
}

Tile* TileManager::GetPerilTile(const Peril* peril) const { return GetPerilTile(peril->InstanceId()); }

Peril* TileManager::GetPerilByInstanceId(InstanceId instanceId) const {
    const Tile* tile = GetPerilTile(instanceId);
    return tile ? tile->Peril() : nullptr;
}

Peril* TileManager::GetPerilForCard(const Card* card) const {
    // This goes through the tiles in board order, so it doesn't depend on the map of ids.
    for (const Tile* tile : _tiles)
        if (tile->HasPeril() && tile->Peril()->Card() == card) return tile->Peril();
    return nullptr;
}

void TileManager::RemovePeril(const Peril* peril) {
    if (Tile* tile = GetPerilTile(peril)) tile->RemovePeril();
}

std::vector<Tile*> TileManager::AllPerilTiles() const {
    std::vector<Tile*> tiles;
    // Follows the map to keep the order of laying, but takes only tiles that hold a peril at
    // present. AllPerils relies on that check.
    for (const auto& [tileId, perilId] : _perilDictionary)
        if (Tile* tile = GetTileByInstanceId(tileId); tile && tile->HasPeril()) tiles.push_back(tile);
    return tiles;
}

std::vector<Peril*> TileManager::AllPerils() const {
    std::vector<Peril*> perils;
    for (const Tile* tile : AllPerilTiles()) perils.push_back(tile->Peril());
    return perils;
}

// Change of type.

void TileManager::SwitchTileType(Pos pos, TileType newTileType) {
    if (newTileType == TileType::StoneCircle) {
        Log::Warn(
            "Note: Converting a tile to a Stone Circle isn't yet implemented, as there are design "
            "implications (what happens with the spirit stone spawn order?)");
        return;
    }
    Tile* tile = GetTile(pos);
    if (!tile) return;
    // Read before Setup replaces the type, as the tile is told its old type at the end.
    const TileType oldTileType = tile->Type();
    tile->Setup(ConfigOf(newTileType));
    // Anew, so that the tiles stand in the same order as in a match that is loaded later.
    SetupTileDictionaries();
    // Fresh state data replaces the old, so what the tile held as its former type, such as a
    // settlement's owner, doesn't carry over.
    tile->SetStateData(NewStateData(tile));
    // One shared flag is enough for a peril to stay. If its card targets swamps and forests, it
    // survives a change to Forest but not one to Plains.
    if (tile->HasPeril() && !TileTypeMatchesTileFlags(newTileType, tile->Peril()->Card()->TileTarget()))
        tile->RemovePeril();
    // Comes last, when the type, the lookups, the state data and the peril already fit the new
    // type.
    tile->TileSwitched(oldTileType);
}

}  // namespace Veskaran::QuorvelEngine
