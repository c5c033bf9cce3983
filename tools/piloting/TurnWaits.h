#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/messaging/MessageRegister.h"

namespace Piloting {

// How long the local player waits from the end of his turn until he may choose again, in game time. Fights
// and perils of his own aren't waits.
class TurnWaits {
public:
    TurnWaits();

    // After each frame. What a match that ends leaves open isn't counted.
    void Look(bool isMatchRunning);

    // In seconds. Counting begins anew.
    float TakeMedian();
    // The figures, and below them what the rules waited for most.
    std::string Describe() const;

private:
    void OnCompleteTurn(bool) { _isWaiting = true; }
    float Percentile(size_t percent) const;

    bool _isWaiting = false;
    int _frames = 0;  // of the wait that is running
    std::vector<float> _waits;
    std::map<std::string, int> _framesByHolder;
    Veskaran::Common::MessageRegister _messages;
};

}  // namespace Piloting
