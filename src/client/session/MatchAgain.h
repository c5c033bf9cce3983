#pragma once

#include <map>
#include <vector>

#include "data/GameDatabaseAssetId.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/PreGameConfig.h"

namespace Veskaran::QuorvelVantle {

// A match alone, as far as another can be like it: its kind, its house rules and its rivals.
class MatchAgain {
public:
    // Whether another match like the present one can follow it. Friends meet again in their room instead.
    static bool IsPossible();
    // The next match begins once the menus are there.
    static void Wish();
    static bool StartWished();

private:
    using AssetId = QuorvelEngine::GameDatabaseAssetId;

    void SetUpRules() const;

    QuorvelEngine::GameMode _mode = {};
    std::map<AssetId, AssetId> _options;  // by the rule's id
    std::vector<QuorvelEngine::PreGameConfig> _rivals;
};

}  // namespace Veskaran::QuorvelVantle
