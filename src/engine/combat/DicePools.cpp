/*
 * Fills the dice pools of a combat or a peril by sorting a creature's active effects into lists by
 * what they do to dice, then applying the lists in a fixed order. In a combat both fighters pass
 * each early stage together, because sorting the effects of one reads the combat stat chosen for
 * the other. Dice are added before reductions and penalties take some away, and special statuses
 * act last. A peril follows the same pattern for one creature and ends with the peril's own
 * effects. The effects make the changes themselves, through the BaseDiceRollConfig that is handed
 * to them.
 */
#include "engine/combat/DicePools.h"

#include <array>
#include <optional>
#include <vector>

#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"

namespace Veskaran::QuorvelEngine {
namespace {

using EffectList = std::vector<StatusEffect*>;

// A creature's effects by what they do to dice, in the order in which they are applied.
struct EffectLists {
    // In a combat this list starts as the one that SetCombatStat returns, and sorting adds to its
    // end.
    EffectList StatChanging;
    EffectList DiceAdding;
    EffectList DiceReducing;
    EffectList Detrimental;
    // These act on the opponent's pool, not on that of the creature that has them. Only combats
    // fill this list.
    EffectList EnemyPenalty;
    EffectList AutoMatching;
};

// The source is the side to which a change is put down. It need not be the side that owns the
// dice, as with a penalty on the opponent.
void ApplyEffects(const EffectList& effects, BaseDiceRollConfig* dice, CreatureStatsType stat,
                  CombatantType source) {
    for (StatusEffect* effect : effects) effect->BeginApplyToDiceConfig(dice, stat, source);
}

std::optional<DiceSource> DiceSourceOf(CreatureStatsType stat) {
    switch (stat) {
        case CreatureStatsType::Fight: return DiceSource::Fight;
        case CreatureStatsType::Wits: return DiceSource::Wits;
        case CreatureStatsType::Spirit: return DiceSource::Spirit;
        default: return std::nullopt;
    }
}

// A stat without a dice source of its own adds nothing, since DiceSourceOf gives no value for it.
void AddStatDice(BaseDiceRollConfig* dice, CreatureStatsType stat, CombatantType combatant) {
    if (const std::optional<DiceSource> source = DiceSourceOf(stat))
        dice->AddDice(*source, combatant, dice->BaseCreature()->BaseCreatureStats()->GetStat(stat));
}

// Needs a hero with a StreetQueen whose bonus is not zero, and a day or night bonus that is
// active. If one of these is missing the answer is false, so a creature without a hero needs no
// test by the caller.
bool IsClanBonusStrengthened(const BaseCreature* creature) {
    StatusEffect* clanBonus = creature->DayNightBonusStatusEffect();
    const StreetQueen* streetQueen = creature->BaseHero() ? creature->BaseHero()->StreetQueen() : nullptr;
    return streetQueen && streetQueen->ClanAffinityBonus() != 0 && clanBonus && clanBonus->IsActive();
}

bool HasScarcastingBonus(const BaseCreature* creature) {
    const Scarcasting* scarcasting = creature->BaseHero() ? creature->BaseHero()->Scarcasting() : nullptr;
    return scarcasting && scarcasting->CurrentFightBonus() != 0;
}

// The effect must have a dice buff, which both callers test first. An ExtraDiceCount of -2 goes to
// DiceReducing; 2, but also 0, goes to DiceAdding.
EffectList& ListOfDiceBuff(EffectLists& lists, const StatusEffect& effect) {
    return effect.DiceBuff()->ExtraDiceCount < 0 ? lists.DiceReducing : lists.DiceAdding;
}

// Combats.

// The list for an effect of the fighter; null for effects that leave the dice alone.
EffectList* FindCombatList(EffectLists& lists, StatusEffect& effect, const CombatConfig& fighter) {
    // The first test that fits decides, so an effect lands in one list at most, and moving a test
    // can change when an effect acts. The opponent's stat must have been chosen by now, because
    // penalties are judged against it.
    const CreatureStatsType combatStat = fighter.CombatStat();
    const CreatureStatsType opponentStat = fighter.Opponent()->CurrentCombatConfig()->CombatStat();
    if (effect.IsProvidingSpecialStatus(SpecialStatusType::Scarcasting))
        return combatStat == CreatureStatsType::Fight && HasScarcastingBonus(fighter.BaseCreature())
                   ? &lists.StatChanging
                   : nullptr;
    if (effect.IsProvidingSpecialStatus(SpecialStatusType::StreetQueen))
        return IsClanBonusStrengthened(fighter.BaseCreature()) ? &lists.StatChanging : nullptr;
    if (effect.Type() == PersistentEffectType::CharacterStats) {
        // Only the stat that is fought with counts. A change of -1 goes to Detrimental and one of
        // 1 to DiceAdding, but a World effect joins StatChanging whatever its sign. A change of 0
        // ends the search, so the tests below are not reached by this type.
        const int change = effect.GetSelfStatChange(combatStat);
        if (change == 0) return nullptr;
        if (HasAny(effect.Context(), StatusEffectContext::World)) return &lists.StatChanging;
        return change < 0 ? &lists.Detrimental : &lists.DiceAdding;
    }
    if (effect.GetEnemyStatChange(opponentStat) != 0) return &lists.EnemyPenalty;
    if (effect.DoesHaveDiceBuff())
        return effect.Type() == PersistentEffectType::EnemyPenalty ? &lists.EnemyPenalty
                                                                   : &ListOfDiceBuff(lists, effect);
    if (effect.Type() == PersistentEffectType::StatTickEffect &&
        effect.StatTickEffectType() == StatTickPersistentEffectType::KilledCombatOpponentEffect)
        return &lists.Detrimental;
    // A ChangeCombatStat effect does not get in through its combat context, but it still does if
    // it grants CopyItem.
    const bool actsInCombat = effect.Type() != PersistentEffectType::ChangeCombatStat &&
                              HasAny(effect.Context(), StatusEffectContext::Combat);
    return actsInCombat || effect.DoesGrantSimplePersistentEffect(SimplePersistentEffectType::CopyItem)
               ? &lists.DiceAdding
               : nullptr;
}

// One side of a combat while its pool is built.
struct FighterPool {
    explicit FighterPool(CombatConfig& fighter) : Fighter(fighter) {}

