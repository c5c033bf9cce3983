/*
 * Keeps one fighter's role, type, opponent and ambush flag as given to the constructor. The
 * factory and the creature getters return null, so callers have to handle a fighter without a
 * config or creature.
 */
#include "engine/cards/CombatConfig.h"

namespace Veskaran::QuorvelEngine {

// Stores the opponent as a pointer, not a copy, so it is valid only as long as that creature
// exists.
CombatConfig::CombatConfig(QuorvelEngine::CombatRole combatRole, QuorvelEngine::CombatantType combatantType,
                           QuorvelEngine::BaseCreature* opponent, bool ambushed)
    : _combatRole(combatRole), _combatantType(combatantType), _opponent(opponent), _ambushed(ambushed) {}

CombatConfig* CombatConfig::CreateCombatConfig(QuorvelEngine::CombatRole, QuorvelEngine::CombatantType, bool,
                                               QuorvelEngine::BaseCreature*, QuorvelEngine::BaseCreature*,
                                               PhaseType, bool) {
    return nullptr;
}
QuorvelEngine::BaseCreature* CombatConfig::BaseCreature() const { return nullptr; }
QuorvelEngine::Creature* CombatConfig::Creature() const { return nullptr; }

}  // namespace Veskaran::QuorvelEngine
