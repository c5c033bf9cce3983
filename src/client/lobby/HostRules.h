#pragma once

#include <string>
#include <utility>
#include <vector>

#include "assets/Forward.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Tells the guest of a room which rules its host has set, whatever screen he is on. Whoever was ready was so
// for other rules, and is asked again.
class HostRules : public Vantle::SceneBehaviour {
public:
    // Forgets the line that has told of the last changes, so that the next ones begin a new one.
    void Forget();

protected:
    void OnWake() override;

private:
    using Rule = QuorvelEngine::GameplayModifierAsset;
    using Option = QuorvelEngine::GameplayModifierOptionAsset;
    void OnHostChangedRule(const Rule* rule, const Option* before);
    // The rules that differ from before, in words.
    std::string Changes() const;

    // The rules that the host has changed since the player was ready, with their options before that.
    std::vector<std::pair<const Rule*, const Option*>> _before;
    std::string _line;
    bool _asksAgain = false;  // whether he is still ready
};

}  // namespace Veskaran::QuorvelVantle