    // Must stay the first member: the initializers below read it, and members are initialized in
    // the order of their declaration.
    CombatConfig& Fighter;
    BaseCreature* Creature = Fighter.BaseCreature();
    BaseDiceRollConfig* Dice = Fighter.BaseDiceRollConfig();
    CombatantType Type = Fighter.CombatantType();
    EffectLists Effects;

    // This replaces the whole list, so it has to run before SortEffects, whose entries would
    // otherwise be lost.
    void ChooseCombatStat() { Effects.StatChanging = Creature->SetCombatStat(Fighter.Opponent()); }

    void SortEffects() {
        const BaseCreatureStatusEffectManager* manager = Creature->BaseCreatureStatusEffectManager();
        for (StatusEffect* effect : manager->StatusEffects()) {
            SortEffect(effect);
            // An effect that is copied from the opponent acts with the effect that copies.
            if (effect->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::CopyItem))
                for (StatusEffect* copied : manager->CopiedCombatStatusEffects()) SortEffect(copied);
        }
    }
    // Copied effects pass the same tests as the fighter's own, and are judged by the stat of the
    // fighter who copies.
    void SortEffect(StatusEffect* effect) {
        if (!effect->IsRelevantInCombat() || !effect->IsActive()) return;
        if (EffectList* list = FindCombatList(Effects, *effect, Fighter)) list->push_back(effect);
    }

    void AddExplodePool() {
        if (!Fighter.Ambushed())
            Dice->AddExplodeDice(DiceSource::BaseExplodePool, Type, Creature->BaseExplodePool());
    }

    void AddDice() {
        AddStatDice(Dice, Fighter.CombatStat(), Type);
        Apply(Effects.StatChanging);
    }

    void Apply(const EffectList& effects) { ApplyTo(*this, effects); }
    // The dice and the stat are those of the target, while the source stays this fighter. A
    // penalty from the primary thus acts on the stat with which the secondary fights, and counts
    // as coming from the primary.
    void ApplyTo(const FighterPool& target, const EffectList& effects) {
        ApplyEffects(effects, target.Dice, target.Fighter.CombatStat(), Type);
    }

