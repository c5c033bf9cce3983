#pragma once

#include <vector>

#include "engine/core/PreGameConfig.h"

namespace Veskaran::QuorvelVantle {

// What the player of this device has chosen before a match, as far as the room's master has told everybody. A
// changed game could make a rival weaker there, so each answer is false for what no honest master says, and
// changes nothing then.
class OwnChoice {
public:
    using PreGameConfig = QuorvelEngine::PreGameConfig;

    const PreGameConfig& Confirmed() const { return _confirmed; }

    void Wish(const PreGameConfig& choice) { _wishes.push_back(choice); }
    bool Grant(const PreGameConfig& choice);
    bool Refuse(const PreGameConfig& choice);  // which takes the hero only
    // When the time is up, whoever lacks something gets it.
    bool Complete(const PreGameConfig& choice);

private:
    std::vector<PreGameConfig> _wishes;
    PreGameConfig _confirmed;
};

}  // namespace Veskaran::QuorvelVantle
