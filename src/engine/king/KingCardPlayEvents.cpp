/*
 * Turns the King's network events into effects on the board. A handler finds or makes the card and
 * its target, logs a warning if the validator has doubts, and ties the effect to a transaction
 * that is sent along with a player message. Listeners may accept that transaction to delay the
 * effect; if none does, it is completed at once, and completing it applies the effect. The event's
 * own transaction has to be completed on every path, also when the card, the target or the King is
 * missing, or whatever waits for the event would stay waiting. The planned sequence and the
 * shuffle of hands are passed on to the King himself.
 */
#include "common/logging/Log.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/PlayerMessages.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"

// The King's card plays take effect here on every peer. He has decided already: a play that the rules would
// refuse a player is reported and goes ahead.
namespace Veskaran::QuorvelEngine {

namespace {

// The King stands in as the one who plays, so the code tells what the rules would say of him with
// this card on this tile.
ValidationCode CheckKingsPlay(const Card* card, Pos target) {
    return PlaceCardValidator(false).Validate(
        target, PlaceCardValidator::MakeContext(BaseGame::Instance()->King(), card));
}

// While all card play is blocked, the check says nothing about the play itself.
bool IsQuestionable(ValidationCode code, bool hasOtherDoubts = false) {
    // A block on all card play silences the other doubts as well: AllCardPlayBlocked with a doubt
    // gives false, IsValid with a doubt gives true.
    return code != ValidationCode::AllCardPlayBlocked && (code != ValidationCode::IsValid || hasOtherDoubts);
}

// Every peer makes the same card. Null for no asset.
Card* CreateKingsCard(GameDatabaseAssetId assetId, InstanceId instanceId) {
    return assetId == GameDatabaseAssetId::Invalid
               ? nullptr
               : BaseGame::Instance()->DeckManager()->CreateTemporaryCard(assetId, instanceId);
}

void WarnOfPlayOnCreature(std::string_view eventName, const Card* card, const Creature* target,
                          ValidationCode code) {
    Log::Warn(
        "Warning - GameEventType.{0} - playing card {1} as instant to creature {2} that has canPlay == false "
        "because validation code == {3}",
        eventName, card, target, code);
}

}  // namespace

void NPCManager::RegisterKingCardPlayEvents() {
    using namespace NetworkGameEvents;
    KingPlayPeril::RegisterCallback(this, &NPCManager::OnKingPlayPeril);
    KingPlayTemporaryCardAsPeril::RegisterCallback(this, &NPCManager::OnKingPlayTemporaryCardAsPeril);
    // Shares its handler with the plain event, as the tile pair below does. PlayCard raises the
    // AsAuthority forms, while the palace perils use the plain ones; the effect is the same.
    KingPlayTemporaryCardAsPerilAsAuthority::RegisterCallback(this,
                                                              &NPCManager::OnKingPlayTemporaryCardAsPeril);
    KingPlayCardOnCreature::RegisterCallback(this, &NPCManager::OnKingPlayCardOnCreature);
    KingPlayTemporaryCardOnCreature::RegisterCallback(this, &NPCManager::OnKingPlayTemporaryCardOnCreature);
    KingPlayTemporaryCardOnTile::RegisterCallback(this, &NPCManager::OnKingPlayTemporaryCardOnTile);
    KingPlayTemporaryCardOnTileAsAuthority::RegisterCallback(this,
                                                             &NPCManager::OnKingPlayTemporaryCardOnTile);
    KingShufflePlayerHands::RegisterCallback(this, &NPCManager::OnKingShufflePlayerHands);
    KingPlayCardsBegin::RegisterCallback(this, &NPCManager::OnKingPlayCardsBegin);
    KingPlayCardsEnd::RegisterCallback(this, &NPCManager::OnKingPlayCardsEnd);
}

// Callers must follow this with CompleteUnlessAccepted, because the peril is added only when the
// transaction completes. The peril's id comes with the event, so it has the same one on every
// peer.
void NPCManager::LayKingsPeril(Card* card, Tile* tile, InstanceId perilInstanceId,
                               const TransactionPtr& processed) {
    King* king = BaseGame::Instance()->King();
    // Has to be in place before the message goes out, since a listener could complete the
    // transaction while handling it.
    processed->InsertCompleteAction([=] { tile->AddPeril(card, king, perilInstanceId, {}); });
    PlayerMessages::PlayCardAsPeril::Send(king, card, tile, processed, LogTag::Player);
}

void NPCManager::OnKingPlayPeril(InstanceId cardInstanceId, Pos perilPos, InstanceId perilInstanceId,
                                 TransactionPtr processed) {
    const BaseGame* game = BaseGame::Instance();
    Card* card = game->DeckManager()->TakeDrawnCardAsClient(cardInstanceId, PlayerId::Invalid);
    Tile* tile = game->TileManager()->GetTile(perilPos);
    // Only a missing card is logged. Without a tile or a King nothing is laid either, and in all
    // cases the event is completed below.
    if (!card)
        Log::Error("NetworkGameSequenceManager.OnKingPlayPeril - card is null!");
    else if (tile && game->King())
        LayKingsPeril(card, tile, perilInstanceId, processed);
    CompleteUnlessAccepted(processed);
}

void NPCManager::OnKingPlayTemporaryCardAsPeril(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                                Pos perilPos, InstanceId perilInstanceId,
                                                TransactionPtr processed) {
    const BaseGame* game = BaseGame::Instance();
    Tile* tile = game->TileManager()->GetTile(perilPos);
    // The card is made only once the tile and the King are known, so no card comes into being for
    // a play that can't happen.
    Card* card = tile && game->King() ? CreateKingsCard(cardAssetId, cardInstanceId) : nullptr;
    if (card) {
        const ValidationCode code = CheckKingsPlay(card, perilPos);
        const Creature* occupant = tile->GetCreature();
        // A creature that the card could be played on directly is a doubt of its own, because here
        // the card becomes a peril on that creature's tile instead.
        const bool strikesOccupant =
            occupant && ValidationDelegates::CanBePlayedOnCreature(
                            PlaceCardValidator::MakeContext(game->King(), card), occupant);
        // A peril already on the tile is a doubt as well. The outcome decides only about the
        // warning; the new peril is laid either way.
        if (IsQuestionable(code, strikesOccupant || tile->HasPeril()))
            Log::Warn(
                "Warning - GameEventType.KingPlayTemporaryCardAsPeril - playing card {0} as peril to tile "
                "{1} that has canPlay == false because validation code == {2}",
                card, tile, code);
        LayKingsPeril(card, tile, perilInstanceId, processed);
    }
    CompleteUnlessAccepted(processed);
}

// Links three transactions. Completing "played" makes the creature take the card, the creature's
// answer completes "taken", and that completes the event. The event thus lasts until the effect is
// over, not just until the listeners are done.
void NPCManager::PlayKingsCardOnCreature(Card* card, Creature* target, Effects precalculatedEffects,
                                         const TransactionPtr& processed) {
    King* king = BaseGame::Instance()->King();
    // Accepted first, so that a caller's CompleteUnlessAccepted leaves the event open while the
    // effect is still running.
    processed->Accept();
    const auto taken =
        Transaction<CardEffectResult>::Create([processed](CardEffectResult) { processed->Complete(); });
    const auto played =
        SimpleTransaction::Create([=, effects = OwnEffectsOf(card, std::move(precalculatedEffects))] {
            target->TakeCardEffect(card, king, {}, effects, taken);
        });
    PlayerMessages::PlayCardOnCreature::Send(king, card, target, played, LogTag::Player);
    // Concerns "played" only: with no listener holding it, the creature takes the card right away.
    CompleteUnlessAccepted(played);
}

void NPCManager::OnKingPlayCardOnCreature(InstanceId cardInstanceId, InstanceId targetCreatureId,
                                          Effects precalculatedEffects, TransactionPtr processed) {
    const BaseGame* game = BaseGame::Instance();
    DeckManager* decks = game->DeckManager();
    Card* card = decks->TakeDrawnCardAsClient(cardInstanceId, PlayerId::Invalid);
    // A card that can't be taken as a drawn one may still be known under its id.
    if (!card) card = decks->GetCardByInstanceId(cardInstanceId);
    Creature* target = game->GetCreatureByInstanceId(targetCreatureId);
    if (!card || !target || !game->King()) {
        Log::Error(
            "NetworkGameSequenceManager.OnKingPlayCardOnCreature - card or targetCreature is null! This is "
            "due to a mismatch between clients");
        // This handler has no CompleteUnlessAccepted at its end, so the early return must settle
        // the event itself. On the other path PlayKingsCardOnCreature does so.
        processed->AcceptAndComplete();
        return;
    }
    // Lifted before the check, so that the validator sees the card without its reservation.
    card->SetReservedForNetworkEvent(false);
    const ValidationCode code = CheckKingsPlay(card, target->MapPos());
    if (IsQuestionable(code)) WarnOfPlayOnCreature("KingPlayCardOnCreature", card, target, code);
    PlayKingsCardOnCreature(card, target, std::move(precalculatedEffects), processed);
}

void NPCManager::OnKingPlayTemporaryCardOnCreature(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                                   InstanceId targetInstanceId, Effects precalculatedEffects,
                                                   TransactionPtr processed) {
    const BaseGame* game = BaseGame::Instance();
    Creature* target = game->GetCreatureByInstanceId(targetInstanceId);
    Card* card = target && game->King() ? CreateKingsCard(cardAssetId, cardInstanceId) : nullptr;
    if (card) {
        const ValidationCode code = CheckKingsPlay(card, target->MapPos());
        // Being in the middle of its own turn makes the target a doubtful one, even if the
        // validator agrees.
        if (IsQuestionable(code, target->TurnState() != TurnState::OffTurn))
            WarnOfPlayOnCreature("KingPlayTemporaryCardOnCreature", card, target, code);
        PlayKingsCardOnCreature(card, target, std::move(precalculatedEffects), processed);
    }
    // Matters only when no card was made. After a play the event is already accepted and completes
    // with the creature's effect.
    CompleteUnlessAccepted(processed);
}

// Unlike the plays on creatures and the temporary perils, this one isn't checked by the validator,
// so no warning comes from here.
void NPCManager::OnKingPlayTemporaryCardOnTile(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                               Pos tilePos, Effects precalculatedEffects,
                                               TransactionPtr processed) {
    const BaseGame* game = BaseGame::Instance();
    Tile* tile = game->TileManager()->GetTile(tilePos);
    King* king = game->King();
    if (Card* card = tile && king ? CreateKingsCard(cardAssetId, cardInstanceId) : nullptr) {
        // The effects were worked out before the event was raised and are only applied here, so no
        // peer draws its own. As with a peril, the action goes in before the message.
        processed->InsertCompleteAction([=, effects = OwnEffectsOf(card, std::move(precalculatedEffects))] {
            tile->TileCardEffects()->ApplyEffect(card, king, {}, effects);
        });
        PlayerMessages::PlayCardOnTile::Send(king, card, tile, processed, LogTag::Player);
    }
    CompleteUnlessAccepted(processed);
}

void NPCManager::OnKingShufflePlayerHands(std::vector<PlayerId> originalOrder,
                                          std::vector<PlayerId> shuffledOrder) {
    // Without a King the event is dropped, and the players keep their hands.
    if (King* king = BaseGame::Instance()->King()) king->OnShufflePlayerHands(originalOrder, shuffledOrder);
}

void NPCManager::OnKingPlayCardsBegin(std::vector<KingCardPlayInfo> cardPlayInfo) {
    if (King* king = BaseGame::Instance()->King()) king->OnPlayCards(cardPlayInfo);
}

void NPCManager::OnKingPlayCardsEnd(TransactionPtr processed) {
    if (King* king = BaseGame::Instance()->King()) king->OnPlayCardsEnd(processed);
    // The King completes the event himself, so this line is for the case that there is none.
    CompleteUnlessAccepted(processed);
}

}  // namespace Veskaran::QuorvelEngine
