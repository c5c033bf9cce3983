#pragma once

#include <string>
#include <vector>

#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
class GameplayModifierAsset;
}

namespace Veskaran::QuorvelVantle {

// Tells the guest of a room which rules its host has set, whatever screen he is on. Whoever was ready was so
// for other rules, and is asked again.
class HostRules : public Vantle::SceneBehaviour {
public:
    // What the host changes from here on is told in a line of its own.
    void Forget();

protected:
    void OnWake() override;

private:
    void OnHostChangedRule(const QuorvelEngine::GameplayModifierAsset* rule);

    // Since the player was ready, until he answers.
    std::vector<const QuorvelEngine::GameplayModifierAsset*> _changed;
    std::string _line;
    bool _asksAgain = false;  // whether he is still ready
};

}  // namespace Veskaran::QuorvelVantle
