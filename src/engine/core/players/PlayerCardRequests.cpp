// The uses of a card. A request changes nothing but marks: every peer verifies it against its own match,
// claims the card, works out the random part of its effects and raises the completion, which applies the
// play.

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// A completion settles the claims of its request, wherever the card is now.
void ReleaseCard(InstanceId cardInstanceId) {
    // The lookup goes through the deck manager and not through a player's hand, so the mark comes
    // off even when the player is gone or the card has left the hand. An id that finds no card is
    // passed over.
    if (Card* card = BaseGame::Instance()->DeckManager()->GetCardByInstanceId(cardInstanceId))
        card->SetReservedForNetworkEvent(false);
}

// Until the completion nobody else is sent to a tile that the card needs free.
void ReserveEmptyTile(InstanceId cardInstanceId, Tile* tile, bool isReserved) {
    // The card is looked up again here, so that setting and clearing the mark rest on the same
    // test of its target type. For a card with another target type the tile is left alone, and a
    // mark that something else has put on it stays.
    const Card* card = BaseGame::Instance()->DeckManager()->GetCardByInstanceId(cardInstanceId);
    if (card && card->TargetType() == CardTargetType::EmptyTile)
        tile->SetReservedForForcedMovement(isReserved);
}

// Whether there is enough for the card and for those whose plays are on their way.
bool CanPayForAll(const Player& player, const Card& card) {
    // Adds up what the player's other claimed cards will take from the same stat. Claim calls this
    // before it marks the card, so the card's own cost isn't in the sum. With two claimed cards
    // that cost 2 and 1 of that stat, owed is 3, and CanAfford is asked about this card with those
    // 3 on top.
    const CardCost& cost = card.Cost();
    int owed = 0;
    for (const Card* other : player.Cards())
        if (other->ReservedForNetworkEvent() && other->Cost().StatsType == cost.StatsType &&
            other->Cost().Type != CardCostType::Gain)
            owed += other->GetCurrentCostValue(player.Hero());
    // With nothing owed the answer is yes without a look at the card's own cost, because this
    // function only weighs a card against other claims. A ConsumeAll cost passes however much is
    // owed.
    return owed == 0 || cost.Type == CardCostType::ConsumeAll || cost.CanAfford(player.Hero(), &card, owed);
}

}  // namespace

// Each request is paired with the completion that its handler raises. Both run on the same
// manager, which is how a mark set by the first is found and cleared by the second.
void PlayerManager::RegisterCardRequests() {
    using namespace NetworkGameEvents;
    using Self = PlayerManager;
    PlayerEquipCardRequest::RegisterCallback(this, &Self::OnPlayerEquipCardRequest);
    PlayerEquipCardComplete::RegisterCallback(this, &Self::OnPlayerEquipCardComplete);
    PlayerPlayCardAsPerilRequest::RegisterCallback(this, &Self::OnPlayerPlayCardAsPerilRequest);
    PlayerPlayCardAsPerilComplete::RegisterCallback(this, &Self::OnPlayerPlayCardAsPerilComplete);
    PlayerPlayCardOnTileRequest::RegisterCallback(this, &Self::OnPlayerPlayCardOnTileRequest);
    PlayerPlayCardOnTileComplete::RegisterCallback(this, &Self::OnPlayerPlayCardOnTileComplete);
    PlayerPlayCardOnCreatureRequest::RegisterCallback(this, &Self::OnPlayerPlayCardOnCreatureRequest);
    PlayerPlayCardOnCreatureComplete::RegisterCallback(this, &Self::OnPlayerPlayCardOnCreatureComplete);
    PlayerBurnCardAttempt::RegisterCallback(this, &Self::OnPlayerBurnCardAttempt);
    // Burning and devouring share one handler that takes no arguments, since there is nothing left
    // to apply by then.
    PlayerBurnCardComplete::RegisterCallback(this, &Self::OnPlayerCardUseComplete);
    PlayerDevourCardRequest::RegisterCallback(this, &Self::OnPlayerDevourCardRequest);
    PlayerDevourCardComplete::RegisterCallback(this, &Self::OnPlayerCardUseComplete);
}

