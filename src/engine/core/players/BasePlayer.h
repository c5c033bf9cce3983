#pragma once

#include <functional>
#include <vector>

#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/core/players/PlayerInfo.h"

namespace Veskaran::QuorvelEngine {

struct StatChangeInfo;
struct StatusEffectTileEntryCost;

// The hand and the card operations that a player of the match shares with its copy in a simulation.
class BasePlayer : public Common::SavedObject {
public:
    using PrecalculatedEffects = std::vector<PrecalculatedEffect>;
    using ConfirmationAction = std::function<void(bool confirmed)>;

    virtual const PlayerInfo& Info() const = 0;
    virtual bool ForcedToEndTurn() const = 0;
    virtual void SetForcedToEndTurn(bool value) = 0;
    virtual QuorvelEngine::TurnState TurnState() const = 0;
    virtual void SetTurnState(QuorvelEngine::TurnState value) = 0;
    virtual bool IsOnTurn() const = 0;

    virtual QuorvelEngine::BaseCreature* BaseCreature() const = 0;
    QuorvelEngine::BaseHero* BaseHero() const;
    // A copy holds the real cards, and so must leave them as they are.
    bool IsSim() const;

    // The hand, in order of arrival.
    const std::vector<Card*>& Cards() const { return _cards; }
    bool HasCards() const { return !_cards.empty(); }
    // How many cards the hero's Wits allow in hand. Only draws respect it.
    int CardCapacity() const;

    void AddCard(Card* newCard, CardSource cardSource, CardDisplayState displayState);
    void AddCards(const std::vector<Card*>& cards, CardSource cardSource, CardDisplayState displayState);
    virtual void OnAddCard(Card* newCard, CardSource cardSource, CardDisplayState displayState) = 0;
    virtual void RemoveCard(Card* card);
    // Puts the card onto the discard pile of its deck.
    virtual void DiscardCard(Card* card);
    virtual void DiscardCards(int count);
    void DiscardAllCards() { DiscardCards(int(_cards.size())); }
    virtual void DrawNextCardFromDeck(CardType deckCardType, CardSource cardSource,
                                      CardDisplayState displayState) = 0;
    virtual void AddTemporaryCardAsAuthority(GameDatabaseAssetId cardAssetId, CardSource cardSource,
                                             CardDisplayState displayState) = 0;
    virtual void BrewCard(const std::vector<const Card*>& brewableCards,
                          const std::vector<DiceSymbol>& brewedSymbols, TransactionPtr brewTransaction) = 0;
    // Shows what the hero's status effects make of the hand's symbols and costs now.
    virtual void UpdateCardData() = 0;

    // The hero's statuses and effects hear of a card that it has played.
    void OnPlayCard(const Card* card);
    void OnPlayCardAsPeril(const Card* card);

    virtual void StartPerilChallenge(Tile* tile, TileEncounter* tileEncounter,
                                     std::function<void(PerilChallengeResult)> onComplete,
                                     TransactionPtr networkTransaction) = 0;
    virtual void StartPerilCardBurning();
    virtual void CompletePerilCardBurning();
    virtual void TakePerilEffect(PerilChallenge* perilChallenge, TileEncounter* tileEncounter) = 0;
    virtual void OnEndPerilChallenge(PerilChallengeResult result);

    virtual void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) = 0;
    virtual void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                                      ConfirmationAction processConfirmationAction) = 0;

    // Takes the first free slot of the card's kind, or any when all are taken.
    void ForceEquipCard(Card* card, ForceEquipCardSource source);
    virtual void ForceEquipCardSync(Card* card, int forceEquipSlotIndex, bool equippingOver,
                                    ForceEquipCardSource source) = 0;
    // The first pays the card's cost; the second is told what was paid.
    virtual void EquipCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex);
    virtual void EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                           const PrecalculatedEffects& precalculatedEffects, int slotIndex);

protected:
    BasePlayer() = default;

    void BurnCardInternal(Card* card);
    void EquipForcedCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex,
                         ForceEquipCardSource source);

    std::vector<Card*> _cards;
};

}  // namespace Veskaran::QuorvelEngine
