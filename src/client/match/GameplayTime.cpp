/*
 * Announces a new pace of gameplay time only when the value differs, and counts waits by its own
 * DeltaTime.
 */
#include "client/match/GameplayTime.h"

namespace Veskaran::QuorvelVantle {

void GameplayTime::SetScale(float scale) {
    if (scale == _scale) return;
    _scale = scale;
    Message::ScaleChanged::Send(scale, LogTag::GameplayVisualization);
}

Vantle::Routine GameplayTime::Seconds(float seconds) {
    // Zero or less ends without waiting for a frame.
    for (float elapsed = 0; elapsed < seconds; elapsed += DeltaTime()) co_await Vantle::NextFrame();
}

}  // namespace Veskaran::QuorvelVantle
