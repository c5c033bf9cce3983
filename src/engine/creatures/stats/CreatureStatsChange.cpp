/*
 * Resolves the stats objects held in a change report to the creatures that own them, and puts the
 * report into text.
 */
#include "engine/creatures/stats/CreatureStatsChange.h"

#include "common/text/Format.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"

namespace Veskaran::QuorvelEngine {

BaseCreature* CreatureStatsChange::AffectedBaseCreature() const { return _affected->BaseCreature(); }

// Null when the affected creature isn't a Creature, since the cast of the pointer then fails.
Creature* CreatureStatsChange::AffectedCreature() const {
    return dynamic_cast<Creature*>(AffectedBaseCreature());
}

BaseCreature* CreatureStatsChange::EffecterBaseCreature() const {
    return _cause.Effecter ? _cause.Effecter->BaseCreature() : nullptr;
}

Creature* CreatureStatsChange::EffecterCreature() const {
    return dynamic_cast<Creature*>(EffecterBaseCreature());
}

// False when there is no game instance or no local player.
bool CreatureStatsChange::AffectsLocalPlayer() const {
    const Player* localPlayer = BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    return localPlayer && localPlayer->Creature() == AffectedBaseCreature();
}

// The value after "now" is read when the text is made, not when the change happened.
std::string CreatureStatsChange::ToString() const {
    return Common::Format("[StatsChange: {0}: creature:{1} mod:{2} now:{3}]", Type(), AffectedCreature(),
                          Change(), _affected->GetStat(Type()));
}

}  // namespace Veskaran::QuorvelEngine
