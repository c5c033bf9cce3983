#include "client/hud/encounters/EncounterStats.h"

#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

void UICombatantStats::OnNotice(const Vantle::Notice& notice) {
    if (const auto* info = notice.Argument<BattleablePanelInfo>())
        SetCreatureStats(info->Creature->CreatureStats());
}

}  // namespace Veskaran::QuorvelVantle
