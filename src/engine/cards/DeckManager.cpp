/*
 * Builds the five shared decks, keeps a list of the cards in the match and routes each request to
 * the deck of the card's type. Calls made as the authority change the local deck and send an
 * event; the callbacks set up in Init repeat the change on the other peers and skip it on the
 * sender. Between a draw event and the delivery of its card, _cardToGive remembers which card is
 * still on its way. Saving stores each card's instance data with its asset id, and loading
 * rebuilds the cards before the decks look them up.
 */
#include "engine/cards/DeckManager.h"

#include <array>
#include <utility>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

// The card list itself isn't saved; the dictionary holds what is needed to make the cards again.
SAVED_MEMBERS(DeckManager, _itemDeck, _trickeryDeck, _spellDeck, _treasureDeck, _followerDeck,
              _serializedCardInfoDictionary)

namespace {

// Hands come from these.
constexpr std::array CoreDeckTypes{CardType::Item, CardType::Spell, CardType::Trickery};

// Null for an asset the game data no longer has, which matters for saved matches.
const Card* GetCardTemplate(GameDatabaseAssetId assetId) {
    return EngineDataManager::Instance()->GetAsset<Card>(assetId);
}

bool IsAuthority() { return BaseGame::Instance()->IsAuthority(); }

// The sender has made the change already, whoever is the authority by now.
bool IsNews() { return NetworkGameEvent::Current().FromPlayer != BaseGame::Instance()->LocalPlayerId(); }

}  // namespace

void DeckManager::Init() {
    using namespace NetworkGameEvents;
    ShuffleDeck::RegisterCallback(this, &DeckManager::OnShuffleDeck);
    SetupDeck::RegisterCallback(this, &DeckManager::OnSetupDeck);
    // Both ways of recycling end in the same handler: RecycleDiscardPileAsAuthority sends this
    // event, RecycleDiscardPileSync the one above.
    SetupDeckAsAuthority::RegisterCallback(this, &DeckManager::OnSetupDeck);
    SetupPlayerDeck::RegisterCallback(this, &DeckManager::OnSetupPlayerDeck);
    ExcludeCard::RegisterCallback(this, &DeckManager::OnExcludeCard);
    NetworkGameEvents::IncludeCard::RegisterCallback(this, &DeckManager::OnIncludeCard);
    DrawCard::RegisterCallback(this, &DeckManager::OnDrawCard);
    // The qualifier is needed because the member function of the same name would hide the event.
    NetworkGameEvents::CreateTemporaryCard::RegisterCallback(this, &DeckManager::OnCreateTemporaryCard);
}

void DeckManager::Reset() {
    // Only the deck pointers are dropped. GetDeck then returns null and AllDecks an empty list,
    // while the card list stays until Setup or a load clears it.
    _itemDeck = _trickeryDeck = _spellDeck = _treasureDeck = _followerDeck = nullptr;
}

void DeckManager::Setup(const std::vector<const Card*>& cards, bool shuffleDecks, Random& random) {
    Common::ObjectRegion& objects = BaseGame::Instance()->Objects();
    _cardList.clear();
    _itemDeck = objects.New<Deck>(PlayerId::Invalid, CardType::Item);
    _spellDeck = objects.New<Deck>(PlayerId::Invalid, CardType::Spell);
    _trickeryDeck = objects.New<Deck>(PlayerId::Invalid, CardType::Trickery);
    _treasureDeck = objects.New<Deck>(PlayerId::Invalid, CardType::Treasure);
    _followerDeck = objects.New<Deck>(PlayerId::Invalid, CardType::Follower);

    for (const Card* card : cards) AddCopies(card);
    // All decks draw on the same random source one after another, so changing their order here
    // changes how they are shuffled for a given seed.
    if (shuffleDecks)
        for (Deck* deck : {_itemDeck, _spellDeck, _trickeryDeck, _treasureDeck, _followerDeck})
            deck->Shuffle(random);
    // Reads the card list, so it has to follow the making of the copies.
    BuildRandomGrantedCardCategories();
}