// Verification.

PlayerManager::CardAttempt PlayerManager::VerifyPlayCardAttempt(PlayerId playerId,
                                                                InstanceId cardInstanceId) const {
    // The first step of the other Verify methods for cards. The attempt is filled in as far as the
    // lookups get, so a caller can still tell a known player of the failure when IsValid is false.
    CardAttempt attempt;
    attempt.Player = GetPlayer(playerId);
    if (!attempt.Player || !attempt.Player->Creature()) return attempt;
    attempt.Card = attempt.Player->FindCardByInstanceId(cardInstanceId);
    // A claimed card fails here, so a second request for it is refused until the completion of the
    // first has let it go. A busy creature blocks the use of any card.
    attempt.IsValid =
        attempt.Card && !attempt.Player->Creature()->Busy() && !attempt.Card->ReservedForNetworkEvent();
    return attempt;
}

// Slots count from 0, so MaxItemSlots itself is already out of range: with 4 slots, 0 to 3 pass,
// and 4 and -1 don't.
bool PlayerManager::IsSlot(int slotIndex) { return slotIndex >= 0 && slotIndex < BaseCreature::MaxItemSlots; }

// The card that now sits in the slot goes into the context, so the validator judges the equip
// together with what it would replace. Player, creature, card and index are used unchecked, so
// they have to be verified before the call.
ValidationCode PlayerManager::ValidateEquip(const Player* player, const Card* card, int slotIndex) {
    const Card* existingCard = player->Creature()->GetCardInSlot(card->Type(), slotIndex);
    return EquipCardValidator().Validate(card, EquipCardValidator::MakeContext(player, card, existingCard));
}

PlayerManager::CardAttempt PlayerManager::VerifyEquipCardAttempt(PlayerId playerId, InstanceId cardInstanceId,
                                                                 int slotIndex) const {
    CardAttempt attempt = VerifyPlayCardAttempt(playerId, cardInstanceId);
    // The order of these tests matters. IsValid stands first because it vouches for the player,
    // the creature and the card, and IsSlot bounds the requested index before ValidateEquip looks
    // into that slot.
    attempt.IsValid = attempt.IsValid && IsSlot(slotIndex) &&
                      ValidationDelegates::IsValidForShelf({.Card = attempt.Card}) &&
                      ValidateEquip(attempt.Player, attempt.Card, slotIndex) == ValidationCode::IsValid;
    return attempt;
}

PlayerManager::CardAttempt PlayerManager::VerifyPlayCardAsPerilAttempt(PlayerId playerId,
                                                                       InstanceId cardInstanceId,
                                                                       Pos pos) const {
    CardAttempt attempt = VerifyPlayCardAttempt(playerId, cardInstanceId);
    attempt.TargetTile = BaseGame::Instance()->TileManager()->GetTile(pos);
    // The player or the card may be null in a failed attempt, and the context below uses both. The
    // tile has been filled in by then all the same.
    if (!attempt.IsValid) return attempt;

    const ValidationContext context =
        PlaceCardValidator::MakeContext(attempt.Player->Creature(), attempt.Card);
    // A card that can be played on the creature standing here isn't laid as a peril under it. If
    // the card can't be played on that creature, the occupant alone doesn't rule the peril out.
    const Creature* occupant = attempt.TargetTile ? attempt.TargetTile->GetCreature() : nullptr;
    // HasPeril covers a peril that already lies here, PerilPlayPending one whose request was
    // granted but whose completion hasn't run yet. When two players ask for the same tile in a
    // row, the first request sets the pending mark and the second fails on it.
    attempt.IsValid = attempt.TargetTile && ValidationDelegates::CanBePlayedAsPeril(context) &&
                      PlaceCardValidator().IsValid(pos, context) &&
                      !(occupant && ValidationDelegates::CanBePlayedOnCreature(context, occupant)) &&
                      !attempt.TargetTile->HasPeril() && !attempt.TargetTile->PerilPlayPending();
    return attempt;
}

