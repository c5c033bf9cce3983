/*
 * Subscribes to the swipe event on waking and writes the direction, start and velocity of a swipe
 * to the trace log.
 */
#include "client/spare/TestGestures.h"

#include "common/logging/Log.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

void TestGestures::OnWake() { InputController::Events::Swipe.Add(this, &TestGestures::OnSwipe); }

void TestGestures::OnSwipe(InputController::SwipeEvent& swipe) {
    Log::Trace("Swipe {0} from {1} at {2}", swipe.Direction, swipe.StartPos, swipe.Velocity);
}

}  // namespace Veskaran::QuorvelVantle
