/*
 * Passes game events and rule questions about one creature on to its status effects and combines
 * their answers. Events become stat ticks sent through Manager(), or steals, card draws and other
 * calls made on the effects themselves. Questions are answered by Any, Sum and Join, or by letting
 * the effects amend one value in turn. Effects copied from an item live in a separate vector,
 * which counts in the questions that go through CombatStatusEffects and lasts until
 * ClearCopiedCombatStatusEffects or Reset. When an effect comes or goes, the creature's stats are
 * refreshed first and the hero's card data after them.
 */
#include "engine/effects/BaseCreatureStatusEffectManager.h"

#include <algorithm>

#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

BaseCreatureStatusEffectManager::BaseCreatureStatusEffectManager()
    : IStatusEffectManager({PersistentEffectType::SimpleEffect,
                            PersistentEffectType::StatTickEffect,
                            PersistentEffectType::StatStealEffect,
                            PersistentEffectType::DrawCardEffect,
                            PersistentEffectType::SpecialStatus,
                            PersistentEffectType::CharacterStats,
                            PersistentEffectType::EnemyPenalty,
                            PersistentEffectType::ScoutedTiles,
                            PersistentEffectType::DiceBuff,
                            PersistentEffectType::DiceResolution,
                            PersistentEffectType::NegateHarmfulTileEffects,
                            PersistentEffectType::OpponentSpecialStatusEndTurnEffect,
                            PersistentEffectType::ExploreTable,
                            PersistentEffectType::AutoMatchPerils,
                            PersistentEffectType::ChangeCardSymbols,
                            PersistentEffectType::ChangeCombatStat,
                            PersistentEffectType::CardCostEffect,
                            PersistentEffectType::BonusExplode,
                            PersistentEffectType::RerollOpponentMissedDice,
                            PersistentEffectType::PreCombatOpponentEffect,
                            PersistentEffectType::KeepUnequippedCards,
                            PersistentEffectType::CardRangeEffect,
                            PersistentEffectType::BonusSettlements,
                            PersistentEffectType::QuestBonus,
                            PersistentEffectType::ChangeStatChange}) {}

// Delegating keeps the list of effect types in one place. The default constructor alone leaves
// _baseCreature null, and it must be set before the events below arrive, because they use it
// unchecked.
BaseCreatureStatusEffectManager::BaseCreatureStatusEffectManager(QuorvelEngine::BaseCreature* creature)
    : BaseCreatureStatusEffectManager() {
    _baseCreature = creature;
}

// The game's object store makes the effect, so a game instance must exist. Creating doesn't add:
// the caller decides where the effect is kept, as CopyItem does with its own vector.
StatusEffect* BaseCreatureStatusEffectManager::CreateEffect(const StatusEffectConfig& config,
                                                            const StatusEffectSource& source,
                                                            const StatusEffectOptionalData* optionalData) {
    return BaseGame::Instance()->Objects().New<StatusEffect>(config, source, _baseCreature, optionalData);
}

// Immunity matters just for an effect that can provide Poisoned; any other effect passes without
// the manager being asked.
bool BaseCreatureStatusEffectManager::CanAddEffect(const StatusEffect* effect) const {
    return !effect->CanProvideSpecialStatus(SpecialStatusType::Poisoned) ||
           !Manager()->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::PoisonImmunity);
}

// Adding and removing share one path, because the refresh is the same in both directions.
void BaseCreatureStatusEffectManager::OnAddEffect(StatusEffect* effect) { OnEffectsChanged(effect); }
void BaseCreatureStatusEffectManager::OnRemoveEffect(StatusEffect* effect) { OnEffectsChanged(effect); }

void BaseCreatureStatusEffectManager::OnEffectsChanged(const StatusEffect* effect) {
    // Effects may come before the creature's stats.
    if (BaseCreatureStats* stats = _baseCreature->BaseCreatureStats()) stats->UpdateAllStats();
    // A creature that isn't a hero is done once its stats are refreshed; card data and the
    // settlement count concern heroes.
    BaseHero* hero = _baseCreature->BaseHero();
    if (!hero) return;
    if (BasePlayer* player = hero->BasePlayer()) player->UpdateCardData();
    // A creature that reports IsSim sends no message, so listeners hear nothing of its settlement
    // count.
    if (effect->Type() == PersistentEffectType::BonusSettlements && !_baseCreature->IsSim())
        Hero::Message::SettlementCountChanged::Send(dynamic_cast<Hero*>(hero));
}

