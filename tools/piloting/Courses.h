#pragma once

#include <string>
#include <vector>

#include "common/messaging/MessageRegister.h"

namespace Veskaran::QuorvelEngine {
class NetworkGameEvent;
}

namespace Piloting {

// What the last two matches came to at the end of each turn. A die that is really thrown ends a course, since
// no seed decides where it comes to rest.
class Courses {
public:
    Courses();

    // After each frame.
    void Look(bool isMatchRunning);
    // Of how many turns both are known. Throws StepFailure where they differ.
    size_t Compare() const;

private:
    void OnFinishedEvent(const Veskaran::QuorvelEngine::NetworkGameEvent* event);

    bool _isMatchRunning = false, _hasThrown = false;
    std::vector<std::string> _last, _present;
    Veskaran::Common::MessageRegister _messages;
};

}  // namespace Piloting
