#include "piloting/MatchHooks.h"

#include "client/hub/MetaGame.h"

namespace Piloting::MatchHooks {

void StartMatch(int seed) { Veskaran::QuorvelVantle::MetaGame::Instance()->StartQuickMatch(seed); }

// The board has no views yet.
Vantle::SceneObject* TileView(int, int) { return nullptr; }

}  // namespace Piloting::MatchHooks
