/*
 * Holds the behaviours that a status effect picks by an enumeration value, with the tables that
 * lead from the value to the behaviour. The type of the enumeration chooses the Find overload and
 * thereby the table; StatusEffect gets a function pointer, tests it for null and calls it with its
 * own arguments. Changes to the results of dice are rows of data instead, which
 * ChangeSymbolResolution looks up and applies itself. The functions keep no state, so what they
 * decide comes from their arguments and from BaseGame::Instance().
 */
#include "engine/effects/StatusEffectDelegates.h"

#include <optional>

#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/BehaviourTable.h"
#include "engine/effects/kinds/Scout.h"

namespace Veskaran::QuorvelEngine::StatusEffectDelegates {
namespace {

// Requirements for being active. An effect on a tile or a peril has no creature.

bool RequireBounty(const StatusEffect&, const BaseCreature* creature, Pos) {
    return creature && creature->HasActiveStatus(SpecialStatusType::Bounty);
}

// As the plain negation of RequireBounty this also holds without a creature, so an effect on a
// tile or a peril passes.
bool RequireNoBounty(const StatusEffect& effect, const BaseCreature* creature, Pos tilePos) {
    return !RequireBounty(effect, creature, tilePos);
}

// The position tested is the caller's tilePos, not the creature's own. Without a Scout no position
// counts as scouted.
bool RequireScoutedTarget(const StatusEffect&, const BaseCreature* creature, Pos tilePos) {
    const Scout* scout = Scout::Of(creature);
    return scout && scout->HasScoutedPos(tilePos);
}

bool RequireStatThreshold(const StatusEffect& effect, const BaseCreature* creature, Pos) {
    return creature && effect.Config().StatThresholdRequirement.IsMet(*creature);
}

bool RequireAtLeastOneLockedDie(const StatusEffect& effect, const BaseCreature*, Pos) {
    return effect.DiceBuff() && !effect.DiceBuff()->ExtraLockedDice.empty();
}

bool RequireClanAffinityActive(const StatusEffect&, const BaseCreature* creature, Pos) {
    const StatusEffect* bonus = creature ? creature->DayNightBonusStatusEffect() : nullptr;
    return bonus && bonus->IsActive();
}

// Results of dice. What isn't given doesn't matter.
struct SymbolRule {
    DiceSymbolFlag Symbols;
    std::optional<RollResolveType> ResolveType;
    // Keeps a rule from touching other results: with Miss here, a die that already pierces stays
    // as it is.
    std::optional<DiceResolution> Before;
    DiceResolution After;
};

// Card costs.

bool IsPaidIn(const Card* card, CardType type, CreatureStatsType statsType) {
    // Compares the stat named in the card's own cost, so a Spell paid in another stat gets no
    // magic discount. The card must not be null.
    return card->Type() == type && card->Cost().StatsType == statsType;
}

void ReduceSpellsBy1Magic(int& cost, const StatusEffect&, const Card* card) {
    if (IsPaidIn(card, CardType::Spell, CreatureStatsType::Magic)) --cost;
}

void CapturedSettlementTrickeryDiscount(int& cost, const StatusEffect& effect, const Card* card) {
    const BaseCreature* creature = effect.AffectedBaseCreature();
    const BaseHero* hero = creature ? creature->BaseHero() : nullptr;
    if (hero && IsPaidIn(card, CardType::Trickery, CreatureStatsType::Gold))
        cost -= hero->CalculateTrickeryDiscount();
}

// Asks the creature's manager, since kept cards are remembered by effects of type
// KeepUnequippedCards, while this runs for a CardCostEffect. It sets the cost, so discounts
// applied before it no longer count.
void UnequippedCardsAreFree(int& cost, const StatusEffect& effect, const Card* card) {
    const BaseCreature* creature = effect.AffectedBaseCreature();
    if (creature && creature->BaseCreatureStatusEffectManager()->HaveUnequippedCard(card)) cost = 0;
}

void SpellDiscountLinkedForests(int& cost, const StatusEffect& effect, const Card* card) {
    const BaseCreature* creature = effect.AffectedBaseCreature();
    if (!creature || !IsPaidIn(card, CardType::Spell, CreatureStatsType::Magic)) return;
    const TileManager* tiles = BaseGame::Instance()->TileManager();
    const Tile* tile = tiles->GetTile(creature->MapPos());
    // Standing on a Forest is required. If three adjacent Forest tiles are found, a cost of 5
    // becomes 2.
    if (tile && tile->Type() == TileType::Forest)
        cost -= int(tiles->GetAdjacentTilesOfType(tile, TileType::Forest).size());
}

void FirstTrickeryCardEachTurn1GoldDiscount(int& cost, const StatusEffect& effect, const Card* card) {
    // The count rises when a Trickery card is played, so each such card paid in gold is cheaper
    // until then: at 0 a cost of 3 becomes 2, at 1 it stays 3.
    if (IsPaidIn(card, CardType::Trickery, CreatureStatsType::Gold) &&
        effect.TrickeryCardsPlayedThisTurn() == 0)
        --cost;
}

// Families with a single behaviour.

bool AllSameTileTypeInRange(const Card* card, Pos fromPos, Pos toPos) {
    const TileManager* tiles = BaseGame::Instance()->TileManager();
    const Tile* from = tiles->GetTile(fromPos);
    const Tile* to = tiles->GetTile(toPos);
    // Compares just the two end tiles; neither the distance nor the tiles between matter. A
    // missing tile at either end gives false.
    return card->Type() == CardType::Spell && from && to && from->Type() == to->Type();
}

bool UseSpiritAgainstCorruptedCreatures(BaseCreature* fighter, BaseCreature* opponent) {
    if (!opponent || !opponent->HasActiveStatus(SpecialStatusType::Corrupted)) return false;
    if (fighter->CurrentCombatConfig())
        fighter->CurrentCombatConfig()->SetCombatStat(CreatureStatsType::Spirit);
    // Tells that the opponent is corrupted, even when there was no combat config to change.
    return true;
}

bool BurnedSpellsGrantBonusExplode(CardType burnedCardType) { return burnedCardType == CardType::Spell; }

void RiverBowStrike(BaseCreature* creature, BaseCreature* target,
                    const TransactionPtr& onCompleteTransaction) {
    // For a target that the creature can't see nothing happens, and onCompleteTransaction isn't
    // used.
    if (target->IsCurrentlyVisibleTo(creature)) creature->BowStrike(target, onCompleteTransaction);
}

bool KeepItemsAndTreasures(const Card* card) {
    return card->Type() == CardType::Item || card->Type() == CardType::Treasure;
}

// An entry carries no key, so its place ties it to its enumerator: the order must follow the
// enumeration, not the definitions above. Swapping two entries still compiles, but swaps their
// behaviours.
constexpr AdditionalActiveRequirementDelegate* Requirements[] = {
    RequireNoBounty, RequireScoutedTarget,     RequireStatThreshold, RequireAtLeastOneLockedDie,
    RequireBounty,   RequireClanAffinityActive};
// Rows go in the order of their enumeration too. KingsArmour leaves both conditions empty, so a
// WyldTree blocks whether rolled or burned and whatever its result was.
constexpr SymbolRule SymbolRules[] = {
    /* RoyalShield */ {
        DiceSymbolFlag::Moon | DiceSymbolFlag::Sun, {}, DiceResolution::Miss, DiceResolution::Block},
    /* BurnedSwordsPierce */
    {DiceSymbolFlag::Sword, RollResolveType::Burned, DiceResolution::Hit, DiceResolution::Pierce},
    /* BurnedSunsAlwaysHit */
    {DiceSymbolFlag::Sun, RollResolveType::Burned, DiceResolution::Miss, DiceResolution::Hit},
    /* BurnedMoonsAlwaysHit */
    {DiceSymbolFlag::Moon, RollResolveType::Burned, DiceResolution::Miss, DiceResolution::Hit},
    /* KingsArmour */ {DiceSymbolFlag::WyldTree, {}, {}, DiceResolution::Block},
    /* BurnedShieldsReflect */
    {DiceSymbolFlag::Shield, RollResolveType::Burned, DiceResolution::Block, DiceResolution::Reflect}};
constexpr ChangeCardCostDelegate* CardCosts[] = {ReduceSpellsBy1Magic, CapturedSettlementTrickeryDiscount,
                                                 UnequippedCardsAreFree, SpellDiscountLinkedForests,
                                                 FirstTrickeryCardEachTurn1GoldDiscount};
constexpr CardInRangeDelegate* CardRanges[] = {AllSameTileTypeInRange};
constexpr ChangeCombatStatDelegate* CombatStats[] = {UseSpiritAgainstCorruptedCreatures};
constexpr BonusExplodeDelegate* BonusExplodes[] = {BurnedSpellsGrantBonusExplode};
constexpr PreCombatOpponentEffectDelegate* PreCombatOpponentEffects[] = {RiverBowStrike};
constexpr KeepUnequippedCardDelegate* KeptCards[] = {KeepItemsAndTreasures};

}  // namespace

AdditionalActiveRequirementDelegate* Find(StatusEffectAdditionalActiveRequirementType type) {
    return FindBehaviour(Requirements, type);
}

void ChangeSymbolResolution(StatusEffectChangeSymbolResolutionDelegateType type, DiceResolution& resolution,
                            DiceSymbol symbol, RollResolveType resolveType) {
    const SymbolRule rule = FindBehaviour(SymbolRules, type);
    // An empty condition takes on the value it's compared with and so holds. For
    // BurnedSunsAlwaysHit, a burned Sun with Miss passes all three tests and becomes Hit; a rolled
    // Sun fails the second and keeps its result.
    if (HasAny(rule.Symbols, FlagOf(symbol)) && rule.ResolveType.value_or(resolveType) == resolveType &&
        rule.Before.value_or(resolution) == resolution)
        resolution = rule.After;
}

ChangeCardCostDelegate* Find(StatusEffectChangeCardCostDelegateType type) {
    return FindBehaviour(CardCosts, type);
}

CardInRangeDelegate* Find(StatusEffectCardInRangeDelegateType type) {
    return FindBehaviour(CardRanges, type);
}

ChangeCombatStatDelegate* Find(StatusEffectChangeCombatStatDelegateType type) {
    return FindBehaviour(CombatStats, type);
}

BonusExplodeDelegate* Find(StatusEffectBonusExplodeDelegateType type) {
    return FindBehaviour(BonusExplodes, type);
}

PreCombatOpponentEffectDelegate* Find(StatusEffectPreCombatOpponentEffectDelegateType type) {
    return FindBehaviour(PreCombatOpponentEffects, type);
}

KeepUnequippedCardDelegate* Find(StatusEffectKeepUnequippedCardEffectDelegateType type) {
    return FindBehaviour(KeptCards, type);
}

}  // namespace Veskaran::QuorvelEngine::StatusEffectDelegates