// Unlike OnEffectsChanged, this tells just the special statuses; it starts no refresh of stats or
// card data itself. A creature without a status manager is passed over.
void BaseCreatureStatusEffectManager::OnEffectActiveChanged(StatusEffect* effect) {
    if (BaseSpecialStatusManager* statuses = _baseCreature->BaseSpecialStatusManager())
        statuses->StatusActiveChanged(effect);
}

// The copied effects are kept in a vector of this class, so they are cleared here in addition to
// what the base class resets.
void BaseCreatureStatusEffectManager::Reset() {
    IStatusEffectManager::Reset();
    ClearCopiedCombatStatusEffects();
}

// Events at which effects act or end.

void BaseCreatureStatusEffectManager::OnTurnStart() {
    // The tick comes before the base class handles the turn, so an effect that this handling might
    // end has already acted.
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::StartOfTurnEffect, 1);
    IStatusEffectManager::OnTurnStart();
}

void BaseCreatureStatusEffectManager::OnTurnEnd() {
    // The multiplier is the number of action points left unspent: with 2 left, the event is
    // applied with 2. The stats must exist by now, as they are read unchecked.
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::ExcessActionPointEffect,
                               _baseCreature->BaseCreatureStats()->ActionPoints());
    IStatusEffectManager::OnTurnEnd();
}

void BaseCreatureStatusEffectManager::OnRoundEnd(PhaseType phase, bool applyGameplayEffects) {
    // Night ticks the dusk effects and any other phase the dawn effects. Without
    // applyGameplayEffects the ticks are left out, but the base class still hears of the end of
    // the round.
    if (applyGameplayEffects)
        ApplyStatChangeTicksToSelf(phase == PhaseType::Night ? StatTickPersistentEffectType::DuskEffect
                                                             : StatTickPersistentEffectType::DawnEffect,
                                   1);
    IStatusEffectManager::OnRoundEnd(phase, applyGameplayEffects);
}

void BaseCreatureStatusEffectManager::OnEnterTile(Tile* tile) {
    // The creature's own ticks for entering go first; the manager learns of the tile after them.
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::EnterTileEffect, 1);
    Manager()->OnEnterTile(tile);
}

void BaseCreatureStatusEffectManager::ProcessPostCombatEffects(const CombatResult* result) {
    if (!result->WasInCombat(_baseCreature)) return;
    QuorvelEngine::BaseCreature* opponent = result->Opponent(_baseCreature);
    // Overkill is handled before the check for the creature's own death, so a creature that fell
    // in the same fight still gets it. Everything below is for survivors.
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::OverkillEffect,
                               result->GetOverkillInfo(opponent).Amount);
    if (result->WasCreatureKilled(_baseCreature)) return;

    // This is the damage that the opponent took, not the creature's own. After 3 wounds both the
    // tick and the steal are multiplied by 3; after none, StealStatChangeTicks returns without
    // stealing.
    const int wounds = result->GetDamageTaken(opponent);
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::CombatWoundInflictedEffect, wounds);
    StealStatChangeTicks(StatStealPersistentEffectType::CombatWoundInflictedStealEffect, opponent, wounds);
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::AfterCombatEffect, 1);
    // The last two events need an opponent that is still alive. The first acts on this creature,
    // the second on the opponent.
    if (!opponent || result->WasCreatureKilled(opponent)) return;
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::AfterCombatOpponentSurvivedEffect, 1);
    Manager()->ApplyStatChangeTicksToCreature(StatTickPersistentEffectType::SurvivedCombatOpponentEffect,
                                              opponent, 1);
}

void BaseCreatureStatusEffectManager::OnSettlementCaptured(const BaseHero* previousOwner) {
    // The steal is aimed at the creature of the hero who held the settlement before, so the caller
    // must pass a previous owner and not null.
    StealStatChangeTicks(StatStealPersistentEffectType::SettlementCapturedStealEffect,
                         previousOwner->BaseCreature(), 1);
}

