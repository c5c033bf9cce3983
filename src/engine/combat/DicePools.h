#pragma once

namespace Veskaran::QuorvelEngine {

class CombatConfig;
class Creature;
class PerilChallenge;

// Both fill the dice pools of an encounter, on every peer alike, from stats, Rot, effects and special
// statuses. The order counts: dice are taken only from those that are there already.
void BuildCombatDicePools(CombatConfig& primary, CombatConfig& secondary);
void BuildPerilDicePool(PerilChallenge& challenge);

// The dice that each would throw if one attacked the other now, as far as stats, Rot and effects tell.
struct ExpectedDice {
    int Attacker, Defender;

    static ExpectedDice Of(Creature& attacker, Creature& defender);
};

}  // namespace Veskaran::QuorvelEngine
