/*
 * Turns a strategy, stat, status or dice result into the number that says how much it matters to
 * one hero's computer player. Each lookup searches a constant table for the field that belongs to
 * the key and hands that field to Weigh, which multiplies the hero's value by the one in the base
 * set of the game's configuration. A key without a row comes out as 0, so it has no influence at
 * all. The chances of the decks go another way: they are scaled against each other within the
 * hero's own set. Nothing is changed or cached here, but the weighted lookups need a running game
 * for the base set.
 */
#include "engine/ai/NewAIConfig.h"

#include "engine/cards/CardType.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"

namespace Veskaran::QuorvelEngine {

using Config = NewAIConfig;

// Names the struct's own data fields in the order of their declaration. A new weight has to be
// entered here too, besides its row in a table below.
SAVED_MEMBERS(NewAIConfig, MetaPrestigeWeight, MetaCombatWeight, MetaSpiritStoneWeight, MetaRotWeight,
              _drawItemChance, _drawSpellChance, _drawTrickeryChance, FightWeight, HealthWeight, BodyWeight,
              WitsWeight, SpiritWeight, MagicWeight, RotWeight, GoldWeight, SpiritStonesWeight,
              PrestigeWeight, RefillActionPointsWeight, ActionPointsWeight, OneTimeActionPointsWeight,
              StealthWeight, EvadeWeight, ScoutWeight, InfectedWeight, CorruptedWeight, HigherGroundWeight,
              BountyWeight, PoisonedWeight, ScarcastingWeight, QuestVisionWeight, ExtraLockedSwordWeight,
              ExtraLockedShieldWeight, ExtraLockedSunWeight, ExtraLockedMoonWeight, ExtraLockedWyldWeight,
              ExtraLockedRotWeight, ExtraLockedPierceWeight, ExtraLockedReflectWeight,
              ExtraLockedPoisonWeight, _limitedRollPierceWeight, _limitedBurnPierceWeight,
              _limitedRollReflectWeight, _limitedBurnReflectWeight, _extraDiceCountWeight,
              _explodingSymbolCountWeight, _nonExplodingSymbolCountWeight, _limitedExplodesCountWeight,
              _cardsInHandWeight, _equippedCardsWeight, _settlementCountWeight, _metaGoalDistanceWeight,
              _stealthActiveAndNotBrokenWeight)

namespace {

// The weight that belongs to each value of an enumeration.
template <class Key>
struct KeyedWeight {
    // The row holds a pointer to the member, not a value, so that the same row can be applied to
    // the hero's set and to the base set.
    Key Of;
    float Config::*Weight;
};

// A victory type that is missing here gives its strategy a weight of 0, not the neutral 1.
constexpr KeyedWeight<VictoryType> StrategyWeights[] = {
    {VictoryType::DefeatKing, &Config::MetaCombatWeight},
    {VictoryType::BanishKing, &Config::MetaSpiritStoneWeight},
    {VictoryType::Prestige, &Config::MetaPrestigeWeight},
    {VictoryType::Rot, &Config::MetaRotWeight}};

// The rows may stand in any order, since they are searched by key and not indexed by the value of
// the enumeration.
constexpr KeyedWeight<CreatureStatsType> StatWeights[] = {
    {CreatureStatsType::Fight, &Config::FightWeight},
    {CreatureStatsType::Health, &Config::HealthWeight},
    {CreatureStatsType::Body, &Config::BodyWeight},
    {CreatureStatsType::Wits, &Config::WitsWeight},
    {CreatureStatsType::Spirit, &Config::SpiritWeight},
    {CreatureStatsType::Magic, &Config::MagicWeight},
    {CreatureStatsType::Rot, &Config::RotWeight},
    {CreatureStatsType::Gold, &Config::GoldWeight},
    {CreatureStatsType::SpiritStones, &Config::SpiritStonesWeight},
    {CreatureStatsType::Prestige, &Config::PrestigeWeight},
    {CreatureStatsType::RefillActionPoints, &Config::RefillActionPointsWeight},
    {CreatureStatsType::ActionPoints, &Config::ActionPointsWeight},
    {CreatureStatsType::OneTimeActionPoints, &Config::OneTimeActionPointsWeight}};

// Only statuses with a row can sway the player; a new one counts 0 until it has a field and a row.
constexpr KeyedWeight<SpecialStatusType> StatusWeights[] = {
    {SpecialStatusType::Stealth, &Config::StealthWeight},
    {SpecialStatusType::Evade, &Config::EvadeWeight},
    {SpecialStatusType::Scout, &Config::ScoutWeight},
    {SpecialStatusType::Infected, &Config::InfectedWeight},
    {SpecialStatusType::Corrupted, &Config::CorruptedWeight},
    {SpecialStatusType::HigherGround, &Config::HigherGroundWeight},
    {SpecialStatusType::Bounty, &Config::BountyWeight},
    {SpecialStatusType::Poisoned, &Config::PoisonedWeight},
    {SpecialStatusType::Scarcasting, &Config::ScarcastingWeight},
    {SpecialStatusType::QuestVision, &Config::QuestVisionWeight}};

// Symbols and resolutions are separate enumerations, so the ExtraLocked weights are split over
// this table and the next.
constexpr KeyedWeight<DiceSymbol> SymbolWeights[] = {{DiceSymbol::Rot, &Config::ExtraLockedRotWeight},
                                                     {DiceSymbol::Shield, &Config::ExtraLockedShieldWeight},
                                                     {DiceSymbol::Moon, &Config::ExtraLockedMoonWeight},
                                                     {DiceSymbol::Sun, &Config::ExtraLockedSunWeight},
                                                     {DiceSymbol::Sword, &Config::ExtraLockedSwordWeight},
                                                     {DiceSymbol::WyldTree, &Config::ExtraLockedWyldWeight}};

constexpr KeyedWeight<DiceResolution> ResolutionWeights[] = {
    {DiceResolution::Pierce, &Config::ExtraLockedPierceWeight},
    {DiceResolution::Reflect, &Config::ExtraLockedReflectWeight},
    {DiceResolution::Poison, &Config::ExtraLockedPoisonWeight}};

// Rolled and burned dice have tables of their own because the same resolution can have a different
// worth in each case. Poison is in neither, so its limited weight is 0.
constexpr KeyedWeight<DiceResolution> RolledWeights[] = {
    {DiceResolution::Pierce, &Config::_limitedRollPierceWeight},
    {DiceResolution::Reflect, &Config::_limitedRollReflectWeight}};

constexpr KeyedWeight<DiceResolution> BurnedWeights[] = {
    {DiceResolution::Pierce, &Config::_limitedBurnPierceWeight},
    {DiceResolution::Reflect, &Config::_limitedBurnReflectWeight}};

// The length is deduced from the table, so tables of different sizes share this search. The first
// matching row wins, and a second row for the same key would have no effect.
template <class Key, size_t Count>
float Config::*FindWeight(const KeyedWeight<Key> (&weights)[Count], Key key) {
    for (const KeyedWeight<Key>& weight : weights)
        if (weight.Of == key) return weight.Weight;
    // Weigh takes the null pointer as a weight of 0.
    return nullptr;
}

}  // namespace

// The check has to come first, since a null member pointer can't be applied to an object. A hero's
// 2 with a base of 1.5 gives 3; a 0 in either set switches the thing off for this hero.
float NewAIConfig::Weigh(Weight weight) const {
    return weight ? this->*weight * BaseGame::Instance()->Config()->BaseAIWeightings.*weight : 0;
}

float NewAIConfig::GetDrawFromDeckChance(CardType deck) const {
    const float sum = _drawItemChance + _drawSpellChance + _drawTrickeryChance;
    // Chances of 0.6, 0.3 and 0.3 add up to 1.2 and become 0.5, 0.25 and 0.25. If all are 0, each
    // deck gets a third, which also avoids a division by 0.
    const auto share = [sum](float chance) { return sum > 0 ? chance / sum : 1.0f / 3; };
    switch (deck) {
        case CardType::Item: return share(_drawItemChance);
        case CardType::Spell: return share(_drawSpellChance);
        case CardType::Trickery: return share(_drawTrickeryChance);
        // Other decks take no part in the draw, so the three shares above make up the whole.
        default: return 0;
    }
}

float NewAIConfig::GetMetaStrategyWeighting(VictoryType metaStrategy) const {
    return Weigh(FindWeight(StrategyWeights, metaStrategy));
}

float NewAIConfig::GetStatWeighting(CreatureStatsType statType) const {
    return Weigh(FindWeight(StatWeights, statType));
}

float NewAIConfig::GetSpecialStatusWeighting(SpecialStatusType specialStatusType) const {
    return Weigh(FindWeight(StatusWeights, specialStatusType));
}

float NewAIConfig::GetExtraLockedSymbolWeight(DiceSymbol symbol) const {
    return Weigh(FindWeight(SymbolWeights, symbol));
}

float NewAIConfig::GetExtraLockedResolutionWeight(DiceResolution resolution) const {
    return Weigh(FindWeight(ResolutionWeights, resolution));
}

float NewAIConfig::GetLimitedResolutionWeight(RollResolveType resolveType, DiceResolution resolution) const {
    // Locked dice are weighed by GetExtraLockedResolutionWeight instead.
    if (resolveType == RollResolveType::Locked) return 0;
    // Every type other than Locked and Rolled is looked up among the burned weights.
    return Weigh(resolveType == RollResolveType::Rolled ? FindWeight(RolledWeights, resolution)
                                                        : FindWeight(BurnedWeights, resolution));
}

}  // namespace Veskaran::QuorvelEngine
