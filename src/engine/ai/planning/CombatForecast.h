#pragma once

#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// The dice, blows and chances of a fight. The rules work them out on copies, so nothing in play changes.
struct CombatForecast {
    struct Side {
        // With locked dice and those that they earn at once, as far as they are known: an item that is copied
        // when the fight begins may add more.
        int Dice = 0;
        bool MayHaveMore = false;
        // Dice from the stat that the fighter uses, and from more Rot than the opponent's. The rest comes
        // from cards and powers.
        CreatureStatsType Stat = CreatureStatsType::Fight;
        int FromStat = 0, FromRot = 0;
        int CardsToBurn = 0;
        const Card* Squire = nullptr;  // dies in place of the fighter
    };

    Side Attacker, Defender;
    // Blows that land before any die is thrown, and what the defender has left after them.
    int FirstBlows = 0, HitsToKill = 0;
    bool IsCornered = false;  // the defender has nowhere to flee, so a defeat is his death
    // The attacker's chances by dice alone: nobody burns a card. In some fights both die. Whoever wins, but
    // doesn't survive the step onto the defender's tile, dies as well.
    double ChanceToKillAndLive = 0, ChanceToDriveBack = 0, ChanceToDie = 0;
    // And to live, if the attacker burns those of his cards that serve him best.
    double ChanceToKillByCards = 0;
    double ChanceToDieByCards =
        0;  // at worst: each card that the defender can burn hits, and brings another die
    // By an attacker who lives, on average: if nobody burns a card, and at worst.
    double HealthLost = 0, HealthLostByCards = 0;
    bool MakesTraitor = false;
    // What a kill brings the attacker, with the bounty. A guard's death costs him Prestige.
    int PrestigeForKill = 0, GoldForKill = 0;

    static CombatForecast Of(Creature& attacker, Creature& defender);
};

}  // namespace Veskaran::QuorvelEngine
