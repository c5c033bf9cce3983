#pragma once

#include "client/hud/cards/counters/UICreatureStats.h"
#include "engine/cards/CardEnums.h"

namespace Veskaran::QuorvelVantle {

// The stats of one side of a fight, unless that is the local player's.
class UICombatantStats : public UICreatureStats {
public:
    QuorvelEngine::CombatantType CombatantType = QuorvelEngine::CombatantType::PrimaryCombatant;

protected:
    void OnWake() override;

private:
    void OnInteractiveCombatStart();

    SAVED_RECORD(UICombatantStats)
};

// The stats of a hero who faces a peril, unless that is the local player's.
class UIPerilHeroStats : public UICreatureStats {
protected:
    void OnWake() override;

private:
    void OnInteractivePerilChallengeStart();
};

}  // namespace Veskaran::QuorvelVantle