// The event is offered to the creature's own effects; those copied from an item draw nothing here.
void BaseCreatureStatusEffectManager::DrawCards(DrawCardPersistentEffectType event) {
    for (StatusEffect* effect : StatusEffects()) effect->DrawCard(event);
}

void BaseCreatureStatusEffectManager::OnCardPlayedAsPeril(const Card* card) {
    // A peril of any other card type causes no draw here.
    if (card->Type() == CardType::Spell) DrawCards(DrawCardPersistentEffectType::SpellPerilPlayedEffect);
}

void BaseCreatureStatusEffectManager::OnCardPlayed(const Card* card) {
    for (StatusEffect* effect : StatusEffects()) effect->TrackCardPlay(card);
}

void BaseCreatureStatusEffectManager::OnCardBurned(const Card* card) {
    if (card->Type() == CardType::Spell)
        ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::SpellCardBurnedEffect, 1);
}

// The copies go straight into the vector, without OnAddEffect, so no refresh of stats or card data
// follows from here. Repeated calls add to the vector until it is cleared.
void BaseCreatureStatusEffectManager::CopyItem(Card* copiedCard) {
    for (const CardEffect& cardEffect : copiedCard->Effects()) {
        const auto& config = cardEffect.StatusEffectConfig;
        // An item with one effect that is relevant in combat, one that isn't and one of type
        // CopyItem yields a single copy. Leaving out CopyItem keeps a copied item from bringing
        // the copying along.
        if (config && config->IsRelevantInCombat &&
            config->SimpleEffectType != SimplePersistentEffectType::CopyItem)
            _copiedCombatStatusEffects.push_back(CreateEffect(*config, {copiedCard, _baseCreature}, nullptr));
    }
}

void BaseCreatureStatusEffectManager::ClearCopiedCombatStatusEffects() {
    // Emptying a vector of pointers doesn't destroy the effects, so their messages are cleared
    // while the pointers are still at hand.
    for (StatusEffect* effect : _copiedCombatStatusEffects) effect->ClearMessages();
    _copiedCombatStatusEffects.clear();
}

void BaseCreatureStatusEffectManager::ApplyStatChangeTicksToSelf(StatTickPersistentEffectType event,
                                                                 int multiplier) {
    // The multiplier is passed on as it is, even when it is 0, as at the end of a turn with no
    // action points left. StealStatChangeTicks, in contrast, stops such a call itself.
    Manager()->ApplyStatChangeTicksToCreature(event, _baseCreature, multiplier);
}

void BaseCreatureStatusEffectManager::StealStatChangeTicks(StatStealPersistentEffectType event,
                                                           QuorvelEngine::BaseCreature* target,
                                                           int multiplier) {
    // Without a target there is nobody to steal from, and a multiplier of 0 comes from a fight in
    // which no wound was dealt.
    if (!target || multiplier < 1) return;
    for (StatusEffect* effect : StatusEffects()) effect->StealStatChangeTick(event, target, multiplier);
}

// Answers to the other rules.

std::vector<StatusEffect*> BaseCreatureStatusEffectManager::CombatStatusEffects() const {
    // The result is a copy, so a caller's loop isn't disturbed when effects are added or removed
    // meanwhile.
    std::vector<StatusEffect*> effects = StatusEffects().Snapshot();
    effects.insert(effects.end(), _copiedCombatStatusEffects.begin(), _copiedCombatStatusEffects.end());
    return effects;
}

// Whether any effect says yes; the rest aren't asked.
template <class Question>
bool BaseCreatureStatusEffectManager::Any(Question question) const {
    for (StatusEffect* effect : StatusEffects())
        if (question(effect)) return true;
    return false;
}

// Adds up the answers of the creature's own effects, without the copied ones. Answers of 2, 0 and
// -1 give 1, and no effects give 0.
template <class Question>
int BaseCreatureStatusEffectManager::Sum(Question question) const {
    int sum = 0;
    for (StatusEffect* effect : StatusEffects()) sum += question(effect);
    return sum;
}

