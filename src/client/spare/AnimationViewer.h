#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "data/GameDatabaseAssetId.h"

namespace Veskaran::QuorvelVantle {

// The settings of a fight whose animation a developer wants to see.
class AnimationViewer : public Common::SceneBehaviourSingleton<AnimationViewer> {
public:
    bool StartCombat = false;
    bool CompleteCombat = false;
    bool DoReset = false;
    QuorvelEngine::GameDatabaseAssetId AttackerAsset;
    int AttackerDamage = 1;
    bool AttackerShieldBreaker = false;
    QuorvelEngine::GameDatabaseAssetId DefenderAsset;
    int DefenderDamage = 1;
    bool DefenderShieldBreaker = false;

    SAVED_RECORD(AnimationViewer)
};

}  // namespace Veskaran::QuorvelVantle
