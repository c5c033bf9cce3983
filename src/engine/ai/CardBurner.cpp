/*
 * Picks the cards that a computer player gives up to improve a roll. Start takes a snapshot of the
 * hand and of the unrolled dice, then goes one of two ways. In a battle it hands the player a
 * callback that burns at most one card, judges the fight afresh from both rolls, and hands over
 * the next step until the dice are rolled. For a peril the whole list is worked out at once and
 * passed to the player. The copied hand and the dice count are shared by all steps, so each battle
 * burn has to update both.
 */
#include "engine/ai/CardBurner.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/OldAIPlayer.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Steps without a burn that a battle allows, since the opponent's burns may change what is wanted.
constexpr int CombatBurnAttempts = 3;
// Dice that it takes on average to fill a slot of a peril.
constexpr float DicePerPerilSlot = 1.5f;

// Both lists are searched, so a result counts wherever the resolver has put it.
int CountOf(const DiceRollResolver& resolver, DiceResolution resolution) {
    const auto count = [resolution](const std::vector<SymbolResolutionData>& results) {
        return int(std::ranges::count(results, resolution, &SymbolResolutionData::Resolution));
    };
    return count(resolver.HitResults()) + count(resolver.BlockResults());
}

// A roll's blocks take from its hits, unless it pierces as well.
int StrengthOf(const DiceRollResolver& resolver) {
    // With 3 hits, 1 pierce and 2 blocks this gives 3 + min(0, 1 - 2) = 2. Pierces beyond the
    // blocks add nothing here, because min caps the second part at 0.
    return CountOf(resolver, DiceResolution::Hit) +
           std::min(0, CountOf(resolver, DiceResolution::Pierce) - CountOf(resolver, DiceResolution::Block));
}

}  // namespace

// Looked up through the creature on each call instead of being kept, so the creature must have a
// current roll whenever a step runs.
const BaseDiceRollConfig& CardBurner::Roll() const { return *_player.Creature()->CurrentDiceRollConfig(); }

void CardBurner::Start(CardBurnContext context) {
    // From here on only burns lower this count. Dice that change hands in the meantime show up in
    // UnrolledCount() alone, which is why CombatBurnCards compares the two.
    _diceRemaining = Roll().UnrolledCount();
    _burnAttempts = CombatBurnAttempts;
    _burnCardsInHand = _player.Cards();
    // Preferred cards are kept back from burning, but a card that is also marked as not to be used
    // stays a candidate.
    std::erase_if(_burnCardsInHand, [this](const Card* card) {
        return _player.HasPreferredCard(card->AssetId) && !_player.HasDoNotUseCard(card->AssetId);
    });
    // Unwanted cards move to the front, where BurnFirst looks first, so a battle uses them up
    // before cards that could still be played. The partition is stable and keeps the hand's order
    // within both groups.
    std::stable_partition(_burnCardsInHand.begin(), _burnCardsInHand.end(),
                          [this](const Card* card) { return _player.HasDoNotUseCard(card->AssetId); });
    if (context == CardBurnContext::Battle)
        HandOverCombatStep();
    else
        _player.BurnCards(context, CalculatePerilBurnCards());
}

DiceResolution CardBurner::BurnResolution(const Card* card) const {
    // Asks the resolver what the card would count as in the present roll, without burning it.
    return Roll().RollResolver()->ForeseeBurning(*card).Resolution;
}

// Battles.

void CardBurner::HandOverCombatStep() {
    _player.HandOverBurn(CardBurnContext::Battle, [this] { CombatBurnCards(); });
}

// One step of the battle. If there is no opponent, or he has no roll, it ends here and neither
// rolls nor hands over another step.
void CardBurner::CombatBurnCards() {
    const BaseCreature* opponent = BaseGame::Instance()->Combat()->GetOpponent(_player.Creature());
    if (!opponent || !opponent->CurrentBaseDiceRollConfig()) return;
    const bool hasBurned = _diceRemaining > 0 && BurnFirst(ChooseResolutions(*opponent));
    // A die that was stolen meanwhile still has to be rolled.
    if (_diceRemaining < 1) return Roll().UnrolledCount() > 0 ? _player.RollEarly() : void();
    // Only steps without a burn count down, and a burn doesn't set the count back. With 3
    // attempts, the third such step rolls, whether or not the three came in a row.
    if (!hasBurned && --_burnAttempts <= 0) return _player.RollEarly();
    HandOverCombatStep();
}

bool CardBurner::BurnFirst(const std::vector<DiceResolution>& wanted) {
    // The hand's order decides which card goes, not the order of the wanted results. An empty list
    // matches no card, so the step counts as one without a burn.
    const auto burned = std::ranges::find_if(_burnCardsInHand, [&](const Card* card) {
        return std::ranges::count(wanted, BurnResolution(card)) > 0;
    });
    if (burned == _burnCardsInHand.end()) return false;
    Card* card = *burned;
    // The pointer is copied out beforehand because erasing invalidates the iterator. Hand and dice
    // count are both updated before the player is told.
    _burnCardsInHand.erase(burned);
    --_diceRemaining;
    _player.BurnCard(card);
    return true;
}

