#include "piloting/MatchHooks.h"

#include "piloting/Step.h"

namespace Piloting::MatchHooks {

void StartMatch(int) { throw StepFailure("The client can't start a match yet"); }

// The board has no views yet.
Vantle::SceneObject* TileView(int, int) { return nullptr; }

}  // namespace Piloting::MatchHooks
