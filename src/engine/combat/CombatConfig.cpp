/*
 * Builds one fighter's side of a combat in two steps: the config is made first, then the dice roll
 * config, which gets a pointer back to it. The fighter isn't kept in the config itself but read
 * through the dice roll config, so that link must be set before anyone asks for the creature. Real
 * fighters are allocated from the game's objects, simulated ones from those of the copied
 * creature.
 */
#include "engine/combat/CombatConfig.h"

#include "engine/ai/simulation/SimCreature.h"
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

// The opponent's tile is copied here and not followed afterwards. Without an opponent it is
// InvalidPos.
CombatConfig::CombatConfig(QuorvelEngine::CombatRole combatRole, QuorvelEngine::CombatantType combatantType,
                           QuorvelEngine::BaseCreature* opponent, bool ambushed)
    : _combatRole(combatRole),
      _combatantType(combatantType),
      _opponent(opponent),
      _opponentPos(opponent ? opponent->MapPos() : Pos::InvalidPos),
      _ambushed(ambushed) {}

CombatConfig* CombatConfig::CreateCombatConfig(QuorvelEngine::CombatRole combatRole,
                                               QuorvelEngine::CombatantType combatantType,
                                               bool isRollAuthority, QuorvelEngine::BaseCreature* creature,
                                               QuorvelEngine::BaseCreature* opponent, PhaseType phase,
                                               bool ambushed) {
    auto* config =
        BaseGame::Instance()->Objects().New<CombatConfig>(combatRole, combatantType, opponent, ambushed);
    // The config is handed over while its own _baseDiceRollConfig is still null, so nothing run by
    // this call may ask it for BaseCreature(), which would follow that null pointer.
    config->_baseDiceRollConfig =
        DiceRollConfig::CreateCombatDiceConfig(creature, config, phase, isRollAuthority);
    return config;
}

CombatConfig* CombatConfig::CreateSimCombatConfig(QuorvelEngine::CombatRole combatRole,
                                                  QuorvelEngine::CombatantType combatantType,
                                                  SimCreature* creature,
                                                  QuorvelEngine::BaseCreature* opponent, PhaseType phase,
                                                  bool ambushed) {
    auto* config = creature->Objects().New<CombatConfig>(combatRole, combatantType, opponent, ambushed);
    config->_baseDiceRollConfig = creature->Objects().New<SimDiceRollConfig>(creature, config, phase);
    return config;
}

QuorvelEngine::BaseCreature* CombatConfig::BaseCreature() const {
    return _baseDiceRollConfig->BaseCreature();
}

QuorvelEngine::Creature* CombatConfig::Creature() const {
    // Tested for null before IsSim, as the fighter may have left the board.
    QuorvelEngine::BaseCreature* fighter = BaseCreature();
    return fighter && !fighter->IsSim() ? fighter->RealCreature() : nullptr;
}

}  // namespace Veskaran::QuorvelEngine
