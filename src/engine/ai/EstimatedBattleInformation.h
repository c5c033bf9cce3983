#pragma once

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// What a creature expects of a fight, told from its dice and stats without rolling any.
struct EstimatedBattleInformation {
    int SelfAttack = 0;
    int SelfHealth = 0;
    int SelfBlocks = 0;
    int OpponentAttack = 0;
    int OpponentHealth = 0;
    int OpponentBlocks = 0;

    static EstimatedBattleInformation Estimate(const Creature& self, const Creature& opponent);

    int DamageToSelf() const { return OpponentAttack - SelfBlocks; }
    int DamageToOpponent() const { return SelfAttack - OpponentBlocks; }
    bool EstimateWinBattle() const { return DamageToSelf() < DamageToOpponent(); }
    bool EstimateSurviveBattle() const { return DamageToSelf() < SelfHealth; }
    bool EstimateKill() const { return DamageToOpponent() >= OpponentHealth; }
};

}  // namespace Veskaran::QuorvelEngine
