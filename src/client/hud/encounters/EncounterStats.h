#pragma once

#include "client/hud/cards/counters/UICreatureStats.h"
#include "engine/combat/CombatEnums.h"

// The counters on the fighters' plates. They are filled when their panel is told whom it shows, and show the
// local hero too, whose own panel the encounter's screen covers.
namespace Veskaran::QuorvelVantle {

// The stats of one side of a fight.
class UICombatantStats : public UICreatureStats {
public:
    QuorvelEngine::CombatantType CombatantType = QuorvelEngine::CombatantType::PrimaryCombatant;

protected:
    void OnNotice(const Vantle::Notice& notice) override;

    SAVED_RECORD(UICombatantStats)
};

// The stats of the hero who faces a peril.
class UIPerilHeroStats : public UICreatureStats {
protected:
    void OnNotice(const Vantle::Notice& notice) override;
};

}  // namespace Veskaran::QuorvelVantle
