/*
 * Keeps a creature's equipment lists, its slots and the effects of what it carries in step.
 * Equipping finds a slot first, unequips the card that may be in it, and only then starts the new
 * card's effects; unequipping passes the card on to where its destination says and ends its
 * effects. A card in a slot is held three times, in _equippedCards, in the item or follower list
 * and in the slot itself, and PutCardInSlot and BaseCreature::UnequipCard change all three
 * together. Temporary starting cards arrive by network event, so that peers share one set of
 * random results.
 */
#include <algorithm>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/EquippableCardEffects.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/loadout/LoadoutItemEffects.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/events/NetworkGameEvents.h"

// What creatures carry: items and followers in numbered slots, and loadout items.
namespace Veskaran::QuorvelEngine {

const LoadoutItem* BaseCreature::GetFirstLoadoutItem(LoadoutItemType type) const {
    return Common::FindBy(_loadoutItems, type, &LoadoutItem::Type);
}

void BaseCreature::EquipLoadoutItem(const LoadoutItem* loadoutItem) {
    if (!loadoutItem) return;
    _loadoutItems.push_back(loadoutItem);
    _loadoutItemEffects->EquipLoadoutItemEffect(loadoutItem);
}

// King treasures count as treasures too; followers sit in another list and are not counted.
int BaseCreature::EquippedTreasureCount() const {
    return int(std::ranges::count_if(_equippedItems, [](const Card* card) {
        return card->Type() == CardType::Treasure || card->Type() == CardType::KingTreasure;
    }));
}

Card* BaseCreature::GetEquippedCard(QuorvelEngine::InstanceId cardInstanceId) const {
    return Common::FindBy(_equippedCards, cardInstanceId, &Card::InstanceId);
}

// Any type but Follower reads the item slots, even one that can't be equipped. An index outside
// the slots gives null: with three slots, -1 and 3 both do.
Card* BaseCreature::GetCardInSlot(CardType cardType, int slotIndex) const {
    const Slots& slots = cardType == CardType::Follower ? _equippedFollowerSlots : _equippedItemSlots;
    return slotIndex >= 0 && slotIndex < int(slots.size()) ? slots[size_t(slotIndex)] : nullptr;
}

int BaseCreature::GetFirstAvailableItemSlot() const { return Common::IndexOf(_equippedItemSlots, nullptr); }
int BaseCreature::GetFirstAvailableFollowerSlot() const {
    return Common::IndexOf(_equippedFollowerSlots, nullptr);
}

// Null marks a card that takes no slot; EquipToSlot and UnequipCard test for it and skip the slot
// work.
BaseCreature::Slots* BaseCreature::SlotsFor(CardType cardType) {
    if (cardType == CardType::Follower) return &_equippedFollowerSlots;
    return Card::IsCardTypeEquippableItem(cardType) ? &_equippedItemSlots : nullptr;
}

// Expects an equippable card, an index in range and an empty slot, and EquipToSlot sees to all
// three. Writing over a card would leave it in the lists without a slot.
void BaseCreature::PutCardInSlot(Card* card, int slotIndex) {
    (card->Type() == CardType::Follower ? _equippedFollowers : _equippedItems).push_back(card);
    _equippedCards.push_back(card);
    (*SlotsFor(card->Type()))[size_t(slotIndex)] = card;
}

// Starts the effects only. Slot and transaction go unused here, as Creature::EquipCard has dealt
// with them before it calls this.
void BaseCreature::EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                             const PrecalculatedEffects& precalculatedEffects, int, TransactionPtr) {
    _equippableCardEffects->EquipEffect(card, statPaidInfo, precalculatedEffects);
}

void BaseCreature::UnequipCard(Card* card, UnequippedCardDestination destination, TransactionPtr) {
    if (Slots* slots = SlotsFor(card->Type())) {
        std::erase(_equippedCards, card);
        std::erase(card->Type() == CardType::Follower ? _equippedFollowers : _equippedItems, card);
        std::ranges::replace(*slots, card, static_cast<Card*>(nullptr));
    }
    // Kept and StolenBySelf put the card back in the hand of the hero's player; a creature without
    // a hero has none, and the card just leaves it.
    const bool returnsToHand = destination == UnequippedCardDestination::Kept ||
                               destination == UnequippedCardDestination::StolenBySelf;
    if (returnsToHand && BaseHero())
        BaseHero()->BasePlayer()->AddCard(card, CardSource::Unequip, CardDisplayState::Idle);
    StatusEffectManager()->UnequipCard(card);
}

Card* BaseCreature::Squire() const {
    // Stays null when no effect grants Squire; otherwise the call fills in the effect, which leads
    // to its card.
    StatusEffect* squire = nullptr;
    StatusEffectManager()->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::Squire, squire);
    return squire ? squire->Card() : nullptr;
}

void BaseCreature::ActivateSquire(Card* squireCard) {
    UnequipCard(squireCard, UnequippedCardDestination::Sacrificed, nullptr);
}

bool Creature::HasCardEquipped(GameDatabaseAssetId cardAssetId) const {
    return std::ranges::any_of(EquippedCards(),
                               [&](const Card* card) { return card->AssetId == cardAssetId; });
}

void Creature::EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                         const PrecalculatedEffects& precalculatedEffects, int slotIndex,
                         TransactionPtr onCompleteTransaction) {
    // The slot comes first, so that a replaced card has lost its effects before the new card's
    // begin.
    EquipToSlot(card, slotIndex, onCompleteTransaction);
    BaseCreature::EquipCard(card, statPaidInfo, precalculatedEffects, slotIndex, nullptr);
    // Some effects count what is equipped.
    UpdateStatusEffects();
}

