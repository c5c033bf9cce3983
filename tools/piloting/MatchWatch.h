#pragma once

#include <string>

#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelEngine {
class NetworkGameEvent;
class Player;
}

namespace Piloting {

// Follows the match from outside: whether it moves, and how it ends.
class MatchWatch {
public:
    MatchWatch();

    // After each frame.
    void Look();

    // On the board, and not being left.
    bool IsRunning() const;
    // Whether the last match that ran came to its end. One that is left doesn't.
    bool HasEnded() const { return _hasEnded; }
    // Of the last match that ended.
    Veskaran::QuorvelEngine::VictoryType Victory() const { return _victory; }
    // The turns that the local player has finished, in all matches.
    int LocalTurns() const { return _localTurns; }
    int FramesSinceLastEvent() const { return _framesSinceLastEvent; }
    // What the rules wait for.
    std::string DescribeStall() const;

private:
    void OnFinishedEvent(const Veskaran::QuorvelEngine::NetworkGameEvent*) { _framesSinceLastEvent = 0; }
    void OnEndTurn(Veskaran::QuorvelEngine::Player* player);

    Veskaran::QuorvelEngine::VictoryType _victory = Veskaran::QuorvelEngine::VictoryType::None;
    bool _hasEnded = false;
    int _localTurns = 0;
    int _framesSinceLastEvent = 0;
    Veskaran::Common::MessageRegister _messages;
};

}  // namespace Piloting