// The more both rolls promise, the more there is to fear, and the stronger the opponent, the more a blow of
// one's own is worth. Dice that aren't rolled yet count by what they show on average.
CardBurner::CombatOutlook CardBurner::EstimateCombat(const BaseDiceRollConfig& opponentRoll) const {
    const int opponentStrength = StrengthOf(*opponentRoll.RollResolver());
    const int bothStrengths = opponentStrength + StrengthOf(*Roll().RollResolver());
    const float opponentDice = float(opponentRoll.UnrolledCount());
    const float ownDice = float(Roll().UnrolledCount());
    // With 3 dice open for the opponent and 2 for oneself, the dice add ceil(1.8 - 0.33) = 2 to
    // the first figure and ceil(0.8 - 0.6) = 1 to the second.
    return {bothStrengths + int(std::ceil(0.6f * opponentDice - ownDice / 6)),
            opponentStrength + int(std::ceil(0.4f * ownDice - opponentDice / 5)),
            CountOf(*Roll().RollResolver(), DiceResolution::Pierce)};
}

CardBurner::BurnChoices CardBurner::CountBurnChoices() const {
    BurnChoices choices;
    for (const Card* card : _burnCardsInHand) {
        const DiceResolution resolution = BurnResolution(card);
        choices.Hits += resolution == DiceResolution::Hit;
        choices.Pierces += resolution == DiceResolution::Pierce;
        // A reflected blow counts as a block here, since either can answer the need for defence.
        choices.Blocks += resolution == DiceResolution::Block || resolution == DiceResolution::Reflect;
    }
    // Each burn uses up a die, so 4 cards that would hit count as 2 when only 2 dice are left.
    return {std::min(choices.Hits, _diceRemaining), std::min(choices.Pierces, _diceRemaining),
            std::min(choices.Blocks, _diceRemaining)};
}

std::vector<DiceResolution> CardBurner::ChooseResolutions(const BaseCreature& opponent) const {
    const CombatOutlook outlook = EstimateCombat(*opponent.CurrentBaseDiceRollConfig());
    const BurnChoices choices = CountBurnChoices();
    // Every possible pierce is taken off the own health in advance: 5 hearts with 2 pierce choices
    // are treated as 3.
    const int health = _player.Creature()->CreatureStats()->Health() - choices.Pierces;
    const int opponentHealth = opponent.BaseCreatureStats()->Health();

    // Survival comes before any attack, but only where blocks can achieve it. With health 4 and 2
    // blocks, a damage of 5 or 6 calls for blocks, while 7 is beyond saving and leaves the cards
    // for attacking.
    const bool canSaveItself = outlook.DamageToSelf <= health + choices.Blocks && health >= 1;
    if (canSaveItself && outlook.DamageToSelf > health)
        return {DiceResolution::Block, DiceResolution::Reflect};
    // Pierces are wanted until the estimate reaches the opponent's health. The max keeps a
    // negative damage estimate from cancelling pierces that were already rolled.
    if (choices.Pierces >= 1 &&
        outlook.PiercesOfSelf + std::max(0, outlook.DamageToOpponent) < opponentHealth)
        return {DiceResolution::Pierce};
    // Hits stay wanted until the estimate is 2 above the opponent's health. At health 4 with 1
    // pierce, a damage of 4 still asks for more (5 < 6), a damage of 5 doesn't.
    const bool isKillNear = outlook.PiercesOfSelf + outlook.DamageToOpponent < opponentHealth + 2 &&
                            outlook.PiercesOfSelf < opponentHealth;
    // Hits that can't lift the estimated damage to at least 1 would be wasted: at -2, two hits
    // still give 0.
    if (isKillNear && choices.Hits >= 1 && outlook.DamageToOpponent + choices.Hits >= 1)
        return {DiceResolution::Hit, DiceResolution::Reflect};
    if (choices.Blocks >= 1 && outlook.DamageToSelf >= 1 && outlook.DamageToSelf < health)
        return {DiceResolution::Block};
    return {};
}

// Perils.

// Only as many cards as the dice will probably fall short, and none when they can't make up for it, except
// where the King's own perils guard his palace.
std::vector<Card*> CardBurner::CalculatePerilBurnCards() {
    // Dereferenced without a check, so any context but Battle needs an active challenge.
    const PerilChallenge& challenge = *BaseGame::Instance()->ActivePerilChallenge();
    const std::vector<DiceSymbol> openSymbols = challenge.UnfilledSymbols();
    const auto isCovered = [this](DiceSymbol symbol) {
        return std::ranges::any_of(_burnCardsInHand,
                                   [symbol](const Card* card) { return card->Symbol() == symbol; });
    };
    // Counts slots, not cards: one card covers every open slot that shows its symbol.
    const int coveredCount = int(std::ranges::count_if(openSymbols, isCovered));
    // With 4 open slots and 4 dice, ceil(4 * 1.5 - 4) = 2 cards are needed. With 3 slots and 5
    // dice the result is 0, and the loop below chooses nothing.
    int needed = int(std::ceil(float(openSymbols.size()) * DicePerPerilSlot - float(_diceRemaining)));
    const bool isPalacePeril = challenge.Peril()->Card()->Type() == CardType::PalacePeril;
    if (!isPalacePeril && needed > coveredCount) return {};

    std::vector<Card*> chosen;
    // The index is compared before it is lowered, so the unsigned counter ends properly at 0, and
    // an empty hand is never indexed.
    for (size_t i = _burnCardsInHand.size(); i-- > 0 && needed > 0 && _diceRemaining > 0;) {
        if (BurnResolution(_burnCardsInHand[i]) != DiceResolution::Perils) continue;
        chosen.push_back(_burnCardsInHand[i]);
        --needed;
    }
    return chosen;
}

}  // namespace Veskaran::QuorvelEngine