void DeckManager::AddCopies(const Card* card) {
    Deck* deck = GetDeck(card->Type());
    if (!deck) {
        // A type without a deck is fine as long as the card asks for no copies; the warning is for
        // copies that would be lost.
        Log::CheckWarn(LogTag::Deck, card->DeckCount() == 0, "No deck takes the {1} copies of card {0}", card,
                       card->DeckCount());
        return;
    }
    for (int i = 0; i < card->DeckCount(); ++i) {
        // Each copy is a card with an id of its own. A DeckCount of 3 makes three cards that share
        // one asset id.
        const InstanceId instanceId = BaseGame::Instance()->GenerateSyncInstanceId();
        deck->AddCard(AddCard(*card, CardInstanceData(instanceId, false, card->OriginalSymbol())));
    }
}

Card* DeckManager::AddCard(const Card& card, const CardInstanceData& instanceData) {
    // Being in this list is what makes a card findable by id, whichever pile or hand holds it.
    return _cardList.emplace_back(BaseGame::Instance()->Objects().New<Card>(card, instanceData));
}

void DeckManager::BuildRandomGrantedCardCategories() {
    using enum RandomGrantedCardCategory;
    // The keys are set up front, so a category without cards still has an entry with an empty
    // list.
    _randomGrantedCardCategoryDictionary = {{RotSpell, {}}, {SpellPeril, {}}, {TrickeryPeril, {}}};
    auto& categories = _randomGrantedCardCategoryDictionary;
    for (const Card* card : _cardList) {
        // Temporary cards are passed over, so a rebuild after loading isn't swayed by cards that
        // were made during play.
        if (card->IsTemporary()) continue;
        const bool isSpell = card->Type() == CardType::Spell;
        const bool isPeril = card->Action() == CardAction::Peril;
        // The tests don't exclude each other: a Peril spell whose cost is a gain of Rot lands in
        // both spell categories. Copies count one by one, so a card with three copies is listed
        // three times.
        if (isSpell && card->Cost().Type == CardCostType::Gain &&
            card->Cost().StatsType == CreatureStatsType::Rot)
            categories[RotSpell].push_back(card->AssetId);
        if (isSpell && isPeril) categories[SpellPeril].push_back(card->AssetId);
        if (card->Type() == CardType::Trickery && isPeril) categories[TrickeryPeril].push_back(card->AssetId);
    }
}

// Finding decks and cards.

std::vector<Deck*> DeckManager::AllDecks() const {
    std::vector<Deck*> decks{_followerDeck, _itemDeck, _treasureDeck, _spellDeck, _trickeryDeck};
    // Callers can loop without null checks, even before Setup or after Reset.
    std::erase(decks, nullptr);
    return decks;
}

// The player is ignored, as everyone shares the same five decks.
Deck* DeckManager::GetDeck(CardType cardType, PlayerId) const {
    switch (cardType) {
        case CardType::Follower: return _followerDeck;
        case CardType::Item: return _itemDeck;
        case CardType::Treasure: return _treasureDeck;
        case CardType::Spell: return _spellDeck;
        case CardType::Trickery: return _trickeryDeck;
        // Also catches CardType::Invalid, so a failed lookup of a card's type ends in a null deck
        // and the callers do nothing.
        default: return nullptr;
    }
}

Card* DeckManager::GetCardByInstanceId(InstanceId instanceId) const {
    // Covers every card in the list, temporary ones included, and not just those in a pile.
    return Common::FindBy(_cardList, instanceId, &Card::InstanceId);
}

CardType DeckManager::GetCardType(GameDatabaseAssetId assetId) const {
    const Card* card = GetCardTemplate(assetId);
    return card ? card->Type() : CardType::Invalid;
}

CardType DeckManager::GetCardType(InstanceId instanceId) const {
    const Card* card = GetCardByInstanceId(instanceId);
    return card ? card->Type() : CardType::Invalid;
}

Card* DeckManager::PeekNextCardFromDeck(CardType cardType, PlayerId playerId) const {
    const Deck* deck = GetDeck(cardType, playerId);
    return deck ? deck->PeekNextCard() : nullptr;
}

Card* DeckManager::PeekCard(GameDatabaseAssetId assetId, CardLocation location, PlayerId playerId) const {
    const Deck* deck = GetDeck(GetCardType(assetId), playerId);
    return deck ? deck->PeekCard(assetId, location) : nullptr;
}

Card* DeckManager::PeekCard(InstanceId instanceId, CardLocation location) const {
    for (const Deck* deck : AllDecks())
        if (Card* card = deck->PeekCard(instanceId, location)) return card;
    return nullptr;
}

