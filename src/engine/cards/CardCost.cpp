/*
 * Works out what a card costs a hero, whether he can pay, and carries out the payment. The amount
 * comes from CalculateForHero, after status effects; GetChangeToApply gives it a sign, and the
 * blood and health costs are derived from that signed change. Apply uses the same steps, so what
 * is shown and what is paid agree as long as the stats stay the same.
 */
#include "engine/cards/CardCost.h"

#include <algorithm>

#include "engine/core/players/BasePlayer.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/RotStatuses.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(CardCost, Type, StatsType, Value)

int CardCost::CalculateForHero(const BaseHero* hero, const Card* card) const {
    if (!hero) return Type == CardCostType::ConsumeAll ? -1 : std::max(Value, 0);
    const BaseCreature* creature = hero->BaseCreature();
    // A cost of everything starts from what the hero has now, so it must be read before the stat
    // is changed.
    int cost = Type == CardCostType::ConsumeAll ? creature->BaseCreatureStats()->GetStat(StatsType) : Value;
    creature->BaseCreatureStatusEffectManager()->ChangeCardCost(cost, card);
    // Clamped after the status effects, so a discount of 3 on a cost of 2 makes the card free
    // instead of paying the hero.
    return std::max(cost, 0);
}

int CardCost::GetChangeToApply(const BaseHero* hero, const Card* card) const {
    const int cost = CalculateForHero(hero, card);
    return Type == CardCostType::Cost || Type == CardCostType::ConsumeAll ? -cost : cost;
}

bool CardCost::IsPaidWithBlood(const BaseHero* hero) const {
    return hero && StatsType == CreatureStatsType::Magic &&
           hero->BaseCreature()->StatusEffectManager()->DoesGrantSimplePersistentEffect(
               SimplePersistentEffectType::BloodCasting);
}

int CardCost::GetBloodcastCost(const BaseHero* hero, int changeValue) const {
    // With 2 Magic, a change of -5 gives -3, which is owed in Health. With 6 Magic it gives 1, and
    // no blood is due.
    return IsPaidWithBlood(hero) ? changeValue + hero->BaseCreature()->BaseCreatureStats()->Magic() : 0;
}

int CardCost::GetHealthCost(const BaseHero* hero, const Card* card) const {
    const int change = GetChangeToApply(hero, card);
    if (StatsType == CreatureStatsType::Rot) return HealthForRot(*hero->BaseCreature(), change);
    return std::max(0, -GetBloodcastCost(hero, change));
}

bool CardCost::CanAfford(const BaseHero* hero, const Card* card, int owed) const {
    if (Type == CardCostType::Gain) return true;
    if (!hero) return false;
    const BaseCreatureStats* stats = hero->BaseCreature()->BaseCreatureStats();
    const int blood = IsPaidWithBlood(hero) ? stats->Health() : 0;
    // A bloodcaster with 2 Magic and 4 Health who owes 1 can pay a cost of 5, but not one of 6.
    return stats->GetStat(StatsType) + blood >= owed + CalculateForHero(hero, card);
}

CardCost::Payment CardCost::Apply(BasePlayer* cardPlayer, Card* card) const {
    if (StatsType == CreatureStatsType::None) return {};  // the card is free
    const BaseHero* hero = cardPlayer->BaseHero();
    BaseCreatureStats* stats = cardPlayer->BaseCreature()->BaseCreatureStats();

    const int unclamped = GetChangeToApply(hero, card);
    // A hero with 2 Prestige who should pay 3 pays 2; the payment info keeps the -3 as well.
    const int change =
        StatsType == CreatureStatsType::Prestige ? std::max(unclamped, -stats->Prestige()) : unclamped;

    const bool wasAlive = !stats->IsDead();
    // Must come before the stat itself is changed, because the share of blood depends on the Magic
    // still there.
    const int blood = GetBloodcastCost(hero, change);
    if (blood < 0)
        stats->ChangeStatRelative(CreatureStatsType::Health, blood,
                                  {.HealthSource = CreatureHealthChangeSource::Card,
                                   .ResourceSource = CreatureResourceChangeSource::Spent,
                                   .Effecter = stats,
                                   .Card = card,
                                   .TriggersDeath = false});
    // A creature that was dead before the payment isn't reported as killed by it.
    const bool killed = wasAlive && stats->IsDead();
    stats->ChangeStatRelative(
        StatsType, change,
        {.ResourceSource = CreatureResourceChangeSource::Spent, .Effecter = stats, .Card = card});
    return {{StatsType, change, unclamped}, killed};
}

}  // namespace Veskaran::QuorvelEngine
