#include "client/match/ReadingTime.h"

#include "client/match/GameController.h"
#include "common/core/Time.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

float ReadingTime(float seconds) {
    constexpr float FirstReading = 2.2f;
    const bool isLesson =
        QuorvelEngine::BaseGame::HasInstance() && QuorvelEngine::BaseGame::Instance()->IsPrologue();
    return isLesson ? seconds * FirstReading : seconds;
}

float HurriedTime(float seconds) {
    constexpr float Haste = .5f;
    const bool isHurried =
        GameController::HasInstance() && GameController::Instance()->OffTurnGameplayTimeScaleSpedUp();
    return isHurried ? seconds * Haste : seconds;
}

void ReadingClock::Run(bool isCovered) {
    if (!isCovered)
        _seen += Time::DeltaTime(), _sinceCovered += Time::DeltaTime();
    else if (!HasBeenRead())
        _sinceCovered = 0;
}

}  // namespace Veskaran::QuorvelVantle
