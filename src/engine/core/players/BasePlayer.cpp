/*
 * Keeps a hand of cards and carries each card from there to the discard pile, the fire or a slot
 * of the creature. The hand itself is the only state held here; costs, slots, status effects and
 * death are left to the card and the creature. Cards enter through AddCard, which may send a
 * clingy one straight on to ForceEquipCard. A simulation runs the same paths, but skips the steps
 * that would change a real card or the real deck.
 */
#include "engine/core/players/BasePlayer.h"

#include <algorithm>
#include <functional>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/creatures/stats/StatChangeInfo.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"

namespace Veskaran::QuorvelEngine {

BaseHero* BasePlayer::BaseHero() const {
    const QuorvelEngine::BaseCreature* creature = BaseCreature();
    return creature ? creature->BaseHero() : nullptr;
}

// A player without a creature counts as real, not as a simulation.
bool BasePlayer::IsSim() const { return BaseCreature() && BaseCreature()->IsSim(); }

// Without a creature the capacity is 0. Nothing here compares it with the hand, so AddCard can
// take the hand beyond it.
int BasePlayer::CardCapacity() const {
    const QuorvelEngine::BaseCreature* creature = BaseCreature();
    return creature ? creature->BaseCreatureStats()->Wits() : 0;
}

// The card must be in the hand before OnAddCard hears of it and before a clingy one is equipped,
// because EquipForcedCard takes it out of the hand again. A null card is ignored, but a card
// already held would be entered a second time.
void BasePlayer::AddCard(Card* newCard, CardSource cardSource, CardDisplayState displayState) {
    if (!newCard) return;
    if (!IsSim()) {
        newCard->SetSource(cardSource);
        // Whatever had claimed the card elsewhere has come to nothing.
        newCard->SetReservedForNetworkEvent(false);
    }
    _cards.push_back(newCard);
    OnAddCard(newCard, cardSource, displayState);
    if (!IsSim()) newCard->ChangeSymbolTemporarily(BaseCreature());
    if (!newCard->Clingy()) return;

    // A clingy card goes back to where it hung.
    if (cardSource == CardSource::Unequip)
        ForceEquipCard(newCard, ForceEquipCardSource::Unequip);
    else if (cardSource == CardSource::Stolen)
        ForceEquipCard(newCard, ForceEquipCardSource::Stolen);
    else
        Log::Warn("Clingy card {0} added to hand with source {1}, expected Stolen or Unequip to force equip.",
                  newCard, cardSource);
}

void BasePlayer::AddCards(const std::vector<Card*>& cards, CardSource cardSource,
                          CardDisplayState displayState) {
    for (Card* card : cards) AddCard(card, cardSource, displayState);
}

// A card that is not in the hand is passed over without notice. Otherwise one entry goes and the
// rest keep their order.
void BasePlayer::RemoveCard(Card* card) {
    const auto found = std::find(_cards.begin(), _cards.end(), card);
    if (found != _cards.end()) _cards.erase(found);
}

void BasePlayer::DiscardCard(Card* card) {
    RemoveCard(card);
    // In a simulation the card just leaves the hand; the discard pile belongs to the real match.
    // Otherwise the pile receives the card whether or not the hand had it.
    if (!IsSim()) BaseGame::Instance()->DeckManager()->GiveDiscardedCard(card, Info().Id);
}

// A card that is just being played or taken no longer counts as held.
void BasePlayer::DiscardCards(int count) {
    // DiscardCard erases from _cards, so the loop has to run over a copy. The oldest cards go
    // first: with A, B and C in hand, B reserved and a count of 1, only A is discarded. A count of
    // 5 would discard A and C and leave B, which is also what DiscardAllCards does with reserved
    // cards.
    std::vector<Card*> held = _cards;
    std::erase_if(held, std::mem_fn(&Card::ReservedForNetworkEvent));
    for (Card* card : held)
        if (count-- > 0) DiscardCard(card);
}

void BasePlayer::OnPlayCard(const Card* card) {
    BaseCreature()->BaseSpecialStatusManager()->OnCardPlayed(card);
    BaseCreature()->BaseCreatureStatusEffectManager()->OnCardPlayed(card);
}

// The status effects hear of the card twice, first as a peril and then as a played card, while the
// special statuses hear only the second.
void BasePlayer::OnPlayCardAsPeril(const Card* card) {
    BaseCreature()->BaseCreatureStatusEffectManager()->OnCardPlayedAsPeril(card);
    OnPlayCard(card);
}

void BasePlayer::StartPerilCardBurning() { BaseCreature()->StartCardBurning(CardBurnContext::Perils); }

void BasePlayer::CompletePerilCardBurning() { BaseCreature()->CompleteCardBurning(CardBurnContext::Perils); }

void BasePlayer::OnEndPerilChallenge(PerilChallengeResult) { BaseCreature()->OnEndPerilChallenge(); }

void BasePlayer::BurnCardInternal(Card* card) {
    RemoveCard(card);
    BaseCreature()->BurnCard(card);
}

void BasePlayer::ForceEquipCard(Card* card, ForceEquipCardSource source) {
    const QuorvelEngine::BaseCreature* creature = BaseCreature();
    int slotIndex = card->Type() == CardType::Follower ? creature->GetFirstAvailableFollowerSlot()
                                                       : creature->GetFirstAvailableItemSlot();
    // A negative index means that no slot is free. The flag has to be taken here, since slotIndex
    // is about to be overwritten.
    const bool equippingOver = slotIndex < 0;
    if (equippingOver) {
        // Every peer draws for itself, and the same card must give way everywhere.
        BaseGame* game = BaseGame::Instance();
        // Each number taken moves a generator on. A simulation uses GameplayRandom, so that it
        // leaves the sequence that the peers must share where it was.
        Random& random = IsSim() ? game->GameplayRandom() : game->SyncRandom();
        slotIndex = random.NextInt() % QuorvelEngine::BaseCreature::MaxItemSlots;
    }
    ForceEquipCardSync(card, slotIndex, equippingOver, source);
}

// Takes the card from the hand, pays for it, and passes what was paid to the other overload, which
// charges nothing itself.
void BasePlayer::EquipCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex) {
    RemoveCard(card);
    const CardCost::Payment payment = card->Cost().Apply(this, card);
    EquipCard(card, payment.StatPaidInfo, precalculatedEffects, slotIndex);
    // The price may cost the creature its life. The card is equipped first and the death follows,
    // so the equip still finds the creature as the payment left it.
    if (payment.CardCostKilledUs) BaseCreature()->Kill(CreatureHealthChangeSource::None);
}

void BasePlayer::EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                           const PrecalculatedEffects& precalculatedEffects, int slotIndex) {
    BaseCreature()->EquipCard(card, statPaidInfo, precalculatedEffects, slotIndex, nullptr);
}

void BasePlayer::EquipForcedCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex,
                                 ForceEquipCardSource source) {
    // For these two sources the card has passed through the hand, where AddCard put it; it must
    // not stay there and hang in a slot as well.
    if (source == ForceEquipCardSource::Stolen || source == ForceEquipCardSource::Unequip) RemoveCard(card);
    // A forced equip is free. Gold merely fills the field for the stat, as both amounts are 0, and
    // the overload called next never looks at the card's cost.
    const StatChangeInfo nothingPaid{CreatureStatsType::Gold, 0, 0};
    EquipCard(card, nothingPaid, precalculatedEffects, slotIndex);
}

}  // namespace Veskaran::QuorvelEngine
