/*
 * Chooses the map and then a model, variant and name for each tile, from the match's map
 * generator. The order of draws is part of the result: the map's number, the shuffle of free
 * castles, the variants, then the names. One draw more or less shifts what all later ones get.
 * Models and names are drawn for the types the tiles had at first, and only afterwards does a
 * changed tile get the model of its present type, so a board built in mid-match follows the same
 * steps.
 */
#include "client/board/MapDraw.h"

#include <algorithm>

#include "assets/BoardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/PrologueConfig.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"
#include "stage/render/models/ModelData.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// One range for all models, whatever their count of variants; those who use the number wrap it to
// that count.
constexpr int VariantsDrawn = 6;

const TileModelAsset* OwnCastleOf(const ClanAsset* clan) {
    if (!clan || clan->RandomClanCastleModel) return nullptr;
    return GameDatabase::Lookup<TileModelAsset>(clan->ClanCastleTileModelAssetId);
}

// The tile's type when the board was made.
TileType FirstType(const Tile& tile) {
    const std::vector<TileType>& earlier = tile.PreviousTileTypeHistory();
    return earlier.empty() ? tile.Type() : earlier.front();
}

const TileModelAsset* ModelOf(TileType type) {
    const TileAsset* asset = GetTileAsset(type);
    return asset ? asset->TileModelAsset() : nullptr;
}

std::string TileNameKey(TileType type) {
    std::string key = Common::Format("TILENAME_{0}", type);
    // The letter is taken as unsigned because toupper is undefined for negative values other than
    // EOF.
    std::ranges::transform(key, key.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    return key;
}

// 0 where chance names the tile.
uint32_t PresetName(const Tile& tile) {
    return VantleCommon::StringTable::CalculateIdHash(tile.PresetNameStringTableKey());
}

}  // namespace

// DrawMap runs among the initialisers and uses _game and _random, so the class must declare both
// before _map.
MapDraw::MapDraw(Game& game) : _game(game), _random(game.TileManager()->MapRandom()), _map(DrawMap()) {
    ShuffleFreeCastles();
    const std::vector<Tile*>& tiles = game.TileManager()->Tiles();
    for (const Tile* tile : tiles) {
        const bool varies =
            tile->Category() != TileCategory::ClanCastle && tile->Category() != TileCategory::Palace;
        const TileModelAsset* model = GetModelAsset(*tile);
        _tiles.push_back({model, varies ? DrawVariant(*tile, model) : 0});
    }
    // A second pass, so that all variants are drawn before the first name. The model is replaced
    // only here, after DrawVariant has compared the first models.
    for (size_t index = 0; index < tiles.size(); ++index) {
        _tiles[index].NameId = DrawName(*tiles[index]);
        if (tiles[index]->Type() != FirstType(*tiles[index]))
            _tiles[index].Model = ModelOf(tiles[index]->Type());
    }
}

// Moves on from the drawn one while a neighbour looks the same.
int MapDraw::DrawVariant(const Tile& tile, const TileModelAsset* model) {
    int variant = _random.Next(0, VariantsDrawn);
    // Counted on the high quality model whatever the player's option, so that the option doesn't
    // change the outcome.
    const int count = model ? int(Vantle::ModelData::Variants(model->GetModelPrefab(false)).size()) : 0;
    const std::vector<Tile*>& tiles = _game.TileManager()->Tiles();
    const auto looksTheSame = [&](const Tile* neighbour) {
        // While the first pass runs, _tiles holds only the tiles before this one, so later
        // neighbours fall outside it and don't count.
        const auto index = size_t(std::ranges::find(tiles, neighbour) - tiles.begin());
        return index < _tiles.size() && _tiles[index].Model == model &&
               _tiles[index].Variant % count == variant % count;
    };
    // With 4 variants, a drawn 5 looks like 1; if a neighbour has that, 6 is tried, which looks
    // like 2. After count - 1 steps the last one stands, even if a neighbour shares it. With a
    // count of 0 the loop never starts, so nothing is divided by zero.
    for (int passed = 1; passed < count && std::ranges::any_of(tile.AdjacentTiles(), looksTheSame); ++passed)
        ++variant;
    return variant;
}

const RandomMapConfig* MapDraw::Weighted(const std::vector<RandomMapConfig>& maps, float number) {
    // The weights needn't add up to 1: 1, 1 and 2 give the bounds 0.25, 0.5 and 1, so 0.4 picks
    // the second map.
    float total = 0, sum = 0;
    for (const RandomMapConfig& map : maps) total += map.Probability;
    for (const RandomMapConfig& map : maps) {
        sum += map.Probability / total;
        if (sum >= number) return &map;
    }
    // Rounding may leave the sum just below 1.
    return maps.empty() ? nullptr : &maps.back();
}

