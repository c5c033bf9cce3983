// What a player does with a card. Every peer runs these operations in the order of the match events; the
// checks before them are the player manager's.

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

// Burning, devouring and brewing.

void Player::BurnCard(Card* card) {
    // The die is set aside at once on this peer, before the others know of the attempt, so that it
    // isn't rolled in the meantime. If the burn is refused, TryBurnCard releases it.
    if (BaseDiceRollConfig* diceRollConfig = _creature->CurrentBaseDiceRollConfig())
        diceRollConfig->ReserveDieForBurning();
    NetworkGameEvents::PlayerBurnCardAttempt::SendPeer(_info.Id, card->InstanceId());
}

Card* Player::RequireCardInHand(InstanceId cardInstanceId, std::string_view operation) const {
    // Logs and returns null when the card is missing. Callers have to stop then, before they have
    // changed anything.
    Card* card = FindCardByInstanceId(cardInstanceId);
    if (!card)
        Log::Error("Player.{0} - card for instanceId {1} is null! This is due to a mismatch between clients",
                   operation, cardInstanceId);
    return card;
}

void Player::OnBurnCard(InstanceId cardInstanceId) {
    Card* card = RequireCardInHand(cardInstanceId, "OnBurnCard");
    if (!card) return;
    // PreBurnCard goes out while nothing has happened to the card yet. BurnCard follows once the
    // card has been burnt and handed to the deck manager, so listeners can rely on that state.
    Message::PreBurnCard::Send(this, card, LogTag::Player);
    BurnCardInternal(card);
    GiveUsedCard(card);
    Message::BurnCard::Send(this, card, LogTag::Player);
}

// Another peer may name a card that isn't in this hand. Then there is none to give back.
void Player::BurnCardFailed(InstanceId cardInstanceId, bool attemptReroll) {
    // TryBurnCard passes its isTooLate as attemptReroll: true when the dice had already been
    // launched, false when there was no die to give.
    if (Card* card = FindCardByInstanceId(cardInstanceId))
        Message::BurnCardFailed::Send(this, card, attemptReroll, LogTag::Player);
}

void Player::OnDevourCard(InstanceId cardInstanceId) {
    Card* card = RequireCardInHand(cardInstanceId, "OnDevourCard");
    if (!card) return;
    // The card is out of the hand before it is given away, so it is never in the hand and the
    // discard pile at once. The cauldron is used without a check, because VerifyDevourCardAttempt
    // has already found it.
    RemoveCard(card);
    Hero()->CauldronCrone()->DevourCard(card);
    GiveUsedCard(card);
    Message::DevourCard::Send(this, card, LogTag::Player);
}

void Player::DevourCardFailed(InstanceId cardInstanceId) {
    if (Card* card = FindCardByInstanceId(cardInstanceId))
        Message::DevourCardFailed::Send(this, card, LogTag::Player);
}

// Where players build their decks, a burnt or devoured card is gone for good.
void Player::GiveUsedCard(Card* card) {
    const BaseGame* game = BaseGame::Instance();
    // The mark is set before the card is handed over, so the deck manager gets a card that already
    // carries it. The card is handed over in either case.
    if (game->DeckBuilderEnabled()) card->SetExcludeFromDeck(true);
    game->DeckManager()->GiveDiscardedCard(card, _info.Id);
}