// The lists of all combat effects, joined.
template <class Element, class Question>
std::vector<Element> BaseCreatureStatusEffectManager::Join(Question question) const {
    // Duplicates are kept: two effects that return the same symbol put it in the list twice.
    std::vector<Element> all;
    for (StatusEffect* effect : CombatStatusEffects()) {
        const std::vector<Element> some = question(effect);
        all.insert(all.end(), some.begin(), some.end());
    }
    return all;
}

bool BaseCreatureStatusEffectManager::DoesGrantSpecialStatus(SpecialStatusType type, PhaseType phase,
                                                             const Tile* tile) const {
    // Phase and tile come from the caller and not from the creature, so the question can be put
    // for another moment or place.
    return Any([=](StatusEffect* effect) { return effect->WouldGrantSpecialStatus(type, phase, tile); });
}

void BaseCreatureStatusEffectManager::AddSpecialStatusesToCreature(QuorvelEngine::BaseCreature* creature) {
    for (StatusEffect* effect : StatusEffects()) effect->AddSpecialStatusToCreature(creature);
}

void BaseCreatureStatusEffectManager::OnSetStat(CreatureStatsType type, int& change) {
    // The effects share one variable, so each starts from what the one before left: if the first
    // turns a change of 2 into 3, the second sees 3.
    for (StatusEffect* effect : StatusEffects()) effect->ChangeStatChange(type, change);
}

int BaseCreatureStatusEffectManager::GetTemporaryStatChange(CreatureStatsType type) const {
    return Sum([=](StatusEffect* effect) { return effect->GetSelfStatChange(type); });
}

int BaseCreatureStatusEffectManager::ActionPointsLostWith(const Card& worn) const {
    const int brought = Sum([&](StatusEffect* effect) {
        // Cards are compared by address, so another card of the same kind doesn't count as the
        // worn one.
        return effect->Card() == &worn ? effect->GetSelfStatChange(CreatureStatsType::RefillActionPoints) : 0;
    });
    // A card that brings 2 takes 1 when 1 is present, and 2 when 3 are present. One that lowers
    // the refill sums below 0 and takes nothing. The present points must not be negative, since
    // std::clamp needs an upper bound no smaller than the lower. The loss is only worked out here;
    // the stat stays as it is.
    return std::clamp(brought, 0, _baseCreature->BaseCreatureStats()->ActionPoints());
}

void BaseCreatureStatusEffectManager::ChangeSymbolResolution(DiceResolution& resolution, DiceSymbol symbol,
                                                             RollResolveType resolveType) const {
    // Own effects amend the resolution before copied ones, and a later effect sees the result of
    // the earlier.
    for (StatusEffect* effect : CombatStatusEffects())
        effect->ChangeSymbolResolution(resolution, symbol, resolveType);
}

void BaseCreatureStatusEffectManager::ChangeOpponentSymbolResolution(DiceResolution& resolution,
                                                                     DiceSymbol symbol,
                                                                     RollResolveType resolveType) const {
    for (StatusEffect* effect : CombatStatusEffects())
        effect->ChangeOpponentSymbolResolution(resolution, symbol, resolveType);
}

std::vector<DiceSymbol> BaseCreatureStatusEffectManager::GetExplodes(
    const StatusEffectSituation& situation) const {
    // Capturing the situation by reference is fine, because Join calls the lambda before it
    // returns.
    return Join<DiceSymbol>([&](StatusEffect* effect) { return effect->GetExplodes(situation); });
}

std::vector<DiceSymbol> BaseCreatureStatusEffectManager::GetLimitedExplodes(
    const StatusEffectSituation& situation) const {
    return Join<DiceSymbol>([&](StatusEffect* effect) { return effect->GetLimitedExplodes(situation); });
}

bool BaseCreatureStatusEffectManager::ResolveBonusExplode(CardType burnedCardType) const {
    bool grantsExplode = false;
    // The loop goes on after a yes, unlike Any, so that ResolveBonusExplode runs on every combat
    // effect. Several yeses still give a single true.
    for (StatusEffect* effect : CombatStatusEffects())
        if (effect->ResolveBonusExplode(burnedCardType)) grantsExplode = true;
    return grantsExplode;
}

