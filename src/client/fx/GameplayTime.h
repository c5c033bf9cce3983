#pragma once

#include "common/core/Time.h"
#include "common/messaging/Message.h"
#include "vantle/core/Routine.h"

namespace Veskaran::QuorvelVantle {

// The time in which the match is shown: the program's, run faster while the player fast-forwards through the
// turns of others. The match controller sets the pace; outside a match it is 1.
class GameplayTime {
public:
    struct Message {
        struct GameplayTimeScaleChanged
            : Common::IMessage<GameplayTimeScaleChanged, void(float gameplayTimeScale)> {};
    };

    static float Scale() { return _scale; }
    static void SetScale(float scale);
    static float GameplayDeltaTime() { return Time::DeltaTime() * _scale; }

    // co_await GameplayTime::WaitForSecondsExt(0.5f); For 0 or less it doesn't wait at all.
    static Vantle::Routine WaitForSecondsExt(float seconds);

private:
    inline static float _scale = 1;
};

}  // namespace Veskaran::QuorvelVantle
