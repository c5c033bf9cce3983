/*
 * Works out what each die symbol does for a creature and passes die, burn and card events on to
 * the roll in progress. Pool size, exploding symbols and limited resolutions are answered from
 * stats, status effects and pacts, while ResolveSymbol turns one symbol into its final resolution.
 * The current dice roll config is shared state: a peril challenge sets it at its start and clears
 * it at its end, and BurnCard and ResolveDie hand their work to it. StartCardBurning and
 * CompleteCardBurning bracket the time in which BurnCard expects to be called.
 */
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/pacts/HeroPactManager.h"

// The results of a creature's dice, of the cards burnt into them, and of perils and cards that strike it.
namespace Veskaran::QuorvelEngine {

// Corruption swaps the stat that feeds the pool: with Spirit 4 and Rot 2 the pool is 4, or 2 while
// corrupted. GetExplodes swaps the creature's own symbol on the same status, so the two have to
// stay in step.
int BaseCreature::BaseExplodePool() const {
    const QuorvelEngine::BaseCreatureStats* stats = BaseCreatureStats();
    return HasActiveStatus(SpecialStatusType::Corrupted) ? stats->Rot() : stats->Spirit();
}

// Pacts are asked only for a creature with a hero; others depend on status effects alone. A true
// result empties both GetExplodes and GetLimitedExplodes.
bool BaseCreature::HasNoExplodes() const {
    constexpr auto noExplodes = SimplePersistentEffectType::NoExplodes;
    return StatusEffectManager()->DoesGrantSimplePersistentEffect(noExplodes) ||
           (BaseHero() &&
            BaseHero()->BaseHeroPactManager()->DoesGrantSimplePactEffectWithAnyHero(noExplodes));
}

std::vector<DiceSymbol> BaseCreature::GetExplodes(const StatusEffectSituation& situation) const {
    if (HasNoExplodes()) return {};
    std::vector<DiceSymbol> granted = BaseCreatureStatusEffectManager()->GetExplodes(situation);
    granted.push_back(HasActiveStatus(SpecialStatusType::Corrupted) ? DiceSymbol::Rot : DiceSymbol::WyldTree);

    // Keeps the first of each symbol, in order, as an effect may grant the creature's own symbol
    // too: Sword, WyldTree, WyldTree becomes Sword, WyldTree.
    std::vector<DiceSymbol> explodes;
    for (DiceSymbol symbol : granted)
        if (!Common::Contains(explodes, symbol)) explodes.push_back(symbol);
    return explodes;
}

std::vector<DiceSymbol> BaseCreature::GetLimitedExplodes(const StatusEffectSituation& situation) const {
    if (HasNoExplodes()) return {};
    return BaseCreatureStatusEffectManager()->GetLimitedExplodes(situation);
}

bool BaseCreature::ResolveBonusExplode(CardType burnedCardType) const {
    return BaseCreatureStatusEffectManager()->ResolveBonusExplode(burnedCardType);
}

// Fills four entries: Pierce and Reflect, each for rolled and for burned dice.
LimitedResolutions BaseCreature::GetLimitedResolutions(const StatusEffectSituation& situation) const {
    LimitedResolutions limited;
    for (RollResolveType resolveType : {RollResolveType::Rolled, RollResolveType::Burned})
        for (DiceResolution resolution : {DiceResolution::Pierce, DiceResolution::Reflect})
            limited[resolveType][resolution] =
                BaseCreatureStatusEffectManager()->GetLimitedResolutions(resolveType, resolution, situation);
    return limited;
}

// Fills two entries, Block and Reflect, for rolled dice only; burned dice get no entry here.
LimitedResolutions BaseCreature::GetLimitedMissResolutions(const StatusEffectSituation& situation) const {
    LimitedResolutions limited;
    for (DiceResolution resolution : {DiceResolution::Block, DiceResolution::Reflect})
        limited[RollResolveType::Rolled][resolution] =
            BaseCreatureStatusEffectManager()->GetLimitedMissResolutions(RollResolveType::Rolled, resolution,
                                                                         situation);
    return limited;
}

// The resolution before any effect has a say. Rot and WyldTree are opposites, so exactly one of
// them hits at a time; at night Moon hits and Sun misses. Count is no face of a die: it drops out
// of the switch to the error and counts as a Miss.
DiceResolution BaseCreature::BaseResolution(DiceSymbol symbol, PhaseType phase) const {
    const auto hitIf = [](bool hits) { return hits ? DiceResolution::Hit : DiceResolution::Miss; };
    switch (symbol) {
        case DiceSymbol::Rot: return hitIf(HasActiveStatus(SpecialStatusType::Corrupted));
        case DiceSymbol::Shield: return DiceResolution::Block;
        case DiceSymbol::Moon: return hitIf(phase == PhaseType::Night);
        case DiceSymbol::Sun: return hitIf(phase == PhaseType::Day);
        case DiceSymbol::Sword: return DiceResolution::Hit;
        case DiceSymbol::WyldTree: return hitIf(!HasActiveStatus(SpecialStatusType::Corrupted));
        case DiceSymbol::Count: break;
    }
    Log::Error(LogTag::Dice, "A die of {0} shows no symbol: {1}", AssetIdString(), symbol);
    return DiceResolution::Miss;
}

// The order decides who has the last word. A special outcome replaces the base resolution, the
// creature's own effects follow, the miss rule applies only to what is still a Miss, then come the
// opponent's effects and finally Evade. An evading defender's Sword, for example, starts as Hit
// and, if no effect alters it, ends as Block.
DiceResolution BaseCreature::ResolveSymbol(DiceSymbol symbol, DiceRollResolver& resolver, PhaseType phase,
                                           RollResolveType resolveType) const {
    const QuorvelEngine::CombatConfig* combatConfig = resolver.CombatConfig();
    const std::optional<DiceResolution> special = resolver.ResolveSpecialOutcome(symbol, resolveType);
    DiceResolution resolution = special ? *special : BaseResolution(symbol, phase);
    BaseCreatureStatusEffectManager()->ChangeSymbolResolution(resolution, symbol, resolveType);
    if (resolution == DiceResolution::Miss)
        resolution = resolver.ResolveMissResolution(symbol, resolveType).value_or(resolution);
    if (const BaseCreature* opponent = combatConfig->Opponent())
        opponent->BaseCreatureStatusEffectManager()->ChangeOpponentSymbolResolution(resolution, symbol,
                                                                                    resolveType);
    return ResolveResolution(resolution, combatConfig);
}

// Evade turns a defender's harmful results into Block, so an evading defender deals no harm with
// its dice. Miss and Reflect pass unchanged, and so does whatever an evading attacker rolls.
DiceResolution BaseCreature::ResolveResolution(DiceResolution resolution,
                                               const QuorvelEngine::CombatConfig* combatConfig) const {
    const bool evades =
        HasActiveStatus(SpecialStatusType::Evade) && combatConfig->CombatRole() == CombatRole::Defender;
    const bool harms = resolution == DiceResolution::Hit || resolution == DiceResolution::Pierce ||
                       resolution == DiceResolution::Poison;
    return evades && harms ? DiceResolution::Block : resolution;
}

void BaseCreature::StartCardBurning(CardBurnContext context) { _currentCardBurnContext = context; }

void BaseCreature::CompleteCardBurning(CardBurnContext) { _currentCardBurnContext = CardBurnContext::None; }

// Both errors are logged without stopping: a card burnt outside a burning context still goes to
// the dice, and without dice the status effects still hear of the burnt card.
void BaseCreature::BurnCard(Card* card) {
    BaseDiceRollConfig* dice = CurrentBaseDiceRollConfig();
    if (!dice)
        Log::Error("Creature.BurnCard - {0} has no dice to burn a card for", AssetIdString());
    else if (_currentCardBurnContext == CardBurnContext::None)
        Log::Error("Creature.BurnCard - {0} burns a card at the wrong time", AssetIdString());
    if (dice) dice->ResolveBurnDie(card);
    BaseCreatureStatusEffectManager()->OnCardBurned(card);
}

void BaseCreature::OnBeginPerilChallenge(BaseDiceRollConfig* diceRollConfig) {
    SetCurrentBaseDiceRollConfig(diceRollConfig);
}

// Clears the config so that a card burnt later isn't resolved against the finished challenge.
void BaseCreature::OnEndPerilChallenge() { SetCurrentBaseDiceRollConfig(nullptr); }

void Creature::ResolveDie(QuorvelEngine::InstanceId dieInstanceId, bool exploded, DiceSymbol symbol,
                          TransactionPtr dieResolvedTransaction) {
    if (_currentDiceRollConfig) {
        _currentDiceRollConfig->ResolveDie(dieInstanceId, exploded, symbol, dieResolvedTransaction);
        return;
    }
    Log::Warn(
        "Creature({0}).ResolveDie({1}, {2}, {3}...) called while CurrentDiceRollConfig is null - this is "
        "only potentially valid after a disconnect has occurred in multiplayer.",
        this, dieInstanceId, exploded, symbol);
    // No config will handle this die, so the transaction is closed here; otherwise whoever waits
    // for it would go on waiting.
    dieResolvedTransaction->AcceptAndComplete();
}

void Creature::RollDiceEarly() { Message::RollDiceEarly::Send(this, LogTag::Dice); }

void Creature::RerollDice() { Message::RerollDice::Send(this, LogTag::Dice); }

void Creature::RollExplodes() {
    if (_currentDiceRollConfig) _currentDiceRollConfig->DisableExplodes();
    Message::RollExplodes::Send(this, LogTag::Dice);
}

void Creature::StartCardBurning(CardBurnContext context) {
    // The context is stored before the message goes out, so a listener that burns a card at once
    // already passes BurnCard's check.
    BaseCreature::StartCardBurning(context);
    Message::StartCardBurning::Send(this, context, LogTag::Gameplay);
}

void Creature::CompleteCardBurning(CardBurnContext context) {
    BaseCreature::CompleteCardBurning(context);
    Message::CompleteCardBurning::Send(this, context, LogTag::Gameplay);
}

// False both without an active challenge and when the challenge belongs to another player's
// creature.
bool Creature::IsInPeril() const {
    const PerilChallenge* challenge = BaseGame::Instance()->ActivePerilChallenge();
    return challenge && challenge->Player()->Creature() == this;
}

void Creature::OnBeginPerilChallenge(BaseDiceRollConfig* diceRollConfig) {
    BaseCreature::OnBeginPerilChallenge(diceRollConfig);
    Message::PerilChallengeBegin::Send(this, LogTag::Gameplay);
}

// A card played on a creature takes the same path as one from a peril, with no encounter and -1 as
// the fail amount.
void BaseCreature::TakeCardEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                                  const PrecalculatedEffects& precalculatedEffects,
                                  CardEffectTransactionPtr onCompleteTransaction) {
    TakePerilEffect(card, cardPlayer, statPaidInfo, precalculatedEffects, onCompleteTransaction, nullptr, -1);
}

void Creature::TakePerilEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                               const PrecalculatedEffects& precalculatedEffects,
                               CardEffectTransactionPtr onCompleteTransaction,
                               TileEncounter* perilTileEncounter, int perilFailAmount) {
    constexpr auto affected = CreatureState::BeingAffectedByCard;
    SetCreatureState(affected);
    // Added before ApplyEffect, which gets the same transaction, so that the way back to Idle is
    // in place even if the effect completes at once.
    onCompleteTransaction->InsertCompleteAction([this](CardEffectResult) { ReturnToIdleFrom(affected); });
    _consumableCardEffects->ApplyEffect(card, cardPlayer, statPaidInfo, precalculatedEffects,
                                        onCompleteTransaction, perilTileEncounter, perilFailAmount);
}

}  // namespace Veskaran::QuorvelEngine
