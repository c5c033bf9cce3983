#pragma once

#include "client/hud/cards/counters/UICreatureStats.h"

namespace Veskaran::QuorvelVantle {

// The counters on the plate of whoever faces a fight or a peril. They are filled when their panel is told
// whom it shows, and show the local hero too, whose own panel the encounter's screen covers.
class UICombatantStats : public UICreatureStats {
protected:
    void OnNotice(const Vantle::Notice& notice) override;
};

}  // namespace Veskaran::QuorvelVantle
