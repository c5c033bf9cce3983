#include "piloting/MatchHooks.h"

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/play/PlayGameState.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "shell/app/App.h"
#include "shell/app/Bootstrap.h"

namespace Piloting::MatchHooks {

// Past the menus, and so also past the hints of a player's first matches.
void StartMatch(int seed, const std::string& hero) {
    Veskaran::QuorvelVantle::PlayGameState::BlockTutorialPopups = true;
    using Id = Veskaran::QuorvelEngine::GameDatabaseAssetId;
    Veskaran::QuorvelVantle::MetaGame::Instance()->StartQuickMatch(seed,
                                                                   hero.empty() ? Id::Invalid : Id(hero));
}

void SetStartsInPrologue(bool starts) {
    Veskaran::QuorvelVantle::PlayerSaveData::Instance()->StartsInPrologue = starts;
}

bool HasStarted() {
    using namespace Veskaran::VantleCommon;
    return !App::LoadedLevelName().empty() && Bootstrap::HasLoaded();
}

void StartAct(int act) {
    Veskaran::QuorvelVantle::MetaGame::Instance()->StartPrologueGame(
        Veskaran::QuorvelEngine::PrologueAct(act - 1));
}

Vantle::SceneObject* TileView(int x, int y) {
    using Veskaran::QuorvelVantle::MapController;
    if (!MapController::HasInstance()) return nullptr;
    const auto* view = MapController::Instance()->GetTileController(Veskaran::QuorvelEngine::Pos{x, y});
    return view ? &view->SceneObject() : nullptr;
}

}  // namespace Piloting::MatchHooks
