#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/cards/CardCost.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/PreGameConfig.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/core/players/PlayerMessages.h"

namespace Veskaran::QuorvelEngine {

// One seat of the match: it leads a hero, holds a hand of cards and takes turns.
class Player : public BasePlayer, public ITurnTaker {
public:
    using Message = PlayerMessages;

    // The seat's kind, name and network identity.
    const PlayerInfo& Info() const override { return _info; }
    void SetName(std::string name) { _info.Name = std::move(name); }
    void SetHostPlayerId(PlayerId hostPlayerId) { _info.HostPlayerId = hostPlayerId; }
    QuorvelEngine::PreGameConfig& PreGameConfig() { return _preGameConfig; }
    const QuorvelEngine::PreGameConfig& PreGameConfig() const { return _preGameConfig; }
    PlayerGameplayRecord* GameplayRecord() const { return _gameplayRecord; }
    QuorvelEngine::PlayerGameState PlayerGameState() const { return _playerGameState; }
    void SetPlayerGameState(QuorvelEngine::PlayerGameState value);
    std::string ToString() const override;

    // The hero's creature on the board.
    QuorvelEngine::Creature* Creature() const override { return _creature; }
    QuorvelEngine::BaseCreature* BaseCreature() const override;
    QuorvelEngine::Hero* Hero() const;

    // Life of a seat.
    virtual void Setup(QuorvelEngine::Hero* hero);
    virtual void Reset();
    void ClearMessageRegister();
    // Goes on with the hero, the hand and the turn of a human who has left.
    virtual void SetupFromRemotePlayer(Player* disconnectedPlayer);
    virtual void OnSaveGamePreSerialize();
    virtual void OnSaveGameDeserialized();

    // How far a human's departure has been dealt with: seen by this peer, known to every peer, handed over to
    // a computer player; and whether the seat was the authority.
    bool IsDisconnectedLocal = false;
    bool IsDisconnected = false;
    bool IsDisconnectedRecover = false;
    bool IsDisconnectedAuthority = false;

    // The player as a turn taker.
    TurnTakerId Id() const override { return TurnTakerId(int32_t(_info.Id)); }
    Player* AsPlayer() override { return this; }
    int TurnPriority() const override { return _turnPriority; }
    void SetTurnPriority(int value) { _turnPriority = value; }
    const std::vector<PhaseType>& ActivePhases() const override { return _activePhases; }
    QuorvelEngine::TurnState TurnState() const override { return _turnState; }
    void SetTurnState(QuorvelEngine::TurnState value) override;
    bool IsOnTurn() const override { return ITurnTaker::IsOnTurn(); }
    bool IncreaseCircadianPeriod() const override { return true; }
    bool ForcedToEndTurn() const override { return _forcedToEndTurn; }
    // Only the authority's word counts; elsewhere nothing changes.
    void SetForcedToEndTurn(bool value) override;
    // Turns that the player has started.
    int SelfTurnCount() const { return _selfTurnCount; }
    // Actions other than ending the turn that the human at this device has taken.
    int ActionCount() const { return _actionCount; }
    void SetActionCount(int value) { _actionCount = value; }

    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void ProcessTurnStarted(TileEncounterType encounterType, TileEncounterResult encounterResult) override;
    void ProcessActionCompleted(TileEncounterType encounterType,
                                TileEncounterResult encounterResult) override;
    void ProcessTurnEnded(TileEncounterType encounterType, TileEncounterResult encounterResult) override;
    void EndTurn(TransactionPtr completeEndTurnTransaction) override;

    // The draw at the start of a turn.
    bool CardDrawEnabled() const { return _cardDrawEnabled; }
    void SetCardDrawEnabled(bool value) { _cardDrawEnabled = value; }
    bool IsDrawingCards() const { return _drawCardsTransaction != nullptr; }
    bool MayDrawCard() const { return IsDrawingCards() && int(Cards().size()) < _handToFill; }
    virtual void DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction);
    void DrawCardsFromDecksComplete();