PlayerManager::CardAttempt PlayerManager::VerifyPlayCardOnTileAttempt(PlayerId playerId,
                                                                      InstanceId cardInstanceId,
                                                                      Pos pos) const {
    CardAttempt attempt = VerifyPlayCardAttempt(playerId, cardInstanceId);
    attempt.TargetTile = BaseGame::Instance()->TileManager()->GetTile(pos);
    if (!attempt.IsValid) return attempt;

    // The flag tells the validator that this card needs a tile with nobody on it.
    const PlaceCardValidator validator(attempt.Card->TargetType() == CardTargetType::EmptyTile);
    // The code itself is kept, not just a yes or no, because a stealthed occupant is handled
    // apart: the completion shows that creature to the player who ran into it.
    const ValidationCode code =
        validator.Validate(pos, PlaceCardValidator::MakeContext(attempt.Player->Creature(), attempt.Card));
    attempt.BlockedByStealth = code == ValidationCode::OccupiedByStealthedCreature;
    // A reservation for forced movement stops only cards that need an empty tile. Two such cards
    // can't be granted the same tile, since the first request reserves it until its completion.
    const bool isTaken = attempt.Card->TargetType() == CardTargetType::EmptyTile && attempt.TargetTile &&
                         attempt.TargetTile->ReservedForForcedMovement();
    attempt.IsValid = attempt.TargetTile && attempt.Card->Action() == CardAction::Instant &&
                      code == ValidationCode::IsValid && !isTaken;
    return attempt;
}

PlayerManager::CardAttempt PlayerManager::VerifyPlayCardOnCreatureAttempt(PlayerId playerId,
                                                                          InstanceId cardInstanceId,
                                                                          InstanceId targetCreatureId) const {
    CardAttempt attempt = VerifyPlayCardAttempt(playerId, cardInstanceId);
    attempt.TargetCreature = BaseGame::Instance()->GetCreatureByInstanceId(targetCreatureId);
    // The card may be fine while the target is missing, so IsValid has to be cleared here
    // explicitly. Past this point the player, the creature, the card and the target are all there.
    if (!attempt.IsValid || !attempt.TargetCreature) {
        attempt.IsValid = false;
        return attempt;
    }

    // Another turn taker who is on turn can't be aimed at; the attempt shows where they are.
    const ITurnTaker* turnTaker = attempt.TargetCreature->TurnTaker();
    // A creature without a turn taker, the player's own creature and a turn taker who is OffTurn
    // don't block the play. So players can aim at themselves during their own turn.
    attempt.BlockedByStealth =
        turnTaker && turnTaker != attempt.Player && turnTaker->TurnState() != TurnState::OffTurn;
    const ValidationContext context =
        PlaceCardValidator::MakeContext(attempt.Player->Creature(), attempt.Card);
    // A card that is valid for the shelf is refused here, while VerifyEquipCardAttempt insists on
    // that same test, so no card passes both ways. The place check is made for the tile on which
    // the target stands now.
    attempt.IsValid = !attempt.BlockedByStealth && !ValidationDelegates::IsValidForShelf(context) &&
                      ValidationDelegates::CanBePlayedOnCreature(context, attempt.TargetCreature) &&
                      PlaceCardValidator().IsValid(attempt.TargetCreature->MapPos(), context);
    return attempt;
}

PlayerManager::CardAttempt PlayerManager::VerifyDevourCardAttempt(PlayerId playerId,
                                                                  InstanceId cardInstanceId) const {
    CardAttempt attempt = VerifyPlayCardAttempt(playerId, cardInstanceId);
    if (!attempt.IsValid) return attempt;
    // A hero without a cauldron can't devour. Magic equal to the cost is enough: with a cost of 2,
    // a hero with 2 magic passes and one with 1 fails.
    const CauldronCrone* cauldron = attempt.Player->Hero()->CauldronCrone();
    attempt.IsValid = cauldron && cauldron->Takes(*attempt.Card) &&
                      attempt.Player->Creature()->CreatureStats()->Magic() >= CauldronCrone::DevourMagicCost;
    return attempt;
}

