
/*
 * Carries out the consumable effects that take, drop, grant or alter a creature's cards. The lose
 * and steal effects pass the chosen ids and one group of the target's cards to DropCards or
 * TakeCards, which look the cards up and then move them one by one. Each move tries the target's
 * equipment first and the hand second, and only cards that were really moved are returned. The two
 * hand effects use that result to lift the network reservations.
 */
#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// A copy has reserved none.
void ClearReservations(const BasePlayer* holder, const std::vector<Card*>& cards) {
    if (holder->IsSim()) return;
    for (Card* card : cards) card->SetReservedForNetworkEvent(false);
}

// The cards with these ids, in the order of the ids.
std::vector<Card*> FindCards(const std::vector<InstanceId>& cardIds, const std::vector<Card*>& cards) {
    // This list is separate from the searched one, so the hand or the equipment may change while
    // the found cards are moved. An id without a card is skipped.
    std::vector<Card*> found;
    for (const InstanceId cardId : cardIds)
        if (Card* card = Common::FindBy(cards, cardId, &Card::InstanceId)) found.push_back(card);
    return found;
}

}  // namespace

std::vector<Card*> ConsumableEffect::TakeCards(BaseCreature* stealer, const CardIds& cardIds,
                                               const std::vector<Card*>& targetCards) {
    const bool isSelfSteal = stealer == _target;
    std::vector<Card*> taken = FindCards(cardIds, targetCards);
    // The predicate does the taking itself, once for each card, and a card it couldn't take drops
    // out of the result.
    std::erase_if(taken, [&](Card* card) { return !TakeFromTarget(card, isSelfSteal); });
    if (isSelfSteal) return taken;

    BaseHero* thief = stealer ? stealer->BaseHero() : nullptr;
    if (!thief) {
        // With no hero to receive them, the cards go to the discard piles, except those of a Sim
        // target, which are only returned.
        if (!_target->IsSim())
            BaseGame::Instance()->DeckManager()->GiveDiscardedCards(taken, PlayerId::Invalid);
        return taken;
    }
    const bool isLocalVictim = _player && _player == BaseGame::Instance()->LocalPlayer();
    thief->BasePlayer()->AddCards(taken, CardSource::Stolen,
                                  isLocalVictim ? CardDisplayState::Idle : CardDisplayState::CardDrawFocused);
    return taken;
}

bool ConsumableEffect::TakeFromTarget(Card* card, bool isSelfSteal) {
    if (_target->GetEquippedCard(card->InstanceId())) {
        _target->UnequipCard(
            card, isSelfSteal ? UnequippedCardDestination::StolenBySelf : UnequippedCardDestination::Stolen,
            nullptr);
        return true;
    }
    // Without a player only equipment can be taken. A card that is neither equipped nor in the
    // hand is refused.
    if (!_player || !Common::Contains(_player->Cards(), card)) return false;
    // On a self-steal the card stays in the hand and still counts as taken.
    if (!isSelfSteal) _player->RemoveCard(card);
    return true;
}

std::vector<Card*> ConsumableEffect::DropCards(const CardIds& cardIds,
                                               const std::vector<Card*>& targetCards) {
    std::vector<Card*> dropped = FindCards(cardIds, targetCards);
    std::erase_if(dropped, [&](Card* card) { return !DropFromTarget(card); });
    return dropped;
}

bool ConsumableEffect::DropFromTarget(Card* card) {
    if (_target->GetEquippedCard(card->InstanceId())) {
        _target->UnequipCard(card, UnequippedCardDestination::Discarded, nullptr);
        return true;
    }
    if (!_player || !Common::Contains(_player->Cards(), card)) return false;
    _player->DiscardCard(card);
    return true;
}

void ConsumableEffect::LoseCards() {
    // DropCards runs first, so only the cards it really dropped lose their reservation.
    if (_player) ClearReservations(_player, DropCards(ChosenCardIds(), _player->Cards()));
}
void ConsumableEffect::LoseEquippedFollowers() { DropCards(ChosenCardIds(), _target->EquippedFollowers()); }
void ConsumableEffect::LoseEquippedItems() { DropCards(ChosenCardIds(), _target->EquippedItems()); }

void ConsumableEffect::StealCards() {
    if (_player) ClearReservations(_player, TakeCards(_source, ChosenCardIds(), _player->Cards()));
}
void ConsumableEffect::StealEquippedFollowers() {
    TakeCards(_source, ChosenCardIds(), _target->EquippedFollowers());
}
void ConsumableEffect::StealEquippedItems() { TakeCards(_source, ChosenCardIds(), _target->EquippedItems()); }

// The target is its own stealer, so the items come off as StolenBySelf and TakeCards passes them
// to no hero.
void ConsumableEffect::Stripped() {
    CardIds cardIds;
    for (const Card* card : _target->EquippedItems()) cardIds.push_back(card->InstanceId());
    TakeCards(_target, cardIds, _target->EquippedItems());
}

void ConsumableEffect::GrantTemporaryCards() {
    if (!_player || !_record.AssetIds) return;
    for (const GameDatabaseAssetId assetId : *_record.AssetIds) {
        // Each peer registers the draw it has to expect before the authority adds the card. An
        // asset id listed twice grants two cards.
        if (!_player->IsSim())
            NetworkGameEvents::PlayerDrawTemporaryCard::Expect(_player->Info().Id, assetId);
        if (BaseGame::Instance()->IsAuthority())
            _player->AddTemporaryCardAsAuthority(assetId, CardSource::Card, CardDisplayState::Idle);
    }
}

void ConsumableEffect::ChangeHandSymbols(DiceSymbol symbol) {
    // A Sim player's hand keeps its symbols.
    if (!_player || _player->IsSim()) return;
    for (Card* card : _player->Cards()) {
        card->ChangeSymbolPermanently(symbol);
        card->ChangeSymbolTemporarily(_target);
    }
}

}  // namespace Veskaran::QuorvelEngine