void Player::BrewCard(const std::vector<const Card*>& brewableCards,
                      const std::vector<DiceSymbol>& brewedSymbols, TransactionPtr brewTransaction) {
    // Pick needs at least one symbol and the fallback below at least one card. Nothing is drawn
    // from the shared random when either list is empty.
    if (brewableCards.empty() || brewedSymbols.empty()) return;
    // The shared random makes every peer brew the same symbol. Several cards may match it, and
    // FindBy then settles on one of them.
    const DiceSymbol symbol = BaseGame::Instance()->SyncRandom().Pick(brewedSymbols);
    const Card* cardToBrew = Common::FindBy(brewableCards, symbol, &Card::Symbol);
    if (!cardToBrew) {
        Log::Warn(
            "Couldn't find a card to brew that matches symbol {0} - brewing the first one in the list for "
            "the moment.",
            symbol);
        cardToBrew = brewableCards.front();
    }

    // Added before the message goes out, because a listener may complete the transaction right
    // away. The asset id is copied into the action, so the action doesn't need the card itself
    // when it runs.
    brewTransaction->InsertCompleteAction([this, cardAssetId = cardToBrew->AssetId] {
        // Each peer gets ready for the draw, but only the authority adds the card. The expectation
        // is set first, so that it is in place when the authority's draw comes.
        NetworkGameEvents::PlayerDrawTemporaryCard::Expect(_info.Id, cardAssetId);
        if (BaseGame::Instance()->IsAuthority())
            AddTemporaryCardAsAuthority(cardAssetId, CardSource::LoadoutItem, CardDisplayState::Idle);
    });
    Message::BrewCard::Send(this, cardToBrew, brewTransaction);
}

// Equipping.

void Player::EquipCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex) {
    // This overload begins an equip that the player chose and announces it as an action before the
    // base class takes over. The one below takes a cost that has been paid and reports the card
    // once the base class is done with it.
    Message::TakeAction::Send(this, PlayerActionType::EquipCard);
    BasePlayer::EquipCard(card, precalculatedEffects, slotIndex);
}

void Player::EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                       const PrecalculatedEffects& precalculatedEffects, int slotIndex) {
    BasePlayer::EquipCard(card, statPaidInfo, precalculatedEffects, slotIndex);
    Message::EquipCard::Send(this, card, LogTag::Player);
}

void Player::EquipCardFailed(Card* card) { Message::EquipCardFailed::Send(this, card, LogTag::Player); }

void Player::ForceEquipCardSync(Card* card, int forceEquipSlotIndex, bool equippingOver,
                                ForceEquipCardSource source) {
    // The random part is worked out once and travels with the event. OnForceEquipCard uses these
    // effects and draws none of its own.
    const PrecalculatedEffects effects =
        _creature->PrecalculateCardEffects(card, BaseGame::Instance()->SyncRandom());
    NetworkGameEvents::PlayerForcedEquipCard::SyncExact(_info.Id, card->InstanceId(), effects,
                                                        forceEquipSlotIndex, equippingOver, source);
}

void Player::OnForceEquipCard(Card* card, const PrecalculatedEffects& precalculatedEffects, int slotIndex,
                              bool equippingOver, ForceEquipCardSource source,
                              TransactionPtr networkTransaction) {
    // Accepted at once, since the equip may have to wait until listeners have shown it.
    networkTransaction->Accept();
    // The action may run after this method has returned, so it holds copies of its arguments, the
    // effects included. The card is equipped first, then whoever waits for the forced equip is
    // told, and the network event ends last.
    const TransactionPtr shown = SimpleTransaction::Create([=, this] {
        EquipForcedCard(card, precalculatedEffects, slotIndex, source);
        // The field is emptied before the transaction completes. A new one that is set during that
        // call therefore isn't lost, and the old one can't complete twice.
        if (const TransactionPtr waiting = std::exchange(_forceEquipCardTransaction, nullptr))
            waiting->Complete();
        networkTransaction->Complete();
    });
    Message::ForceEquipCard::Send(this, card, slotIndex, equippingOver, source, shown, LogTag::Player);
    // When no listener has accepted the transaction, there is nothing to wait for and the card is
    // equipped right here.
    CompleteUnlessAccepted(shown);
}

void Player::ForceUnequipCardSync(Card* card, UnequippedCardDestination destination) {
    NetworkGameEvents::PlayerForcedUnequipCard::SyncExact(_info.Id, card->InstanceId(), destination);
}