    // Rumours lead to quests. Without a transaction nobody waits for the choice.
    virtual void ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction);
    void ForceChooseRumourComplete();
    void ChooseRandomRumour(ResultTransactionPtr<bool> chooseRumourTransaction);
    void RequestSelectRumour(Rumour* rumour, ResultTransactionPtr<bool> onCompleteTransaction);
    void QuestSpawnCompleted(bool success);

    // Confirmations of a move; the hosting peer answers with a match event.
    void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) override;
    void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                              ConfirmationAction processConfirmationAction) override;
    void ProcessMovementConfirmation(bool confirmed);
    // Whether an encounter waits for the player's draw, rumour or confirmation.
    bool HasPendingRequest() const {
        return _drawCardsTransaction || _forceChooseRumourTransaction || _processMovementConfirmationAction;
    }

    // The hand.
    Card* FindCardByInstanceId(InstanceId cardInstanceId) const;
    bool HasCard(const Card* card) const;
    // The authority picks the card; its match event brings it into the hand on every peer.
    void DrawNextCardFromDeck(CardType deckCardType, CardSource cardSource,
                              CardDisplayState displayState) override;
    // Called on every peer where the authority deals the player as many cards as he may hold.
    void ExpectNewHand() const;
    void DrawNextCardFromDeckAsAuthority(CardType deckCardType, CardSource cardSource,
                                         CardDisplayState displayState);
    void DrawCardAsAuthority(InstanceId cardInstanceId, CardSource cardSource, CardDisplayState displayState);
    void OnDrawCard(InstanceId cardInstanceId, CardDisplayState displayState, CardSource cardSource);
    void AddTemporaryCardAsAuthority(GameDatabaseAssetId cardAssetId, CardSource cardSource,
                                     CardDisplayState displayState) override;
    void OnAddCard(Card* newCard, CardSource cardSource, CardDisplayState displayState) override;
    void RemoveCard(Card* card) override;
    void DiscardCard(Card* card) override;
    void DiscardCards(int count) override;
    // Takes cards out of the hand for somebody else.
    void TakeCard(Card* card);
    std::vector<Card*> TakeAllCards();
    void UpdateCardData() override;

    // Card actions. Every peer runs them when the match event of a verified request arrives.
    void BurnCard(Card* card);
    void OnBurnCard(InstanceId cardInstanceId);
    void BurnCardFailed(InstanceId cardInstanceId, bool attemptReroll);
    void OnDevourCard(InstanceId cardInstanceId);
    void DevourCardFailed(InstanceId cardInstanceId);
    void BrewCard(const std::vector<const Card*>& brewableCards, const std::vector<DiceSymbol>& brewedSymbols,
                  TransactionPtr brewTransaction) override;

    void EquipCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex) override;
    void EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                   const PrecalculatedEffects& precalculatedEffects, int slotIndex) override;
    void EquipCardFailed(Card* card);
    void ForceEquipCardSync(Card* card, int forceEquipSlotIndex, bool equippingOver,
                            ForceEquipCardSource source) override;
    void OnForceEquipCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex,
                          bool equippingOver, ForceEquipCardSource source, TransactionPtr networkTransaction);
    void ForceUnequipCardSync(Card* card, UnequippedCardDestination destination);
    void OnForceUnequipCard(Card* card, UnequippedCardDestination destination,
                            TransactionPtr networkTransaction);
    // Completed when the next forced equip or unequip is over.
    void SetForceEquipCardCompleteTransaction(TransactionPtr transaction);
    void SetForceUnequipCardCompleteTransaction(TransactionPtr transaction);

    void PlayCardOnCreature(Card* card, QuorvelEngine::Creature* creature,
                            const PrecalculatedEffects& precalculatedEffects,
                            ResultTransactionPtr<CardEffectResult> onCompleteTransaction);
    void PlayCardOnTile(Card* card, Tile* tile, const PrecalculatedEffects& precalculatedEffects,
                        TransactionPtr onCompleteTransaction);
    void PlayCardAsPeril(Card* card, Tile* targetTile, InstanceId perilInstanceId);
    void PlayCardOnCreatureFailed(Card* card, QuorvelEngine::Creature* targetCreature);
    void PlayCardOnTileFailed(Card* card, Tile* tile);
    void PlayCardAsPerilFailed(Card* card, Tile* tile);

    void StartPerilChallenge(Tile* tile, TileEncounter* tileEncounter,
                             std::function<void(PerilChallengeResult)> onComplete,
                             TransactionPtr networkTransaction) override;
    void TakePerilEffect(PerilChallenge* perilChallenge, TileEncounter* tileEncounter) override;
    // The card player is null when the peril's owner is gone.
    void OnTakePerilEffect(Card* card, QuorvelEngine::Creature* cardPlayer,
                           const StatChangeInfo& statPaidInfo, TileEncounter* tileEncounter, int failAmount,
                           const PrecalculatedEffects& precalculatedEffects,
                           ResultTransactionPtr<CardEffectResult> onCompleteTransaction);

protected:
    Player();
    Player(PlayerType type, const PlayerConfig& config);

    // Reads what is authored for the hero, where the seat's kind needs any.
    virtual void Init() {}
    virtual void InitMessageRegister();
    // One of the rumours on offer, of which there are some.
    virtual Rumour* PickRumour(const std::vector<Rumour*>& rumours) const;
    Common::MessageRegister& MessageRegister() { return _messageRegister; }

private:
    void OnDeathEnd(QuorvelEngine::Creature* creature);
    void OnStatsChanged(const CreatureStatsChange& change);
    void OnSettlementCountChanged(QuorvelEngine::Hero* hero);
    void UpdateCardCosts();
    void ContinueTurnAsAuthority(TileEncounterResult encounterResult);

    // Reports a card that other peers have in this hand.
    Card* RequireCardInHand(InstanceId cardInstanceId, std::string_view operation) const;
    void GiveUsedCard(Card* card);
    CardCost::Payment PayForPlay(Card* card, bool isDiscarded);

    PlayerInfo _info;
    QuorvelEngine::PreGameConfig _preGameConfig;
    PlayerGameplayRecord* _gameplayRecord = nullptr;
    int _turnPriority = 0;
    std::vector<PhaseType> _activePhases;
    std::optional<std::vector<InstanceId>> _serializedCardInstanceIds;
    bool _cardDrawEnabled = true;
    QuorvelEngine::TurnState _turnState = QuorvelEngine::TurnState::OffTurn;
    QuorvelEngine::PlayerGameState _playerGameState = QuorvelEngine::PlayerGameState::Play;
    bool _forcedToEndTurn = false;
    int _selfTurnCount = 0;
    int _actionCount = 0;
    int _handToFill = 0;  // so many cards it may hold by drawing
    InstanceId _serializedHeroId;
    QuorvelEngine::Creature* _creature = nullptr;

    // Transactions that others wait for. A second request replaces the first without completing it.
    GameFlowTransactionPtr _drawCardsTransaction;
    GameFlowTransactionPtr _forceChooseRumourTransaction;
    GameFlowTransactionPtr _completeStartTurnTransaction;
    TransactionPtr _forceEquipCardTransaction;
    TransactionPtr _forceUnequipCardTransaction;
    ConfirmationAction _processMovementConfirmationAction;
    ResultTransactionPtr<bool> _rumourCompleteTransaction;

    Common::MessageRegister _messageRegister;

    SAVED_CLASS(Player)
};

}  // namespace Veskaran::QuorvelEngine