const MapAsset* MapDraw::DrawMap() const {
    if (_game.IsPrologue()) return GameDatabase::Lookup<MapAsset>(Known::PrologueMap);
    // Drawn even if a rule then names the map, so that the generator stands at the same place
    // either way.
    const auto number = float(_random.NextDoubleInclusive());
    const auto* rule = _game.GetFirstActiveGameplayModifierOfType<GameplayModifierMapEngineData>();
    if (!rule)
        Log::Warn(LogTag::MapMaking, "Could not find Gameplay Modifier map rule, defaulting to random map");
    else if (const MapAsset* chosen = GameDatabase::Lookup<MapAsset>(rule->MapAssetId))
        return chosen;
    const RandomMapConfig* drawn = Weighted(_game.Config()->MapProbabilities, number);
    return drawn ? GameDatabase::Lookup<MapAsset>(drawn->Map) : nullptr;
}

void MapDraw::ShuffleFreeCastles() {
    for (const ClanAsset* clan : GameDatabase::Instance()->GetAssets<ClanAsset>()) {
        const TileModelAsset* castle = OwnCastleOf(clan);
        if (castle && std::ranges::count(_randomClanCastleModels, castle) == 0)
            _randomClanCastleModels.push_back(castle);
    }
    // A castle of a clan in play is not free, so a clan with a random castle can't get it.
    for (const Hero* hero : _game.Heroes())
        std::erase(_randomClanCastleModels,
                   OwnCastleOf(GameDatabase::Lookup<ClanAsset>(hero->ClanAssetId())));
    // The one shuffle settles the order; GetModelAsset then takes castles from the back without
    // drawing, each at most once.
    _random.Shuffle(_randomClanCastleModels);
}

const ClanAsset* MapDraw::CastleClan(const Tile& tile) const {
    const ClanAsset* clan = nullptr;
    for (const Hero* hero : _game.Heroes())
        if (hero->CastlePos() == tile.MapPos()) clan = GameDatabase::Lookup<ClanAsset>(hero->ClanAssetId());
    // In the prologue a castle may have no hero, and its clan then comes from the setup of its
    // quadrant.
    if (clan || !_game.PrologueConfig()) return clan;

    const Quadrant quadrant = _game.MapManager()->GetClanCastleQuadrant(tile.MapPos());
    const ProloguePlayerSetup* seat = _game.PrologueConfig()->GetPlayerSetup(quadrant);
    const HeroAsset* hero = seat ? GameDatabase::Lookup<HeroAsset>(seat->HeroAssetId) : nullptr;
    return hero ? GameDatabase::Lookup<ClanAsset>(hero->HeroConfig.ClanAssetId) : nullptr;
}

const TileModelAsset* MapDraw::GetModelAsset(const Tile& tile) {
    if (tile.Type() != TileType::ClanCastle) return ModelOf(FirstType(tile));
    const ClanAsset* clan = CastleClan(tile);
    if (!clan || !clan->RandomClanCastleModel) return OwnCastleOf(clan);
    if (_randomClanCastleModels.empty()) return nullptr;
    const TileModelAsset* castle = _randomClanCastleModels.back();
    _randomClanCastleModels.pop_back();
    return castle;
}

uint32_t MapDraw::DrawName(const Tile& tile) {
    if (const uint32_t preset = PresetName(tile)) return preset;
    if (tile.Type() == TileType::ClanCastle) return 0;

    std::vector<uint32_t>& names = _tileStringTableIds[FirstType(tile)];
    if (names.empty()) {
        names = VantleCommon::StringTable::Instance()->GetIdVariants(TileNameKey(FirstType(tile)));
        // Names that are preset on some tile leave the pool, so that chance doesn't give them a
        // second time.
        for (const Tile* other : _game.TileManager()->Tiles()) std::erase(names, PresetName(*other));
    }
    if (names.empty()) return 0;
    const auto drawn = names.begin() + _random.Next(0, int(names.size()));
    const uint32_t name = *drawn;
    // The last name stays for all further tiles: with 3 names and 5 tiles, two are used once and
    // the third three times. The value is copied before this, since erasing invalidates the
    // iterator.
    if (names.size() > 1) names.erase(drawn);
    return name;
}

}  // namespace Veskaran::QuorvelVantle
