#include "client/board/MapVisualizer.h"

#include <limits>

#include "assets/GameDatabaseManager.h"
#include "assets/MatchConfig.h"
#include "client/board/MapController.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

MapVisualizer::MapVisualizer() = default;
MapVisualizer::~MapVisualizer() = default;

void MapVisualizer::OnStart() {
    if (!Game::HasInstance()) _config = SetupGameConfig(*GameDatabaseManager::Instance());
    if (!_config) return SetEnabled(false);
    _seedHistory.push_back(Random::DefaultRandom().Seed());
    Generate(_seedHistory.front());
}

void MapVisualizer::OnUpdate() {
    size_t index = _seedIndex;
    if (Vantle::Keyboard::WentDown(Vantle::Key::LeftArrow) && index > 0) --index;
    if (Vantle::Keyboard::WentDown(Vantle::Key::RightArrow)) ++index;
    if (index == _seedHistory.size())
        _seedHistory.push_back(Random::Range(0, std::numeric_limits<int>::max()));
    if (std::exchange(_seedIndex, index) != index) Generate(_seedHistory[index]);
}

void MapVisualizer::Generate(int seed) {
    MapController& map = *MapController::Instance();
    map.Clear();
    _shownMatch.reset();
    Game& game = *Game::Create(GameMode::SingleplayerMatch, GameLobbyType::None, _config.get(), nullptr, "");
    game.SyncRandom().Reinitialise(seed);
    game.GameplayRandom().Reinitialise(seed);
    const std::vector<TileInfo> tiles = game.MapManager()->GenerateTiles();
    game.TileManager()->SetupTiles(tiles, seed, game.SyncRandom());
    map.Init();
    _shownMatch = game.ClearAndReset();
}

}  // namespace Veskaran::QuorvelVantle
