#pragma once

#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// One fighter's side of a combat.
class CombatConfig {
public:
    CombatConfig(QuorvelEngine::CombatRole combatRole, QuorvelEngine::CombatantType combatantType,
                 QuorvelEngine::BaseCreature* opponent, bool ambushed);

    // Creates a fighter whose dice pool follows the creature's effects.
    static CombatConfig* CreateCombatConfig(QuorvelEngine::CombatRole combatRole,
                                            QuorvelEngine::CombatantType combatantType, bool isRollAuthority,
                                            QuorvelEngine::BaseCreature* creature,
                                            QuorvelEngine::BaseCreature* opponent, PhaseType phase,
                                            bool ambushed);

    // Creates a copied fighter, whose dice pool sends no messages.
    static CombatConfig* CreateSimCombatConfig(QuorvelEngine::CombatRole combatRole,
                                               QuorvelEngine::CombatantType combatantType,
                                               SimCreature* creature, QuorvelEngine::BaseCreature* opponent,
                                               PhaseType phase, bool ambushed);

    QuorvelEngine::CombatRole CombatRole() const { return _combatRole; }
    QuorvelEngine::CombatantType CombatantType() const { return _combatantType; }
    bool Ambushed() const { return _ambushed; }

    // The stat whose value is the number of dice; None until the pools are built.
    CreatureStatsType CombatStat() const { return _combatStat; }
    void SetCombatStat(CreatureStatsType combatStat) { _combatStat = combatStat; }

    QuorvelEngine::BaseCreature* Opponent() const { return _opponent; }
    Pos OpponentPos() const { return _opponentPos; }  // when the combat started

    QuorvelEngine::BaseDiceRollConfig* BaseDiceRollConfig() const { return _baseDiceRollConfig; }

    // The fighter; null once it has left the board.
    QuorvelEngine::BaseCreature* BaseCreature() const;
    QuorvelEngine::Creature* Creature() const;  // null for a copy too

private:
    QuorvelEngine::CombatRole _combatRole;
    QuorvelEngine::CombatantType _combatantType;
    CreatureStatsType _combatStat = CreatureStatsType::None;
    QuorvelEngine::BaseCreature* _opponent;
    Pos _opponentPos = Pos::InvalidPos;
    QuorvelEngine::BaseDiceRollConfig* _baseDiceRollConfig = nullptr;
    bool _ambushed;
};

}  // namespace Veskaran::QuorvelEngine
