#pragma once

#include "common/core/Enum.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/creatures/stats/StatChangeInfo.h"

namespace Veskaran::QuorvelEngine {

// Stored in saved matches: values never change.
ENUM(CardCostType, int, None, Cost, Gain, ConsumeAll)

// What playing a card costs its player, or gives him. Status effects may change the amount for a hero.
struct CardCost {
    CardCostType Type = CardCostType::Cost;
    CreatureStatsType StatsType = CreatureStatsType::None;
    int Value = 0;

    // Never negative, but -1 for a cost of everything that is asked for without a hero.
    int CalculateForHero(const BaseHero* hero, const Card* card) const;
    // The amount as a change of the stat: negative for what is paid.
    int GetChangeToApply(const BaseHero* hero, const Card* card) const;
    // What a hero who casts with blood pays in Health because his Magic falls short; zero or less.
    int GetBloodcastCost(const BaseHero* hero, int changeValue) const;
    // What paying takes of the hero's Health: the blood, or what new Rot does to him.
    int GetHealthCost(const BaseHero* hero, const Card* card) const;
    // Whether the hero can pay for the card, beside the amount that he owes already.
    bool CanAfford(const BaseHero* hero, const Card* card, int owed = 0) const;

    struct Payment {
        StatChangeInfo StatPaidInfo;
        bool CardCostKilledUs;  // the caller then kills the player's creature
    };
    Payment Apply(BasePlayer* cardPlayer, Card* card) const;

private:
    bool IsPaidWithBlood(const BaseHero* hero) const;

    SAVED_RECORD(CardCost)
};

}  // namespace Veskaran::QuorvelEngine