std::vector<DiceSymbolFlag> BaseCreatureStatusEffectManager::GetLimitedResolutions(
    RollResolveType resolveType, DiceResolution resolution, const StatusEffectSituation& situation) const {
    return Join<DiceSymbolFlag>([&](StatusEffect* effect) {
        return effect->GetLimitedResolutions(resolveType, resolution, situation);
    });
}

std::vector<DiceSymbolFlag> BaseCreatureStatusEffectManager::GetLimitedMissResolutions(
    RollResolveType resolveType, DiceResolution resolution, const StatusEffectSituation& situation) const {
    return Join<DiceSymbolFlag>([&](StatusEffect* effect) {
        return effect->GetLimitedMissResolutions(resolveType, resolution, situation);
    });
}

std::vector<StatusEffect*> BaseCreatureStatusEffectManager::ChangeCombatStat(
    QuorvelEngine::BaseCreature* fighter, QuorvelEngine::BaseCreature* opponent) {
    std::vector<StatusEffect*> changing;
    // Each effect is called even after another has changed the stat, so the result may name
    // several effects, or none.
    for (StatusEffect* effect : CombatStatusEffects())
        if (effect->ChangeCombatStat(fighter, opponent)) changing.push_back(effect);
    return changing;
}

void BaseCreatureStatusEffectManager::PreCombatOpponentEffect(QuorvelEngine::BaseCreature* creature,
                                                              QuorvelEngine::BaseCreature* opponent,
                                                              const TransactionPtr& onCompleteTransaction) {
    // The same transaction is handed to each effect in turn. Copied effects take no part here,
    // though they do in ChangeCombatStat.
    for (StatusEffect* effect : StatusEffects())
        effect->PreCombatOpponentEffect(creature, opponent, onCompleteTransaction);
}

bool BaseCreatureStatusEffectManager::DoesNegateHarmfulTileEffects(const Tile* tile) const {
    return Any([=](StatusEffect* effect) { return effect->DoesNegateHarmfulTileEffects(tile); });
}

int BaseCreatureStatusEffectManager::BonusSettlementCount() const {
    return Sum([](StatusEffect* effect) { return effect->BonusSettlementCount(); });
}

int BaseCreatureStatusEffectManager::QuestBonus() const {
    return Sum([](StatusEffect* effect) { return effect->QuestBonus(); });
}

bool BaseCreatureStatusEffectManager::DoesUnlockExploreTable(int exploreTableId) const {
    return Any([=](StatusEffect* effect) { return effect->DoesUnlockExploreTable(exploreTableId); });
}

DiceSymbol BaseCreatureStatusEffectManager::CardSymbolChange(DiceSymbol symbol) const {
    for (StatusEffect* effect : StatusEffects()) {
        const DiceSymbol changed = effect->CardSymbolChange(symbol);
        // An effect that changes nothing returns the symbol it was given. The first real change
        // wins and changes don't chain: once one effect turns a symbol into a second, no other
        // effect can turn that into a third.
        if (changed != symbol) return changed;
    }
    return symbol;
}

void BaseCreatureStatusEffectManager::ChangeCardCost(int& cost, const Card* card) const {
    // Here changes do add up, unlike in CardSymbolChange: two effects that each take 1 off a cost
    // of 3 leave 1.
    for (StatusEffect* effect : StatusEffects()) effect->ChangeCardCost(cost, card);
}

bool BaseCreatureStatusEffectManager::CardInRange(const Card* card, Pos fromPos, Pos toPos) const {
    return Any([=](StatusEffect* effect) { return effect->CardInRange(card, fromPos, toPos); });
}

bool BaseCreatureStatusEffectManager::CanKeepCard(Card* card) {
    // Stopping at the first yes matters here, because asking leaves a mark on the effect. Going on
    // would let a second effect remember the same card.
    return Any([=](StatusEffect* effect) { return effect->CanKeepCard(card); });
}

bool BaseCreatureStatusEffectManager::HaveUnequippedCard(const Card* card) const {
    return Any([=](StatusEffect* effect) { return effect->HaveUnequippedCard(card); });
}

// No field of this class is listed, so _baseCreature and the copied effects aren't saved through
// this line.
SAVED_MEMBERS_OF(BaseCreatureStatusEffectManager, IStatusEffectManager)

}  // namespace Veskaran::QuorvelEngine
