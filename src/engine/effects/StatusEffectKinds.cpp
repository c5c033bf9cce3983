// The behaviour of the kinds of status effect outside the dice.

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectDelegates.h"
#include "engine/effects/kinds/Scout.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Passes null on, so a creature that may be missing can go in without a test, as
// _sourceBaseCreature does below.
BaseCreatureStats* StatsOf(const BaseCreature* creature) {
    return creature ? creature->BaseCreatureStats() : nullptr;
}

BasePlayer* PlayerOf(const BaseCreature* creature) {
    return creature && creature->BaseHero() ? creature->BaseHero()->BasePlayer() : nullptr;
}

}  // namespace

// Stats.

void StatusEffect::StatChangeTick(StatTickPersistentEffectType event, BaseCreature* creature,
                                  int multiplier) {
    if (event != _config.StatTickEffectType || !IsActiveOfType(PersistentEffectType::StatTickEffect)) return;
    // An effect from a card names its source creature as the effecter; for a loadout item it stays
    // null.
    BaseCreatureStats* effecter = _card ? StatsOf(_sourceBaseCreature) : nullptr;
    // Each change is applied to the creature passed in, scaled by the multiplier: an amount of -2
    // with a multiplier of 3 asks for a change of -6.
    for (const StatChangeConfig& change : _config.PeriodicStatChanges)
        creature->BaseCreatureStats()->ChangeStatRelative(change.StatsType, change.StatsAmount * multiplier,
                                                          {.HealthSource = HealthChangeSource(),
                                                           .ResourceSource = ResourceChangeSource(),
                                                           .Effecter = effecter,
                                                           .Card = _card,
                                                           .LoadoutItem = _loadoutItem});
    if (_card && !creature->IsSim())
        Message::RecurringEffectTriggered::Send(this, dynamic_cast<Creature*>(creature),
                                                CardSourceCreature());
}

void StatusEffect::StealStatChangeTick(StatStealPersistentEffectType event, BaseCreature* target,
                                       int multiplier) {
    if (event != _config.StatStealEffectType || !IsActiveOfType(PersistentEffectType::StatStealEffect))
        return;
    // For a card the target is asked for the counterpart of the source creature, instead of using
    // _sourceBaseCreature directly. For a loadout item the stealer is the creature that has the
    // effect.
    BaseCreatureStats* stealer =
        StatsOf(_card ? target->Counterpart(_sourceBaseCreature) : _affectedBaseCreature);
    // Without a stealer nothing is taken from the target either.
    if (!stealer) return;
    BaseCreatureStats* victim = target->BaseCreatureStats();
    for (const StatChangeConfig& change : _config.PeriodicStatChanges) {
        const int amount = change.StatsAmount * multiplier;
        if (_card)
            victim->StealStatViaCard(amount, change.StatsType, stealer, _card, CreatureStealType::Steal);
        else
            victim->StealStatViaLoadoutItem(amount, change.StatsType, stealer, _loadoutItem);
    }
}

void StatusEffect::ChangeStatChange(CreatureStatsType type, int& change) {
    if (!IsActiveOfType(PersistentEffectType::ChangeStatChange)) return;
    const StatusEffectChangeStatChangeConfig& amendment = _config.ChangeStatChangeConfig;
    // A missing requirement means that no change is amended, the opposite of an empty condition in
    // SymbolRule.
    if (!amendment.StatRequirement || !amendment.StatRequirement->IsMet(type, change)) return;
    // The change is amended in place, and the secondary change is worked out from the new value.
    // With a change of -3, ChangeToApply 1 and a multiplier of 2, change becomes -2 and the
    // secondary stat changes by -4.
    change += amendment.ChangeToApply;
    if (amendment.SecondaryChangeType != CreatureStatsType::None)
        _affectedBaseCreature->BaseCreatureStats()->ChangeStatRelative(
            amendment.SecondaryChangeType, amendment.SecondaryChangeMultiplier * change,
            {.HealthSource = HealthChangeSource(),
             .ResourceSource = ResourceChangeSource(),
             .Effecter = StatsOf(_sourceBaseCreature),
             .Card = _card});
}

const StatChangeConfig* StatusEffect::GetStatChange(CreatureStatsType type) const {
    return Common::FindBy(_statChanges, type, &StatChangeConfig::StatsType);
}

int StatusEffect::StatChangeWhenActive(PersistentEffectType effectType, CreatureStatsType type) const {
    // Most effects don't touch the stat at all, and finding out whether one is active costs more.
    const StatChangeConfig* change = Type() == effectType ? GetStatChange(type) : nullptr;
    return change && IsActive() ? change->StatsAmount : 0;
}

// Self and enemy changes need different types of effect, so for one effect at least one of the two
// getters gives 0.
int StatusEffect::GetSelfStatChange(CreatureStatsType type) const {
    return StatChangeWhenActive(PersistentEffectType::CharacterStats, type);
}

int StatusEffect::GetEnemyStatChange(CreatureStatsType type) const {
    return StatChangeWhenActive(PersistentEffectType::EnemyPenalty, type);
}

