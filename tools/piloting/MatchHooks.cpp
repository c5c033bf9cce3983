/*
 * Passes the pilot's wishes straight to the client's own singletons and keeps no state, so each
 * call needs the singleton it uses to be there already, except for the tile lookup, which checks
 * first.
 */
#include "piloting/MatchHooks.h"

#include <utility>

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/play/PlayGameState.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "shell/app/App.h"
#include "shell/app/Bootstrap.h"

namespace Piloting::MatchHooks {

// Past the menus, and so also past the hints of a player's first matches.
void StartMatch(int seed, const std::vector<std::string>& heroes) {
    Veskaran::QuorvelVantle::PlayGameState::BlockTutorialPopups = true;
    // The order is kept, since the player's own heroes come first.
    std::vector<Veskaran::QuorvelEngine::GameDatabaseAssetId> ids;
    for (const std::string& hero : heroes) ids.emplace_back(hero);
    Veskaran::QuorvelVantle::MetaGame::Instance()->StartQuickMatch(seed, std::move(ids));
}

void SetStartsInPrologue(bool starts) {
    Veskaran::QuorvelVantle::PlayerSaveData::Instance()->StartsInPrologue = starts;
}

bool HasStarted() {
    using namespace Veskaran::VantleCommon;
    // Both must hold: a level has a name, and the bootstrap is done.
    return !App::LoadedLevelName().empty() && Bootstrap::HasLoaded();
}

void StartAct(int act) {
    // Scripts count acts from 1 and the enum from 0, so act 1 goes in as 0.
    Veskaran::QuorvelVantle::MetaGame::Instance()->StartPrologueGame(
        Veskaran::QuorvelEngine::PrologueAct(act - 1));
}

Vantle::SceneObject* TileView(int x, int y) {
    using Veskaran::QuorvelVantle::MapController;
    // Null before there is a board, and also for a place without a tile.
    if (!MapController::HasInstance()) return nullptr;
    const auto* view = MapController::Instance()->GetTileController(Veskaran::QuorvelEngine::Pos{x, y});
    return view ? &view->SceneObject() : nullptr;
}

}  // namespace Piloting::MatchHooks