// Requests.

PlayerManager::CardAttempt PlayerManager::Claim(CardAttempt attempt) {
    // The payment check has to come before the mark, because CanPayForAll counts marked cards and
    // would otherwise count this one against itself. An attempt that fails leaves no mark, so its
    // completion has none to clear.
    attempt.IsValid = attempt.IsValid && CanPayForAll(*attempt.Player, *attempt.Card);
    if (attempt.IsValid) attempt.Card->SetReservedForNetworkEvent(true);
    return attempt;
}

void PlayerManager::OnPlayerPlayCardOnCreatureRequest(PlayerId playerId, InstanceId cardInstanceId,
                                                      InstanceId targetCreatureId) {
    const CardAttempt attempt =
        Claim(VerifyPlayCardOnCreatureAttempt(playerId, cardInstanceId, targetCreatureId));
    // Random numbers are drawn for a valid attempt only. Peers whose matches agree reach the same
    // verdict, and so their shared random stays in step. A failed attempt carries empty effects,
    // but its completion is raised too, so that the player hears of it.
    Effects effects;
    if (attempt.IsValid)
        effects =
            attempt.TargetCreature->PrecalculateCardEffects(attempt.Card, BaseGame::Instance()->SyncRandom());
    NetworkGameEvents::PlayerPlayCardOnCreatureComplete::SyncExact(
        playerId, cardInstanceId, targetCreatureId, effects, attempt.IsValid, attempt.BlockedByStealth);
}

void PlayerManager::OnPlayerPlayCardOnTileRequest(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos) {
    const CardAttempt attempt = Claim(VerifyPlayCardOnTileAttempt(playerId, cardInstanceId, tilePos));
    Effects effects;
    if (attempt.IsValid) {
        // A valid attempt has a target tile, so it needs no test here.
        // OnPlayerPlayCardOnTileComplete takes the mark off again.
        ReserveEmptyTile(cardInstanceId, attempt.TargetTile, true);
        effects = attempt.TargetTile->PrecalculateCardEffectResult(attempt.Card,
                                                                   BaseGame::Instance()->SyncRandom());
    }
    NetworkGameEvents::PlayerPlayCardOnTileComplete::SyncExact(playerId, cardInstanceId, tilePos, effects,
                                                               attempt.IsValid, attempt.BlockedByStealth);
}

void PlayerManager::OnPlayerPlayCardAsPerilRequest(PlayerId playerId, InstanceId cardInstanceId,
                                                   Pos perilPos) {
    const CardAttempt attempt = Claim(VerifyPlayCardAsPerilAttempt(playerId, cardInstanceId, perilPos));
    // Keeps a second peril off this tile until OnPlayerPlayCardAsPerilComplete clears the mark and
    // lays the first one.
    if (attempt.IsValid) attempt.TargetTile->SetPerilPlayPending(true);
    // Drawn for a failed request too, so that the next id stays the same on every peer.
    const InstanceId perilInstanceId = BaseGame::Instance()->GenerateSyncInstanceId();
    NetworkGameEvents::PlayerPlayCardAsPerilComplete::SyncExact(playerId, cardInstanceId, perilPos,
                                                                perilInstanceId, attempt.IsValid);
}

void PlayerManager::OnPlayerEquipCardRequest(PlayerId playerId, InstanceId cardInstanceId, int slotIndex) {
    // The slot isn't claimed, only the card. The index travels on to the completion, which hands
    // it to EquipCard.
    const CardAttempt attempt = Claim(VerifyEquipCardAttempt(playerId, cardInstanceId, slotIndex));
    Effects effects;
    if (attempt.IsValid)
        effects = attempt.Player->Creature()->PrecalculateCardEffects(attempt.Card,
                                                                      BaseGame::Instance()->SyncRandom());
    NetworkGameEvents::PlayerEquipCardComplete::SyncExact(playerId, cardInstanceId, effects, slotIndex,
                                                          attempt.IsValid);
}

// Devouring and burning are applied at once; their completions only let the peers compare the outcome.

