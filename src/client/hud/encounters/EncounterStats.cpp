#include "client/hud/encounters/EncounterStats.h"

#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;

SAVED_MEMBERS_OF(UICombatantStats, UICreatureStats, CombatantType)

void UICombatantStats::OnNotice(const Vantle::Notice& notice) {
    if (notice.Argument<BattleablePanelInfo>())
        SetCreatureStats(
            BaseGame::Instance()->Combat()->GetCombatant(CombatantType)->RealCreature()->CreatureStats());
}

void UIPerilHeroStats::OnNotice(const Vantle::Notice& notice) {
    if (notice.Argument<BattleablePanelInfo>())
        SetCreatureStats(BaseGame::Instance()->ActivePerilChallenge()->Player()->Creature()->CreatureStats());
}

}  // namespace Veskaran::QuorvelVantle