void Creature::EquipToSlot(Card* card, int slotIndex, TransactionPtr onCompleteTransaction) {
    const Slots* slots = SlotsFor(card->Type());
    if (!slots) return;
    // An index of -1 asks for any slot, and one out of range is treated alike. With three slots,
    // index 5 becomes -1 and then the first empty slot; if all are full, IndexOf's -1 is raised to
    // 0 and the card in slot 0 is replaced.
    if (slotIndex < -1 || slotIndex >= int(slots->size())) {
        Log::Warn(LogTag::Gameplay, "{0} has no slot {1} for {2}; another one is taken", this, slotIndex,
                  card);
        slotIndex = -1;
    }
    if (slotIndex == -1) slotIndex = std::max(0, Common::IndexOf(*slots, nullptr));

    if (Card* replaced = (*slots)[size_t(slotIndex)]) {
        // A replaced follower is always discarded; other cards stay with the player if a status
        // effect allows it.
        const bool isKept = replaced->Type() != CardType::Follower &&
                            BaseCreatureStatusEffectManager()->CanKeepCard(replaced);
        // Read before the card goes, because the end of its effects may change both, and
        // LoseHealthOfBody is given the old values.
        const int health = _creatureStats->Health(), body = _creatureStats->Body();
        UnequipCard(replaced,
                    isKept ? UnequippedCardDestination::Kept : UnequippedCardDestination::Discarded,
                    nullptr);
        if (isKept) _creatureStats->LoseHealthOfBody(health, body);
    }
    PutCardInSlot(card, slotIndex);
    Message::EquipCard::Send(this, card, slotIndex, onCompleteTransaction, LogTag::Gameplay);
}

void Creature::UnequipCard(Card* card, UnequippedCardDestination destination,
                           TransactionPtr unequipTransaction) {
    const Slots* slots = SlotsFor(card->Type());
    // Looked up while the card is still in its slot, since the base call empties it and the last
    // message reports the index. A card that takes no slot reports 0.
    const int slotIndex = slots ? std::max(0, Common::IndexOf(*slots, card)) : 0;
    Message::PrepareToUnequipCard::Send(this, card, LogTag::Gameplay);
    GiveBackUnequippedCard(card, destination);
    BaseCreature::UnequipCard(card, destination, nullptr);
    Message::UnequipCard::Send(this, card, destination, slotIndex, unequipTransaction, LogTag::Gameplay);
    UpdateStatusEffects();
}

// Handles the destinations that lead to the decks: discard for Discarded and Sacrificed, the deck
// of the card's type for Fickle. Kept and StolenBySelf are dealt with in
// BaseCreature::UnequipCard, and a Stolen card is passed to nobody here. A creature without a
// player uses PlayerId::Invalid.
void Creature::GiveBackUnequippedCard(Card* card, UnequippedCardDestination destination) {
    DeckManager* decks = BaseGame::Instance()->DeckManager();
    const Player* player = _hero ? _hero->Player() : nullptr;
    const PlayerId playerId = player ? player->Info().Id : PlayerId::Invalid;
    if (destination == UnequippedCardDestination::Discarded ||
        destination == UnequippedCardDestination::Sacrificed)
        decks->GiveDiscardedCard(card, playerId);
    if (destination != UnequippedCardDestination::Fickle) return;

    Log::CheckWarn(LogTag::Gameplay, card->ExcludeFromDeck(),
                   "Fickle card is not marked as 'ExcludeFromDeck', when it should be.");
    if (Deck* deck = decks->GetDeck(card->Type(), playerId)) deck->AddCard(card);
}

void Creature::ActivateSquire(Card* squireCard) {
    Message::ActivatedSquire::Send(this, squireCard, LogTag::Combat);
    BaseCreature::ActivateSquire(squireCard);
}

void Creature::EquipStartingCards() {
    BaseGame* game = BaseGame::Instance();
    CreatureManager* creatures = game->CreatureManager();
    for (GameDatabaseAssetId cardAssetId : creatures->GetInitialEquippedTemporaryCardsForCreature(this)) {
        const auto* card = EngineDataManager::Instance()->GetAsset<Card>(cardAssetId);
        if (!card) {
            Log::Error(LogTag::Gameplay, "{0} starts with an unknown card {1}", this, cardAssetId);
            // An unknown id is skipped before Expect, so nobody waits for an event that won't be
            // sent.
            continue;
        }
        // The event is expected on the authority and elsewhere alike, but only the authority rolls
        // the effects and sends it, so the random results are the same everywhere. The card read
        // here only serves as input for those rolls; the equipped one is made in
        // CreatureManager::OnCreatureEquipTemporaryCard.
        NetworkGameEvents::CreatureEquipTemporaryCard::Expect(InstanceId(), cardAssetId);
        if (!game->IsAuthority()) continue;
        const PrecalculatedEffects effects = PrecalculateCardEffects(card, game->GameplayRandom());
        NetworkGameEvents::CreatureEquipTemporaryCard::SendPeer(InstanceId(), cardAssetId, effects,
                                                                game->GenerateInstanceId());
    }
    if (_hero) creatures->ChooseAndExcludeRandomInitialEquippedDeckCardsForHero(_hero);
}

void Creature::EquipStartingLoadoutItems() {
    for (const LoadoutItem* item :
         BaseGame::Instance()->CreatureManager()->GetInitialLoadoutItemsForCreature(this))
        EquipLoadoutItem(item);
}

}  // namespace Veskaran::QuorvelEngine