// Combat.

bool StatusEffect::ChangeCombatStat(BaseCreature* fighter, BaseCreature* opponent) {
    if (!IsActiveOfType(PersistentEffectType::ChangeCombatStat)) return false;
    auto* changeCombatStat = StatusEffectDelegates::Find(_config.ChangeCombatStatDelegateType);
    return changeCombatStat && changeCombatStat(fighter, opponent);
}

void StatusEffect::PreCombatOpponentEffect(BaseCreature* creature, BaseCreature* opponent,
                                           TransactionPtr onCompleteTransaction) {
    if (!IsActiveOfType(PersistentEffectType::PreCombatOpponentEffect)) return;
    if (auto* act = StatusEffectDelegates::Find(_config.PreCombatOpponentEffectDelegateType))
        act(creature, opponent, onCompleteTransaction);
}

void StatusEffect::AddSpecialStatusToCreature(BaseCreature* creature) {
    if (!IsActiveOfType(PersistentEffectType::OpponentSpecialStatusEndTurnEffect)) return;
    const SpecialStatusEffectConfigs& configs =
        BaseGame::Instance()->Config()->DefaultSpecialStatusEffectConfigs;
    if (const StatusEffectConfig* config =
            configs.GetSpecialStatusEffectConfig(_config.OpponentSpecialStatusType))
        creature->AddStatusEffect(*config);
    // Asks the creature rather than assuming that the effect took hold, so nothing is announced
    // when the status isn't active. A status that it had before is announced as well.
    if (!creature->IsSim() && creature->HasActiveStatus(_config.OpponentSpecialStatusType))
        Message::RecurringEffectTriggered::Send(this, dynamic_cast<Creature*>(creature),
                                                dynamic_cast<Creature*>(_affectedBaseCreature));
}

// Cards.

void StatusEffect::DrawCard(DrawCardPersistentEffectType event) {
    if (event != _config.DrawCardEffectType || !IsActiveOfType(PersistentEffectType::DrawCardEffect)) return;
    if (BasePlayer* player = PlayerOf(_affectedBaseCreature))
        player->DrawNextCardFromDeck(_config.CardTypeToDraw, CardSource(), CardDisplayState::Selected);
}

// Leaves the question whether the effect is active to the caller. Null means no change, which a
// returned symbol couldn't tell.
const DiceSymbol* StatusEffect::FindSymbolChange(DiceSymbol symbol) const {
    // The first match wins and changes aren't chained: with Sword to Moon and Moon to Sun listed,
    // Sword gives Moon.
    for (const StatusEffectSymbolChangeConfig& change : _config.CardSymbolChanges)
        if (change.FromSymbol == symbol) return &change.ToSymbol;
    return nullptr;
}

DiceSymbol StatusEffect::CardSymbolChange(DiceSymbol symbol) const {
    if (!IsActiveOfType(PersistentEffectType::ChangeCardSymbols)) return symbol;
    const DiceSymbol* changed = FindSymbolChange(symbol);
    return changed ? *changed : symbol;
}

void StatusEffect::ChangeCardCost(int& cost, const QuorvelEngine::Card* card) const {
    if (!IsActiveOfType(PersistentEffectType::CardCostEffect)) return;
    // The behaviour gets the effect itself too, since some read its creature or its count of
    // Trickery cards.
    if (auto* changeCardCost = StatusEffectDelegates::Find(_config.ChangeCardCostDelegateType))
        changeCardCost(cost, *this, card);
}

bool StatusEffect::CardInRange(const QuorvelEngine::Card* card, Pos fromPos, Pos toPos) const {
    if (!IsActiveOfType(PersistentEffectType::CardRangeEffect)) return false;
    auto* isInRange = StatusEffectDelegates::Find(_config.ChangeCardRangeDelegateType);
    return isInRange && isInRange(card, fromPos, toPos);
}

bool StatusEffect::CanKeepCard(QuorvelEngine::Card* card) {
    if (!IsActiveOfType(PersistentEffectType::KeepUnequippedCards)) return false;
    auto* isKept = StatusEffectDelegates::Find(_config.KeepUnequippedCardDelegateType);
    if (!isKept || !isKept(card)) return false;
    // This is more than a question: the kept card is remembered for HaveUnequippedCard to find.
    // One entry per card is enough, and lets a single erase in CheckUnequippedCards forget it.
    if (!Common::Contains(_unequippedCards, card)) _unequippedCards.push_back(card);
    return true;
}

// A card stays in the list while the effect is inactive, so it counts again once the effect is
// active.
bool StatusEffect::HaveUnequippedCard(const QuorvelEngine::Card* card) const {
    return Common::Contains(_unequippedCards, card) &&
           IsActiveOfType(PersistentEffectType::KeepUnequippedCards);
}

