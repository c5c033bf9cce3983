#include "client/fx/GameplayTime.h"

namespace Veskaran::QuorvelVantle {

void GameplayTime::SetScale(float scale) {
    if (scale == _scale) return;
    _scale = scale;
    Message::GameplayTimeScaleChanged::Send(scale, LogTag::GameplayVisualization);
}

Vantle::Routine GameplayTime::WaitForSecondsExt(float seconds) {
    for (float elapsed = 0; elapsed < seconds; elapsed += GameplayDeltaTime()) co_await Vantle::NextFrame();
}

}  // namespace Veskaran::QuorvelVantle
