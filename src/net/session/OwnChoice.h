#pragma once

#include <vector>

#include "engine/core/PreGameConfig.h"

namespace Veskaran::QuorvelVantle {

// The choice of this device's player before a match, as far as the room's master has told everybody. A
// changed game could make a rival weaker there, so each answer is false for what no honest master says, and
// changes nothing then.
class OwnChoice {
public:
    using PreGameConfig = QuorvelEngine::PreGameConfig;

    // The facts that this device knows by itself when the master speaks.
    struct Situation {
        std::vector<QuorvelEngine::GameDatabaseAssetId> HeroesOfOthers;
        bool IsTimeUp = false;  // by the master's clock, however late his word may come
    };

    void Wish(const PreGameConfig& choice);
    bool Grant(const PreGameConfig& choice, const Situation& situation);
    // A refusal takes the hero only, and only if somebody else has the one that was wished for.
    bool Refuse(const PreGameConfig& choice, const Situation& situation);
    // When the time is up, whoever lacks something gets it.
    bool Complete(const PreGameConfig& choice, const Situation& situation);
    // The master's last word repeats what he has said.
    bool IsConfirmed(const PreGameConfig& choice) const;
    // Whether the master has left a wish without an answer for longer than any line is silent.
    bool IsIgnored() const;

private:
    struct Request {
        PreGameConfig Choice;
        double Since;
    };

    std::vector<Request> _wishes;
    PreGameConfig _confirmed;
};

}  // namespace Veskaran::QuorvelVantle
