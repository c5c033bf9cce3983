#include "client/match/ReadingTime.h"

#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

float ReadingTime(float seconds) {
    constexpr float FirstReading = 2.2f;
    const bool isLesson =
        QuorvelEngine::BaseGame::HasInstance() && QuorvelEngine::BaseGame::Instance()->IsPrologue();
    return isLesson ? seconds * FirstReading : seconds;
}

}  // namespace Veskaran::QuorvelVantle
