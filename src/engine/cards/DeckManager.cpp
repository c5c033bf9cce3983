#include "engine/cards/DeckManager.h"

#include "engine/cards/Card.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(DeckManager, _itemDeck, _trickeryDeck, _spellDeck, _treasureDeck, _followerDeck,
              _serializedCardInfoDictionary)

void DeckManager::Init() {}
void DeckManager::Reset() {}
void DeckManager::Setup(const std::vector<const Card*>&, bool, Random&) {}
std::vector<Deck*> DeckManager::AllDecks() const { return {}; }
Deck* DeckManager::GetDeck(CardType, PlayerId) const { return nullptr; }
Card* DeckManager::GetCardByInstanceId(InstanceId) const { return nullptr; }
CardType DeckManager::GetCardType(GameDatabaseAssetId) const { return CardType::Invalid; }
CardType DeckManager::GetCardType(InstanceId) const { return CardType::Invalid; }
Card* DeckManager::PeekNextCardFromDeck(CardType, PlayerId) const { return nullptr; }
Card* DeckManager::PeekCard(GameDatabaseAssetId, CardLocation, PlayerId) const { return nullptr; }
Card* DeckManager::PeekCard(InstanceId, CardLocation) const { return nullptr; }
int DeckManager::GetCardCount(GameDatabaseAssetId) const { return 0; }
GameDatabaseAssetId DeckManager::GetRandomCardAssetId(CardType) const { return {}; }
void DeckManager::DealStartCards(Player*, DealCardsMethod) {}
Card* DeckManager::DrawCardAsAuthority(InstanceId, PlayerId) { return nullptr; }
Card* DeckManager::TakeDrawnCardAsClient(InstanceId, PlayerId) { return nullptr; }
void DeckManager::ExcludeCardAsAuthority(InstanceId, PlayerId) {}
Card* DeckManager::TakeExcludedCard(InstanceId, PlayerId) { return nullptr; }
void DeckManager::IncludeCardAsAuthority(InstanceId, PlayerId) {}
Card* DeckManager::CreateTemporaryCard(GameDatabaseAssetId, InstanceId) { return nullptr; }
Card* DeckManager::CreateTemporaryCardAsAuthority(GameDatabaseAssetId, InstanceId, PlayerId) {
    return nullptr;
}
void DeckManager::GiveDiscardedCard(Card*, PlayerId) {}
void DeckManager::GiveDiscardedCards(const std::vector<Card*>&, PlayerId) {}
void DeckManager::RecycleDiscardPileAsAuthority(CardType, PlayerId) {}
void DeckManager::RecycleDiscardPileSync(CardType) {}
void DeckManager::OnSaveGamePreSerialize() {}
void DeckManager::OnSaveGameDeserialized() {}

}  // namespace Veskaran::QuorvelEngine