int DeckManager::GetCardCount(GameDatabaseAssetId assetId) const {
    // Adds up the draw piles only; cards in hands, set aside or discarded don't count.
    int count = 0;
    for (const Deck* deck : AllDecks()) count += deck->GetCardCount(assetId);
    return count;
}

GameDatabaseAssetId DeckManager::GetRandomCardAssetId(CardType cardType) const {
    std::vector<GameDatabaseAssetId> assetIds;
    // Chooses among the configured cards, not the copies in play, so DeckCount has no weight and a
    // card can come up even when its copies are all drawn.
    for (const Card* card : BaseGame::Instance()->Config()->CardList)
        if (card->Type() == cardType) assetIds.push_back(card->AssetId);
    return BaseGame::Instance()->GameplayRandom().Pick(assetIds);
}

// The card's own deck, when the card is in its draw pile.
Deck* DeckManager::GetDeckToDrawFrom(const Card* card, PlayerId playerId) const {
    Deck* deck = card ? GetDeck(card->Type(), playerId) : nullptr;
    // Being of the right type isn't enough: a card that is already in a hand or discarded gives
    // null, which stops a second draw.
    return deck && deck->PeekCard(card->InstanceId()) ? deck : nullptr;
}

// Drawing and setting aside.

bool DeckManager::FillsHands(CardType cardType) { return Common::Contains(CoreDeckTypes, cardType); }

void DeckManager::DealStartCards(Player* player, DealCardsMethod method) {
    // With this method no cards are dealt here, and no new hand is expected.
    if (method == DealCardsMethod::Draw) return;
    // Comes before the authority check, because each peer has to expect the hand that only the
    // authority deals.
    player->ExpectNewHand();
    if (!IsAuthority()) return;
    Random& random = BaseGame::Instance()->GameplayRandom();
    const int typeCount = int(CoreDeckTypes.size());
    const bool isRotating = method == DealCardsMethod::Rotating;
    // Rotating picks a random first type and then goes round in order. A start at 2 with a
    // capacity of 5 gives Trickery, Item, Spell, Trickery, Item.
    int index = isRotating ? random.Next(0, typeCount) : 0;
    const int capacity = player->CardCapacity();
    for (int i = 0; i < capacity; ++i) {
        // Otherwise each card gets a type of its own at random, and the step at the end of the
        // loop has no effect.
        if (!isRotating) index = random.Next(0, typeCount);
        player->DrawNextCardFromDeckAsAuthority(CoreDeckTypes[size_t(index)], CardSource::Draw,
                                                CardDisplayState::Idle);
        index = (index + 1) % typeCount;
    }
}

Card* DeckManager::DrawCardAsAuthority(InstanceId instanceId, PlayerId playerId) {
    Card* card = GetCardByInstanceId(instanceId);
    Deck* deck = GetDeckToDrawFrom(card, playerId);
    // An unknown card, or one that isn't in its draw pile, ends here before anything is sent.
    if (!deck) return nullptr;
    deck->DrawCardAsAuthority(card, playerId);
    return card;
}

Card* DeckManager::TakeDrawnCardAsClient(InstanceId instanceId, PlayerId playerId) {
    // The card has reached its player. If it stayed marked, the next draw event would put it back
    // on the pile while it is in a hand.
    if (instanceId == _cardToGive) _cardToGive = InstanceId::Invalid;
    const Deck* deck = GetDeck(GetCardType(instanceId), playerId);
    return deck ? deck->TakeDrawnCard(instanceId) : nullptr;
}

void DeckManager::ExcludeCardAsAuthority(InstanceId instanceId, PlayerId playerId) {
    Card* card = GetCardByInstanceId(instanceId);
    if (Deck* deck = GetDeckToDrawFrom(card, playerId)) deck->ExcludeCardAsAuthority(card, playerId);
}

Card* DeckManager::TakeExcludedCard(InstanceId instanceId, PlayerId playerId) {
    Deck* deck = GetDeck(GetCardType(instanceId), playerId);
    return deck ? deck->TakeExcludedCard(instanceId) : nullptr;
}