void PlayerManager::OnPlayerDevourCardRequest(PlayerId playerId, InstanceId cardInstanceId) {
    // There is no claim here, because the card is used up within this very call and no other
    // request can come between.
    const CardAttempt attempt = VerifyDevourCardAttempt(playerId, cardInstanceId);
    const bool success = attempt.IsValid;
    // There are three outcomes: the card is devoured, a known player is told of the failure, or,
    // when the id finds no player, nothing but the completion with false goes out.
    if (success)
        attempt.Player->OnDevourCard(cardInstanceId);
    else if (attempt.Player)
        attempt.Player->DevourCardFailed(cardInstanceId);
    NetworkGameEvents::PlayerDevourCardComplete::SyncExact(playerId, cardInstanceId, success);
}

void PlayerManager::OnPlayerBurnCardAttempt(PlayerId playerId, InstanceId cardInstanceId) {
    Player* player = GetPlayer(playerId);
    // TryBurnCard uses the player without a check, so the null test has to stay in front of it.
    const bool success = player && TryBurnCard(player, cardInstanceId);
    NetworkGameEvents::PlayerBurnCardComplete::SyncExact(playerId, cardInstanceId, success);
}

bool PlayerManager::TryBurnCard(Player* player, InstanceId cardInstanceId) {
    const Creature* creature = player->Creature();
    BaseDiceRollConfig* dice = creature ? creature->CurrentBaseDiceRollConfig() : nullptr;
    // BurnCard has already set a die aside on the peer that asked, but not on the others, so
    // either count will do. Looking at one of them alone could give the peers different answers
    // about the last die.
    const bool hasDie = dice && (dice->UnrolledCount() > 0 || dice->ReservedForBurningCount() > 0);
    // Too late means that there is a die but the dice have been launched. Without a die this is
    // false, and the burn fails for lack of one.
    const bool isTooLate = hasDie && dice->DiceLaunched();
    if (hasDie && !isTooLate && player->FindCardByInstanceId(cardInstanceId)) {
        player->OnBurnCard(cardInstanceId);
        return true;
    }
    // If there was a die in time and just the card is missing from the hand, no failure is sent,
    // as there is no card to name. The die is still released below.
    if (!hasDie || isTooLate) player->BurnCardFailed(cardInstanceId, isTooLate);
    // The die that was set aside for the card is rolled after all.
    if (dice) dice->ReleaseReservedDie();
    return false;
}

// Completions.

void PlayerManager::ReportMissingCard(std::string_view handler, InstanceId cardInstanceId) {
    // Called when a request was granted but the player no longer holds the card. It only writes to
    // the log, and the completion then ends without a play.
    Log::Error(
        "NetworkGameSequenceManager.{0} - card is null! This is due to a mismatch between clients\n"
        "cardInstanceId: {1}",
        handler, cardInstanceId);
}

void PlayerManager::OnPlayerPlayCardOnCreatureComplete(PlayerId playerId, InstanceId cardInstanceId,
                                                       InstanceId targetCreatureId,
                                                       const Effects& precalculatedEffects, bool success,
                                                       bool blockedByStealthedCurrentTurnTaker,
                                                       TransactionPtr transaction) {
    // Only a granted request has set the mark. If a second request for a claimed card fails, its
    // completion must not let go of the card, because the mark belongs to the first one. A release
    // before the play also keeps this card out of later sums of what is owed.
    if (success) ReleaseCard(cardInstanceId);
    Player* player = GetPlayer(playerId);
    // The transaction is ended on this path too, so that nothing goes on waiting for a play that
    // won't happen.
    if (!player) return transaction->AcceptAndComplete();

    // The target may have left the board since the card was let go.
    Creature* target = BaseGame::Instance()->GetCreatureByInstanceId(targetCreatureId);
    Card* card = player->FindCardByInstanceId(cardInstanceId);
    // Accepted now and completed later: the effect reports its result to a transaction of its own,
    // which drops the result and completes this one.
    if (success && target && card) {
        transaction->Accept();
        player->PlayCardOnCreature(card, target, precalculatedEffects,
                                   Transaction<CardEffectResult>::Create(
                                       [transaction](CardEffectResult) { transaction->Complete(); }));
    } else if (success && target) {
        ReportMissingCard("OnPlayerPlayCardOnCreatureComplete", cardInstanceId);
    } else if (card) {
        // A granted play whose target has gone ends up here as well. It counts as failed, with a
        // null target, and the card stays with the player.
        player->PlayCardOnCreatureFailed(card, target);
        if (target && blockedByStealthedCurrentTurnTaker) target->RevealTemporarilyTo(player);
    }
    // Ends the branches above that didn't play the card. After a play the transaction has been
    // accepted and is left to the effect.
    CompleteUnlessAccepted(transaction);
}

