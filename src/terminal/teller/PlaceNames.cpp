/*
 * Names the tiles of the board and remembers which have been named during the turn. The first
 * request deals out all names at once, from one shuffled pool for each type of tile. The shuffle
 * is seeded with the match's seed, so changing the order of the draws would rename the places of a
 * match.
 */
#include "terminal/teller/PlaceNames.h"

#include "common/core/Random.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"
#include "terminal/teller/Names.h"

namespace Veskaran::QuorvelEngine {
namespace {

using VantleCommon::StringTable;

// "the Drip"
std::string WithSmallArticle(std::string_view name) {
    return name.starts_with("The ") ? "the " + std::string(name.substr(4)) : std::string(name);
}

std::string NameOfHome(Pos pos) {
    for (const Hero* hero : BaseGame::Instance()->Heroes())
        if (hero->CastlePos() == pos) return NameFor(hero) + "'s land";
    return "no man's land";
}

}  // namespace

std::string PlaceNames::For(const Tile* tile) {
    if (!tile) return "nowhere";
    if (_names.empty()) NameAll();
    // JourneyTeller::OnEndTurn asks for this mark through WasTold, so as not to name the place
    // again.
    _told.insert(tile->MapPos());
    return _names[tile->MapPos()];
}

// Every kind of tile has names of its own.
void PlaceNames::NameAll() {
    const StringTable* texts = StringTable::Instance();
    Random random(BaseGame::Instance()->Seed());
    std::map<TileType, std::vector<uint32_t>> unused;
    for (const Tile* tile : BaseGame::Instance()->TileManager()->Tiles()) {
        const auto [pool, isNew] = unused.try_emplace(tile->Type());
        std::vector<uint32_t>& ids = pool->second;
        if (isNew) {
            ids = texts->GetIdVariants("TILENAME_" + NameOf(tile->Type()));
            random.Shuffle(ids);
        }
        std::string& name = _names[tile->MapPos()];
        // A type without texts is named after the hero whose castle stands on the tile.
        name = ids.empty() ? NameOfHome(tile->MapPos()) : WithSmallArticle(texts->GetText(ids.back()));
        // The last name stays in the pool and is used again, so the pool never runs dry: names a,
        // b and c for five tiles give c three times.
        if (ids.size() > 1) ids.pop_back();
    }
}

}  // namespace Veskaran::QuorvelEngine