void DeckManager::IncludeCardAsAuthority(InstanceId instanceId, PlayerId playerId) {
    Deck* deck = GetDeck(GetCardType(instanceId), playerId);
    // Nothing is sent unless the card really went back into the pile.
    if (!deck || !deck->IncludeCard(instanceId)) return;
    NetworkGameEvents::IncludeCard::SendAsAuthority(playerId, deck->CardType(), instanceId);
    // Follows the include event, since the shuffled order already names the card. A peer still
    // without it in the pile would find no match and skip that entry.
    deck->ShuffleDeckAsAuthority();
}

Card* DeckManager::CreateTemporaryCard(GameDatabaseAssetId assetId, InstanceId instanceId) {
    const Card* card = GetCardTemplate(assetId);
    if (!Log::CheckWarn(LogTag::Deck, card != nullptr, "There is no card with asset id {0} to make a copy of",
                        assetId))
        return nullptr;
    // The card joins the card list but no deck, so it can be found by id and never drawn.
    return AddCard(*card, CardInstanceData(instanceId, true, card->OriginalSymbol()));
}

Card* DeckManager::CreateTemporaryCardAsAuthority(GameDatabaseAssetId assetId, InstanceId instanceId,
                                                  PlayerId playerId) {
    Card* card = CreateTemporaryCard(assetId, instanceId);
    // No event goes out for an unknown asset, as there is no card to repeat.
    if (card) NetworkGameEvents::CreateTemporaryCard::SendAsAuthority(playerId, assetId, instanceId);
    return card;
}

void DeckManager::GiveDiscardedCard(Card* card, PlayerId playerId) {
    // A temporary card belongs to no deck and must not come back through a recycled pile.
    if (card->IsTemporary()) return;
    // The symbol is reset before the card can be recycled and drawn by someone else.
    card->ResetSymbol();
    if (Deck* deck = GetDeck(card->Type(), playerId)) deck->AddToDiscardPile(card);
}

void DeckManager::GiveDiscardedCards(const std::vector<Card*>& cards, PlayerId playerId) {
    for (Card* card : cards) GiveDiscardedCard(card, playerId);
}

void DeckManager::RecycleDiscardPileAsAuthority(CardType cardType, PlayerId playerId) {
    Deck* deck = GetDeck(cardType, playerId);
    if (!deck || !IsAuthority()) return;
    const std::optional<PileOrder> order = deck->RecycleDiscardPileAsAuthority();
    // The absent second order leaves the receivers' excluded cards alone, and the true tells them
    // to recycle their own discards before sorting.
    NetworkGameEvents::SetupDeckAsAuthority::SendAsAuthority(playerId, cardType, order, std::nullopt, true);
}

void DeckManager::RecycleDiscardPileSync(CardType cardType) {
    Deck* deck = GetDeck(cardType);
    if (!deck) return;
    // Unlike the method above, this one runs on past the authority check: a peer without authority
    // gets no order here and still calls Sync.
    const std::optional<PileOrder> order = deck->RecycleDiscardPileAsAuthority();
    NetworkGameEvents::SetupDeck::Sync(PlayerId::Invalid, cardType, order, std::nullopt, true);
}

// The other peers repeat what the authority has done to its own decks before it told them.

void DeckManager::OnShuffleDeck(PlayerId deckPlayerId, CardType cardType, const PileOrder& order) {
    Deck* deck = GetDeck(cardType, deckPlayerId);
    // The sender's pile already lies in this order, so only the others sort.
    if (deck && IsNews()) deck->SetupDeckFromNetworkInfo(order, std::nullopt, false);
}

void DeckManager::OnSetupDeck(PlayerId deckPlayerId, CardType cardType, const std::optional<PileOrder>& order,
                              const std::optional<PileOrder>& excludedOrder, bool discardRecycled) {
    Deck* deck = GetDeck(cardType, deckPlayerId);
    if (deck && IsNews()) deck->SetupDeckFromNetworkInfo(order, excludedOrder, discardRecycled);
}

// Players draw from the core decks, whatever cards they chose.
void DeckManager::OnSetupPlayerDeck() {}

void DeckManager::OnExcludeCard(PlayerId deckPlayerId, CardType cardType, InstanceId instanceId,
                                const std::optional<PileOrder>& order, PlayerId playerId) {
    Deck* deck = GetDeck(cardType, deckPlayerId);
    if (deck && IsNews()) {
        // The card is set aside first because the order was made without it; still in the pile, it
        // would be left over and end up on top.
        if (Card* card = deck->PeekCard(instanceId)) deck->ExcludeCard(card, playerId);
        // An order comes along only when the exclusion emptied the pile and the authority
        // recycled, hence the true.
        if (order) deck->SetupDeckFromNetworkInfo(order, std::nullopt, true);
    }
}