void PlayerManager::OnPlayerPlayCardOnTileComplete(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos,
                                                   const Effects& precalculatedEffects, bool success,
                                                   bool blockedByStealthedCreature,
                                                   TransactionPtr transaction) {
    if (success) ReleaseCard(cardInstanceId);
    Player* player = GetPlayer(playerId);
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(tilePos);
    // Cleared before the player is checked and before the effect starts, so the reservation
    // doesn't outlive the request when the player is gone.
    if (success && tile) ReserveEmptyTile(cardInstanceId, tile, false);
    if (!player || !tile) return transaction->AcceptAndComplete();

    Card* card = player->FindCardByInstanceId(cardInstanceId);
    if (success && card) {
        // The transaction isn't accepted here but handed on to the tile's effects. If they don't
        // take it, the last line of this method completes it.
        player->PlayCardOnTile(card, tile, precalculatedEffects, transaction);
    } else if (success) {
        ReportMissingCard("OnPlayerPlayCardOnTileComplete", cardInstanceId);
    } else if (card) {
        player->PlayCardOnTileFailed(card, tile);
        // The creature is read from the tile anew, as it may have moved since the request. If the
        // tile is empty by now, nobody is revealed.
        if (Creature* hidden = blockedByStealthedCreature ? tile->GetCreature() : nullptr)
            hidden->RevealTemporarilyTo(player);
    }
    CompleteUnlessAccepted(transaction);
}

void PlayerManager::OnPlayerPlayCardAsPerilComplete(PlayerId playerId, InstanceId cardInstanceId,
                                                    Pos perilPos, InstanceId perilInstanceId, bool success) {
    Player* player = GetPlayer(playerId);
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(perilPos);
    // Both marks come off before the checks for player and tile, so neither is left behind when
    // one of those is missing. The pending mark has to be gone whether or not the peril can still
    // be laid.
    if (success) {
        ReleaseCard(cardInstanceId);
        if (tile) tile->SetPerilPlayPending(false);
    }
    if (!player || !tile) return;

    Card* card = player->FindCardByInstanceId(cardInstanceId);
    // The peril gets the id that was drawn with the request, which makes it the same on every
    // peer.
    if (success && card)
        player->PlayCardAsPeril(card, tile, perilInstanceId);
    else if (success)
        ReportMissingCard("OnPlayerPlayCardAsPerilComplete", cardInstanceId);
    else if (card)
        player->PlayCardAsPerilFailed(card, tile);
}

void PlayerManager::OnPlayerEquipCardComplete(PlayerId playerId, InstanceId cardInstanceId,
                                              const Effects& precalculatedEffects, int slotIndex,
                                              bool success) {
    // As in the other completions, the claim is dropped on success only, and before the card is
    // used.
    if (success) ReleaseCard(cardInstanceId);
    Player* player = GetPlayer(playerId);
    if (!player) return;

    Card* card = player->FindCardByInstanceId(cardInstanceId);
    if (success && card)
        player->EquipCard(card, precalculatedEffects, slotIndex);
    else if (success)
        ReportMissingCard("OnPlayerEquipCardComplete", cardInstanceId);
    else if (card)
        player->EquipCardFailed(card);
}

// Empty, because OnBurnCard and OnDevourCard did their work when the request was handled.
void PlayerManager::OnPlayerCardUseComplete() {}

}  // namespace Veskaran::QuorvelEngine
