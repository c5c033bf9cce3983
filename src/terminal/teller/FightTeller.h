#pragma once

#include <array>

#include "engine/Forward.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/Ids.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells fights with their dice and what decided them.
class FightTeller : Teller {
public:
    explicit FightTeller(Telling& telling);

private:
    // One side of the fight, and what its dice came to.
    struct Side {
        const Creature* Fighter = nullptr;
        std::array<int, int(DiceResolution::Poison) + 1> Dice{};
        int Burned = 0;

        int DiceCount() const;
        int Successes() const { return DiceCount() - Dice[size_t(DiceResolution::Miss)]; }
        // Dice in the pool from the given sources.
        int DiceFrom(std::initializer_list<DiceSource> sources) const;
        std::string Signs() const;
    };

    void OnTurnStart();
    void OnBowStrike(Creature* striker, Creature* target);
    void OnCannoneerShoot(Creature* cannoneer, Creature* target);
    void OnPreCombat(Creature* attacker, Creature* defender);
    void OnResolveDie(Creature* creature, InstanceId dieInstanceId, const SymbolResolutionData& die);
    void OnResolveLockedDice(DiceRollConfig* config, DiceSource source,
                             const std::vector<SymbolResolutionData>& dice);
    void AddDie(const Creature* creature, const SymbolResolutionData& die);
    void OnActivatedSquire(Creature* savedCreature, Card* squireCard);
    void OnResult(CombatResult* result);
    // "attacks a Bane at Duckpond"
    std::string Attack();
    // "and drives him off"
    std::string Outcome(CombatResult::Result attackerResult) const;
    void TellReason(const Side& winner, const Side& loser);

    Side _attacker;
    Side _defender;
    std::pair<const Creature*, const Creature*> _lastFighters;  // in this turn
    std::string _rescue;                                        // by a follower who took the blow
};

}  // namespace Veskaran::QuorvelEngine
