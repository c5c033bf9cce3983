#pragma once

namespace Veskaran::QuorvelEngine {

class Creature;

// What a fight would begin with. Its own rules tell, tried out on copies; nothing in play changes.
struct CombatForecast {
    // With locked dice and those that they earn at once, as far as they are known: an item that is copied
    // when the fight begins may add more.
    int AttackerDice = 0, DefenderDice = 0;
    bool MayAttackerHaveMore = false, MayDefenderHaveMore = false;
    // Blows that land before any die is thrown, and what the defender has left after them.
    int FirstBlows = 0, HitsToKill = 0;
    bool MakesTraitor = false;

    static CombatForecast Of(Creature& attacker, Creature& defender);
};

}  // namespace Veskaran::QuorvelEngine