    void ApplySpecialStatuses() {
        for (SpecialStatus* status : Creature->BaseSpecialStatusManager()->SpecialStatuses())
            if (status->IsRelevantInCombat() && status->IsActive())
                status->BeginApplyToDiceConfig(Dice, Type);
    }
};

// Rot gives dice only if both fighters have at least 1 and the values differ. With 3 against 1 the
// first fighter gets them; with 2 against 2, or 4 against 0, nobody does.
void AddRotDice(const FighterPool& primary, const FighterPool& secondary) {
    const int primaryRot = primary.Creature->BaseCreatureStats()->Rot();
    const int secondaryRot = secondary.Creature->BaseCreatureStats()->Rot();
    if (primaryRot < 1 || secondaryRot < 1 || primaryRot == secondaryRot) return;
    const FighterPool& moreRotten = primaryRot > secondaryRot ? primary : secondary;
    // The values are passed as primary and secondary whichever is higher, so the pool and the type
    // alone tell who gains.
    moreRotten.Dice->AddRotDice(moreRotten.Type, primaryRot, secondaryRot);
}

// Perils.

EffectList* FindPerilList(EffectLists& lists, StatusEffect& effect, const BaseCreature* creature,
                          CreatureStatsType perilStat) {
    if (effect.IsProvidingSpecialStatus(SpecialStatusType::StreetQueen))
        return IsClanBonusStrengthened(creature) ? &lists.StatChanging : nullptr;
    // Unlike in a combat, a change of 0 does not end the search: the effect can still qualify
    // through a dice buff, auto matching or its context.
    if (const int change = effect.GetSelfStatChange(perilStat); change != 0) {
        if (HasAny(effect.Context(), StatusEffectContext::World)) return &lists.StatChanging;
        return change < 0 ? &lists.Detrimental : &lists.DiceAdding;
    }
    // The dice buff is tested first, so an effect that also matches perils is applied for its dice
    // only.
    if (effect.DoesHaveDiceBuff()) return &ListOfDiceBuff(lists, effect);
    if (effect.GetAutoMatchPerilCount() > 0) return &lists.AutoMatching;
    return HasAny(effect.Context(), StatusEffectContext::Perils) ? &lists.DiceAdding : nullptr;
}

// Dice that a penalty takes from the hero are put down to the other side.
void ApplyPerilEffects(const EffectList& effects, BaseDiceRollConfig* dice, CreatureStatsType perilStat) {
    for (StatusEffect* effect : effects)
        effect->BeginApplyToDiceConfig(dice, perilStat,
                                       effect->Type() == PersistentEffectType::EnemyPenalty
                                           ? CombatantType::SecondaryCombatant
                                           : CombatantType::PrimaryCombatant);
}

}  // namespace

void BuildCombatDicePools(CombatConfig& primaryFighter, CombatConfig& secondaryFighter) {
    FighterPool primary(primaryFighter), secondary(secondaryFighter);
    const std::array pools{&primary, &secondary};
    // Statuses are refreshed before anything else because sorting keeps only the effects that are
    // active at that moment.
    for (FighterPool* pool : pools) pool->Creature->StatusEffectManager()->UpdateStatuses();
    for (FighterPool* pool : pools) pool->ChooseCombatStat();
    for (FighterPool* pool : pools) pool->SortEffects();
    if (BaseGame::Instance()->ExplodePoolEnabled())
        for (FighterPool* pool : pools) pool->AddExplodePool();
    for (FighterPool* pool : pools) pool->AddDice();
    AddRotDice(primary, secondary);
    // Both pools get their extra dice before penalties cross over. Take a pool of 2 dice, an
    // effect that adds 2 and a penalty of 3: in this order 1 die is left, while a penalty applied
    // first would find only 2 to take and leave 2 in the end.
    for (FighterPool* pool : pools) {
        pool->Apply(pool->Effects.DiceAdding);
        pool->Apply(pool->Effects.DiceReducing);
    }
    primary.Apply(primary.Effects.Detrimental);
    primary.ApplyTo(secondary, primary.Effects.EnemyPenalty);
    secondary.Apply(secondary.Effects.Detrimental);
    secondary.ApplyTo(primary, secondary.Effects.EnemyPenalty);
    for (FighterPool* pool : pools) pool->ApplySpecialStatuses();
}

void BuildPerilDicePool(PerilChallenge& challenge, BaseDiceRollConfig* dice) {
    const BaseCreature* creature = dice->BaseCreature();
    const CreatureStatsType perilStat = challenge.Peril()->CharacterStatsType();
    creature->StatusEffectManager()->UpdateStatuses();
    EffectLists lists;
    for (StatusEffect* effect : creature->BaseCreatureStatusEffectManager()->StatusEffects())
        if (effect->IsRelevantInPerils() && effect->IsActive())
            if (EffectList* list = FindPerilList(lists, *effect, creature, perilStat))
                list->push_back(effect);

    if (BaseGame::Instance()->ExplodePoolEnabled())
        dice->AddExplodeDice(DiceSource::BaseExplodePool, CombatantType::PrimaryCombatant,
                             creature->BaseExplodePool());
    // A peril on Fight gets no dice from the stat itself, though effects are still applied for
    // that stat.
    if (perilStat != CreatureStatsType::Fight) AddStatDice(dice, perilStat, CombatantType::PrimaryCombatant);
    ApplyPerilEffects(lists.StatChanging, dice, perilStat);
    for (StatusEffect* effect : lists.AutoMatching) effect->BeginAutoMatchPerils(dice, &challenge);
    ApplyPerilEffects(lists.DiceAdding, dice, perilStat);
    ApplyPerilEffects(lists.DiceReducing, dice, perilStat);
    ApplyPerilEffects(lists.Detrimental, dice, perilStat);
    // The peril's own effects are not sorted, nor tested for relevance or activity as the
    // creature's are. They come last, when the pool holds all the dice they could take.
    ApplyPerilEffects(challenge.Peril()->StatusEffectManager()->StatusEffects().Snapshot(), dice, perilStat);
}

}  // namespace Veskaran::QuorvelEngine