void DeckManager::OnIncludeCard(PlayerId playerId, CardType cardType, InstanceId instanceId) {
    Deck* deck = GetDeck(cardType, playerId);
    // The card goes to the bottom for now; the shuffle event that the authority sends next settles
    // its place.
    if (deck && IsNews()) deck->IncludeCard(instanceId);
}

void DeckManager::OnDrawCard(PlayerId deckPlayerId, CardType deckCardType, InstanceId instanceId,
                             const std::optional<PileOrder>& order, PlayerId playerId) {
    // A player who is dealt a card gets it at once. A card that nobody got goes back, or it would be lost to
    // all.
    Deck* last = BaseGame::Instance()->IsMultiplayer() ? GetDeck(GetCardType(_cardToGive)) : nullptr;
    // This happens before the new draw, so the same card can be drawn again by this very event. If
    // card 7 was never taken when the event for card 9 arrives, 7 returns to the top and then 9 is
    // drawn.
    if (last) last->PutBackDrawnCard(_cardToGive);
    Deck* deck = GetDeck(deckCardType, deckPlayerId);
    const bool isNews = IsNews();
    // The sender has reserved the card already and must not look for it in the pile again.
    // Elsewhere the draw counts only if the local pile had the card.
    const bool isDrawn = !isNews || (deck && deck->DrawCardAsClient(instanceId, playerId));
    _cardToGive = isDrawn ? instanceId : InstanceId::Invalid;
    // Applied after the draw, since the order describes the pile without the drawn card.
    if (deck && isNews && order) deck->SetupDeckFromNetworkInfo(order, std::nullopt, true);
}

void DeckManager::OnCreateTemporaryCard(PlayerId, GameDatabaseAssetId assetId, InstanceId instanceId) {
    // Each peer counts in a row of its own, so the card can't pass for one of another's making.
    const bool isOwnId =
        int32_t(instanceId) % BaseGame::InstanceIdIncrement == int(NetworkGameEvent::Current().FromPlayer);
    // An id belongs to the sender if its remainder by the increment is the sender's number: with
    // an increment of 10, id 23 could come only from peer 3. Anything else makes no card.
    if (IsNews() && isOwnId) CreateTemporaryCard(assetId, instanceId);
}

// Saving.

void DeckManager::OnSaveGamePreSerialize() {
    // Cleared first, so that cards from an earlier save don't linger.
    _serializedCardInfoDictionary.Clear();
    for (const Card* card : _cardList)
        _serializedCardInfoDictionary.Add(*card->InstanceData(), card->AssetId);
    for (Deck* deck : AllDecks()) deck->OnSaveGamePreSerialize();
}

void DeckManager::DropGoneCards(std::vector<InstanceId>& gone) {
    // The dictionary is emptied into a local copy, because the loop puts the surviving entries
    // back while it runs.
    const auto saved = std::exchange(_serializedCardInfoDictionary, {});
    for (const auto& [instanceData, assetId] : saved) {
        if (GetCardTemplate(assetId)) {
            _serializedCardInfoDictionary.Add(instanceData, assetId);
            continue;
        }
        Log::Warn(LogTag::Deck, "The saved match has a card that is gone: {0}", assetId);
        // The ids are added to the caller's list. The decks need no cleaning, as they skip ids
        // without a card when they load.
        gone.push_back(instanceData.InstanceId);
    }
}

void DeckManager::OnSaveGameDeserialized() {
    _cardList.clear();
    // The template is used without a null check, so DropGoneCards has to run first if an asset may
    // have disappeared.
    for (const auto& [instanceData, assetId] : _serializedCardInfoDictionary)
        AddCard(*GetCardTemplate(assetId), instanceData);
    BuildRandomGrantedCardCategories();
    // Comes last, because the decks turn their saved ids into cards through the list that was just
    // rebuilt.
    for (Deck* deck : AllDecks()) deck->OnSaveGameDeserialized();
}

}  // namespace Veskaran::QuorvelEngine
