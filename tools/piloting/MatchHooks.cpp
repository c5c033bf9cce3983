#include "piloting/MatchHooks.h"

#include "client/board/MapController.h"
#include "client/board/TileController.h"
#include "client/hub/MetaGame.h"

namespace Piloting::MatchHooks {

void StartMatch(int seed) { Veskaran::QuorvelVantle::MetaGame::Instance()->StartQuickMatch(seed); }

Vantle::SceneObject* TileView(int x, int y) {
    using Veskaran::QuorvelVantle::MapController;
    if (!MapController::HasInstance()) return nullptr;
    const auto* view = MapController::Instance()->GetTileController(Veskaran::QuorvelEngine::Pos{x, y});
    return view ? &view->SceneObject() : nullptr;
}

}  // namespace Piloting::MatchHooks