void StatusEffect::CheckUnequippedCards(Player* player, QuorvelEngine::Card* card, CardDisplayState,
                                        QuorvelEngine::CardSource cardSource) {
    // An unequipped card coming in is the very one to remember, so that source must not clear it.
    if (cardSource == CardSource::Unequip || player->BaseCreature() != _affectedBaseCreature) return;
    const auto found = std::find(_unequippedCards.begin(), _unequippedCards.end(), card);
    if (found == _unequippedCards.end()) return;
    // Erased before the cost is updated, or UnequippedCardsAreFree could still find the card and
    // make it cost 0.
    _unequippedCards.erase(found);
    card->UpdateCost(player->Hero());
}

// Doesn't ask whether the effect is active, so cards played while it's inactive count too.
// Otherwise an effect that becomes active later in the turn would discount a card that isn't the
// first.
bool StatusEffect::IsCountingTrickery() const {
    return Type() == PersistentEffectType::CardCostEffect &&
           _config.ChangeCardCostDelegateType ==
               StatusEffectChangeCardCostDelegateType::FirstTrickeryCardEachTurn1GoldDiscount;
}

void StatusEffect::TrackCardPlay(const QuorvelEngine::Card* card) {
    if (card->Type() == CardType::Trickery) SetTrickeryCardsPlayedThisTurn(_trickeryCardsPlayedThisTurn + 1);
}

void StatusEffect::ResetPerTurnCardPlay() { SetTrickeryCardsPlayedThisTurn(0); }

void StatusEffect::SetTrickeryCardsPlayedThisTurn(int count) {
    if (!IsCountingTrickery()) return;
    // The new count has to be in place before UpdateCardData, because the discount reads it when
    // costs are worked out.
    _trickeryCardsPlayedThisTurn = count;
    if (BasePlayer* player = PlayerOf(_affectedBaseCreature)) player->UpdateCardData();
}

// Board.

int StatusEffect::BonusSettlementCount() const {
    return IsActiveOfType(PersistentEffectType::BonusSettlements) ? _config.BonusSettlementCount : 0;
}

int StatusEffect::QuestBonus() const {
    return IsActiveOfType(PersistentEffectType::QuestBonus) ? _config.QuestBonus : 0;
}

// Null means that entry costs are left alone. The pointer leads into _config, so it's good only as
// long as the effect lives.
const StatusEffectTileEntryCost* StatusEffect::GetTileEntryCost() const {
    return IsActiveOfType(PersistentEffectType::TileEntryCost) ? &_config.TileEntryCost : nullptr;
}

bool StatusEffect::DoesUnlockExploreTable(int exploreTableId) const {
    return exploreTableId == int(_config.ExploreTable) && IsActiveOfType(PersistentEffectType::ExploreTable);
}

// Asks about the tile passed in, which needn't be the one the effect is on, in the current phase.
// The type is checked first to spare other effects that work.
bool StatusEffect::DoesNegateHarmfulTileEffects(const Tile* tile) const {
    if (Type() != PersistentEffectType::NegateHarmfulTileEffects) return false;
    StatusEffectSituation situation;
    situation.Phase = BaseGame::Instance()->TurnManager()->CurrentPhase();
    situation.MoveTo(tile);
    return IsActive(situation);
}

void StatusEffect::AddScoutedPosition(Pos pos) {
    // A change scouts or forgets every position that is there already.
    UpdateActive();
    Scout* scout = Scout::Of(_affectedBaseCreature);
    if (_isActive && scout) scout->ScoutPositionAndAdjacentPositions(pos);
    // Stored after UpdateActive: if the effect became active there with pos already in the list,
    // pos would be scouted twice. It's stored for an inactive effect too, so that becoming active
    // can scout it later.
    _scoutedPositions.push_back(pos);
}

void StatusEffect::RemoveScoutedPosition(Pos pos) {
    const auto found = std::find(_scoutedPositions.begin(), _scoutedPositions.end(), pos);
    if (found == _scoutedPositions.end()) return;
    // Runs before the erase, so an effect that has just become inactive forgets this position with
    // the others, and one that has just become active scouts it before it's unscouted below.
    // UpdateActive mustn't change the list itself, or found would no longer be valid.
    UpdateActive();
    _scoutedPositions.erase(found);
    Scout* scout = Scout::Of(_affectedBaseCreature);
    if (_isActive && scout) scout->UnscoutPositionAndAdjacentPositions(pos);
}

// Special statuses.

bool StatusEffect::CanProvideSpecialStatus(SpecialStatusType type) const {
    // Tells what the configuration allows, active or not. IsProvidingSpecialStatus adds the
    // present state, and WouldGrantSpecialStatus a phase and tile of the caller's choice.
    return Type() == PersistentEffectType::SpecialStatus &&
           Common::Contains(_config.SpecialStatusTypes, type);
}

bool StatusEffect::IsProvidingSpecialStatus(SpecialStatusType type) const {
    return CanProvideSpecialStatus(type) && IsActive();
}

bool StatusEffect::WouldGrantSpecialStatus(SpecialStatusType type, PhaseType phase, const Tile* tile) const {
    return CanProvideSpecialStatus(type) && IsActive(phase, tile);
}

}  // namespace Veskaran::QuorvelEngine