void Player::OnForceUnequipCard(Card* card, UnequippedCardDestination destination,
                                TransactionPtr networkTransaction) {
    networkTransaction->Accept();
    // The network event ends before the waiting transaction does, the other way round from the
    // forced equip. The field is again emptied before the call.
    const TransactionPtr unequipped = SimpleTransaction::Create([this, networkTransaction] {
        networkTransaction->Complete();
        if (const TransactionPtr waiting = std::exchange(_forceUnequipCardTransaction, nullptr))
            waiting->Complete();
    });
    // Listeners are only told here. The transaction goes to the creature instead, which decides
    // whether the unequip takes time.
    Message::ForceUnequipCard::Send(this, card, destination);
    _creature->UnequipCard(card, destination, unequipped);
    CompleteUnlessAccepted(unequipped);
}

void Player::SetForceEquipCardCompleteTransaction(TransactionPtr transaction) {
    // Accepted when it is stored, because it completes only later, when OnForceEquipCard has
    // equipped the card. Passing null leaves nobody waiting.
    if (transaction) transaction->Accept();
    _forceEquipCardTransaction = std::move(transaction);
}

void Player::SetForceUnequipCardCompleteTransaction(TransactionPtr transaction) {
    // The same arrangement for the forced unequip, completed by OnForceUnequipCard.
    if (transaction) transaction->Accept();
    _forceUnequipCardTransaction = std::move(transaction);
}

// Playing. The card leaves the hand before its cost is paid, the play is announced before the effect, and a
// hero whom the payment killed dies once the effect has started.

void Player::PlayCardOnCreature(Card* card, QuorvelEngine::Creature* creature,
                                const PrecalculatedEffects& precalculatedEffects,
                                ResultTransactionPtr<CardEffectResult> onCompleteTransaction) {
    // The payment is kept until the end: the effect needs to know what was paid, and
    // CardCostKilledUs is acted on only after the effect has been started.
    const CardCost::Payment payment = PayForPlay(card, true);
    Message::PlayCardOnCreature::Send(this, card, creature, nullptr, LogTag::Player);
    creature->TakeCardEffect(card, _creature, payment.StatPaidInfo, precalculatedEffects,
                             onCompleteTransaction);
    if (payment.CardCostKilledUs) _creature->Kill(CreatureHealthChangeSource::None);
    // The bounty depends on both the target and the card, and it goes to the hero who played the
    // card, not to the target.
    if (creature->IsKingsGuard() && card->GrantsBountyOnKingsGuard()) Hero()->ApplyBounty();
    OnPlayCard(card);
}

void Player::PlayCardOnTile(Card* card, Tile* tile, const PrecalculatedEffects& precalculatedEffects,
                            TransactionPtr onCompleteTransaction) {
    const CardCost::Payment payment = PayForPlay(card, true);
    Message::PlayCardOnTile::Send(this, card, tile, nullptr, LogTag::Player);
    // The caller's transaction goes straight to the tile's effects, which accept and complete it.
    // No result comes back to this method.
    tile->TileCardEffects()->ApplyEffect(card, _creature, payment.StatPaidInfo, precalculatedEffects,
                                         onCompleteTransaction);
    if (payment.CardCostKilledUs) _creature->Kill(CreatureHealthChangeSource::None);
    OnPlayCard(card);
}

void Player::PlayCardAsPeril(Card* card, Tile* targetTile, InstanceId perilInstanceId) {
    // With false the card isn't discarded, as it is about to lie on the tile.
    const CardCost::Payment payment = PayForPlay(card, false);
    Message::PlayCardAsPeril::Send(this, card, targetTile, nullptr, LogTag::Player);
    // What was paid is stored with the peril, because its effect comes only when somebody meets
    // it, long after this payment.
    targetTile->AddPeril(card, this, perilInstanceId, payment.StatPaidInfo);
    if (payment.CardCostKilledUs) _creature->Kill(CreatureHealthChangeSource::None);
    OnPlayCardAsPeril(card);
}

// A peril stays on its tile and reaches the discard pile from there.
CardCost::Payment Player::PayForPlay(Card* card, bool isDiscarded) {
    Message::TakeAction::Send(this, PlayerActionType::PlayCard);
    // The cost is applied last, so it sees the player's cards without this one. The returned
    // payment tells the caller what was paid and whether it was deadly. The caller has to deal
    // with a death, as nothing is killed here.
    RemoveCard(card);
    if (isDiscarded) BaseGame::Instance()->DeckManager()->GiveDiscardedCard(card, _info.Id);
    return card->Cost().Apply(this, card);
}

// The three failure methods only send a message: the card stays where it is and no cost is paid.
// The target is null here when it has left the board.
void Player::PlayCardOnCreatureFailed(Card* card, QuorvelEngine::Creature* targetCreature) {
    Message::PlayCardOnCreatureFailed::Send(this, card, targetCreature, LogTag::Player);
}

void Player::PlayCardOnTileFailed(Card* card, Tile* tile) {
    Message::PlayCardOnTileFailed::Send(this, card, tile, LogTag::Player);
}

void Player::PlayCardAsPerilFailed(Card* card, Tile* tile) {
    Message::PlayCardAsPerilFailed::Send(this, card, tile, LogTag::Player);
}

// Perils against the player.

void Player::StartPerilChallenge(Tile* tile, TileEncounter* tileEncounter,
                                 std::function<void(PerilChallengeResult)> onComplete,
                                 TransactionPtr networkTransaction) {
    BaseGame* game = BaseGame::Instance();
    // Two transactions run side by side: the flow brings the result of the challenge to
    // onComplete, while the network transaction belongs to the event that started it. The callback
    // is moved into the flow and can't be used after this line.
    const auto flow =
        FlowTransaction<PerilChallengeResult>::Create(GameFlowTransactionType::Peril, std::move(onComplete));
    auto* challenge = game->Objects().New<PerilChallenge>(this, game->TurnManager()->CurrentPhase(),
                                                          tile->Peril(), tileEncounter);
    challenge->Start(flow, networkTransaction);
}

void Player::TakePerilEffect(PerilChallenge* perilChallenge, TileEncounter* tileEncounter) {
    Peril* peril = perilChallenge->Peril();
    // The random part is drawn before the event is raised and travels with it, together with the
    // amount of the failure, so OnTakePerilEffect works with given numbers.
    const PrecalculatedEffects effects =
        _creature->PrecalculatePerilEffects(peril, BaseGame::Instance()->SyncRandom());
    const ITurnTaker* owner = peril->Owner();
    // A peril may have no owner, and then there is no creature to name as the one who played it.
    const QuorvelEngine::Creature* ownerCreature = owner ? owner->Creature() : nullptr;
    NetworkGameEvents::PlayerTakePerilEffect::SyncExact(_info.Id, peril->Card()->InstanceId(),
                                                        IdOf(ownerCreature), IdOf(tileEncounter),
                                                        perilChallenge->CalculateFailAmount(), effects);
}

void Player::OnTakePerilEffect(Card* card, QuorvelEngine::Creature* cardPlayer,
                               const StatChangeInfo& statPaidInfo, TileEncounter* tileEncounter,
                               int failAmount, const PrecalculatedEffects& precalculatedEffects,
                               ResultTransactionPtr<CardEffectResult> onCompleteTransaction) {
    // The message names the one who laid the peril first and this player as the one it hits. As
    // with the plays above, it goes out before the effect.
    Message::TakePerilEffect::Send(cardPlayer, card, this, LogTag::Player);
    _creature->TakePerilEffect(card, cardPlayer, statPaidInfo, precalculatedEffects, onCompleteTransaction,
                               tileEncounter, failAmount);
}

}  // namespace Veskaran::QuorvelEngine
