// Changes that the peer who runs a player decides and every peer applies: draws, thefts, forced equipment,
// perils, rumours and answers.

#include "common/logging/Log.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/cards/ValidationCode.h"
#include "engine/combat/Combat.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SharedChance.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

// Events name players, cards and creatures by id, and the handlers look these up on their own
// peer. A lookup can find nothing, so handlers check before they act, and those given a
// transaction complete it even then, so that whoever waits for it can go on.
void PlayerManager::RegisterRelayedEvents() {
    using namespace NetworkGameEvents;
    using Self = PlayerManager;
    PlayerDrawCardsFromDecksComplete::RegisterCallback(this, &Self::OnPlayerDrawCardsFromDecksComplete);
    PlayerDrawNextCard::RegisterCallback(this, &Self::OnPlayerDrawNextCard);
    PlayerDrawCard::RegisterCallback(this, &Self::OnPlayerDrawCard);
    PlayerDrawTemporaryCard::RegisterCallback(this, &Self::OnPlayerDrawTemporaryCard);
    PlayerStealCardFromPlayer::RegisterCallback(this, &Self::OnPlayerStealCardFromPlayer);
    OffTurnPlayersChooseFirstRumour::RegisterCallback(this, &Self::OnOffTurnPlayersChooseFirstRumour);
    PlayerForceChooseRumourComplete::RegisterCallback(this, &Self::OnPlayerForceChooseRumourComplete);
    ProcessPlayerMoveConfirmation::RegisterCallback(this, &Self::OnPlayerProcessMoveConfirmation);
    PlayerForcedEquipCard::RegisterCallback(this, &Self::OnPlayerForcedEquipCard);
    PlayerForcedUnequipCard::RegisterCallback(this, &Self::OnPlayerForcedUnequipCard);
    PlayerTakePerilEffect::RegisterCallback(this, &Self::OnPlayerTakePerilEffect);
    AIPlayerRollDiceEarly::RegisterCallback(this, &Self::OnAIPlayerRollDiceEarly);
    BeginFickleSwap::RegisterCallback(this, &Self::OnBeginFickleSwap);
}

// The event names no player, so the current turn taker is meant. Nothing happens when there is
// none or when it isn't a player.
void PlayerManager::OnPlayerDrawCardsFromDecksComplete() {
    ITurnTaker* current = BaseGame::Instance()->TurnManager()->Current();
    if (Player* player = current ? current->AsPlayer() : nullptr) player->DrawCardsFromDecksComplete();
}

// Names only the type of deck to draw from, whereas PlayerDrawCard names the card itself.
void PlayerManager::OnPlayerDrawNextCard(PlayerId playerId, CardType deckCardType, CardSource cardSource,
                                         CardDisplayState displayState) {
    if (Player* player = GetPlayer(playerId))
        player->DrawNextCardFromDeck(deckCardType, cardSource, displayState);
}

void PlayerManager::OnPlayerDrawCard(PlayerId playerId, InstanceId cardInstanceId, CardSource cardSource,
                                     CardDisplayState displayState) {
    if (Player* player = GetPlayer(playerId)) player->OnDrawCard(cardInstanceId, displayState, cardSource);
}

void PlayerManager::OnPlayerDrawTemporaryCard(PlayerId playerId, GameDatabaseAssetId cardAssetId,
                                              InstanceId cardInstanceId, CardSource cardSource,
                                              CardDisplayState displayState) {
    Player* player = GetPlayer(playerId);
    // Both conditions are checked before the card is made, so a missing player or an invalid asset
    // also generates no instance id.
    if (player && cardAssetId != GameDatabaseAssetId::Invalid)
        player->AddCard(BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
                            cardAssetId, GenerateInstanceIdInPlaceOf(cardInstanceId)),
                        cardSource, displayState);
}

void PlayerManager::OnPlayerStealCardFromPlayer(PlayerId stealingPlayerId, InstanceId cardInstanceId,
                                                PlayerId targetPlayerId) {
    // Called before anything is looked up, so it takes effect even when the theft below doesn't
    // happen.
    BaseGame::Instance()->Combat()->AllowTheft(nullptr, nullptr);
    Player* thief = GetPlayer(stealingPlayerId);
    Player* victim = GetPlayer(targetPlayerId);
    // The card is sought with the victim alone. One that the victim no longer has gives null, and
    // the theft is dropped.
    Card* card = victim ? victim->FindCardByInstanceId(cardInstanceId) : nullptr;
    // A card reserved for another network event stays where it is, because that event still has to
    // find it.
    if (thief && card && !card->ReservedForNetworkEvent()) {
        // The card leaves the victim before the thief gets it, so the two never hold it at once,
        // and the message follows when both are up to date.
        victim->TakeCard(card);
        thief->AddCard(card, CardSource::Stolen, CardDisplayState::Selected);
        Player::Message::StealCardFromPlayer::Send(thief, card, victim);
    }
}

// Passes no transaction, and Player::ForceChooseRumour returns at once on null, so nothing is left
// pending for a later completion.
void PlayerManager::OnOffTurnPlayersChooseFirstRumour() {
    const QuestManager* questManager = BaseGame::Instance()->QuestManager();
    for (Player* player : _players)
        if (!player->IsOnTurn() && questManager->PlayerShouldSelectRumour(player))
            player->ForceChooseRumour(nullptr);
}

// Completes the transaction that Player::ForceChooseRumour kept. The field is emptied as it is
// used, so a second event for the same choice does nothing.
void PlayerManager::OnPlayerForceChooseRumourComplete(PlayerId playerId) {
    Player* player = GetPlayer(playerId);
    if (player) player->ForceChooseRumourComplete();
}

// Runs the action kept when the player was asked to confirm a move onto the palace or onto a tile
// with an entry cost. Each action runs once, and without one the answer is ignored.
void PlayerManager::OnPlayerProcessMoveConfirmation(PlayerId playerId, bool confirmed) {
    Player* player = GetPlayer(playerId);
    if (player) player->ProcessMovementConfirmation(confirmed);
}

// Equips a card that the event has already settled on. Either the transaction is completed here
// because something is missing, or it passes to the player, who then has to see it through.
void PlayerManager::OnPlayerForcedEquipCard(PlayerId playerId, InstanceId cardInstanceId,
                                            const Effects& precalculatedEffects, int slotIndex,
                                            bool equippingOver, ForceEquipCardSource source,
                                            TransactionPtr transaction) {
    Player* player = GetPlayer(playerId);
    if (!player || !IsSlot(slotIndex)) return transaction->AcceptAndComplete();
    // A stolen or unequipped card is already with the player. From any other source it is an
    // excluded card, which the deck manager has to give up for this player.
    const bool isInHand = source == ForceEquipCardSource::Stolen || source == ForceEquipCardSource::Unequip;
    Card* card = isInHand ? player->FindCardByInstanceId(cardInstanceId)
                          : BaseGame::Instance()->DeckManager()->TakeExcludedCard(cardInstanceId, playerId);
    if (!card) {
        ReportMissingCard("OnPlayerForcedEquipCard", cardInstanceId);
        return transaction->AcceptAndComplete();
    }

    // The reservation ends here, as the event it was made for has arrived. While it is set,
    // OnPlayerStealCardFromPlayer refuses to move the card.
    card->SetReservedForNetworkEvent(false);
    // The code is only logged. The card is equipped even when it fails, since the decision was
    // made elsewhere and the peers have to apply the same change.
    const ValidationCode code = ValidateEquip(player, card, slotIndex);
    if (code != ValidationCode::IsValid)
        Log::Warn(
            "Warning - GameEventType.PlayerForcedEquipCard - equipping card {0} that failed "
            "EquipCardValidator with code {1}",
            card, code);
    player->OnForceEquipCard(card, precalculatedEffects, slotIndex, equippingOver, source, transaction);
}

void PlayerManager::OnPlayerForcedUnequipCard(PlayerId playerId, InstanceId cardInstanceId,
                                              UnequippedCardDestination destination,
                                              TransactionPtr transaction) {
    Player* player = GetPlayer(playerId);
    // Null covers a missing player, a player without a creature and a card that isn't equipped.
    // All three are logged and completed in the same way.
    Card* card = player && player->Creature() ? player->Creature()->GetEquippedCard(cardInstanceId) : nullptr;
    if (!card) {
        Log::Error(
            "NetworkGameSequenceManager.OnPlayerForcedUnEquipCard - card is null! This is due to a mismatch "
            "between clients. Player {0}, Card id: {1}",
            player, cardInstanceId);
        return transaction->AcceptAndComplete();
    }
    card->SetReservedForNetworkEvent(false);
    player->OnForceUnequipCard(card, destination, transaction);
}

// Applies a peril's effect to a player and completes the transaction once that effect has been
// taken. The cleanup sits in effectTaken, so it runs the same way whether the peril was found or
// not.
void PlayerManager::OnPlayerTakePerilEffect(PlayerId playerId, InstanceId cardInstanceId,
                                            InstanceId creatureInstanceId, InstanceId tileEncounterInstanceId,
                                            int failAmount, const Effects& precalculatedEffects,
                                            TransactionPtr transaction) {
    BaseGame* game = BaseGame::Instance();
    Player* player = GetPlayer(playerId);
    if (!player) return transaction->AcceptAndComplete();
    TileEncounter* encounter = game->GetActiveTileEncounter(tileEncounterInstanceId);
    Card* card = game->DeckManager()->GetCardByInstanceId(cardInstanceId);
    Peril* peril = card ? game->TileManager()->GetPerilForCard(card) : nullptr;
    // The challenge removes the peril that it is about, and the palace keeps its own.
    const bool belongsToChallenge = game->ActivePerilChallenge() && player->TurnState() != TurnState::OffTurn;
    // Settled now and captured by value, so that a challenge ending or a turn passing while the
    // effect runs cannot change it. For example, during a challenge a player off turn still has
    // the peril removed here, while for the player on turn it is left to the challenge.
    const bool isRemoved = peril && !belongsToChallenge && card->Type() != CardType::PalacePeril;
    // Accepted at once, but completed only at the end of effectTaken, as the effect may take a
    // while.
    transaction->Accept();
    // The peril goes first, then the result is reported, and the outer transaction completes last.
    // Unlike the removal, the receiver of the result is chosen when the effect ends: the challenge
    // for a player on turn, otherwise the encounter if there is one.
    const auto effectTaken = Transaction<CardEffectResult>::Create([=](CardEffectResult result) {
        if (isRemoved) game->TileManager()->RemovePeril(peril);
        if (game->ActivePerilChallenge() && player->IsOnTurn())
            game->ActivePerilChallenge()->OnPlayerTakePerilEffectComplete(result);
        else if (encounter)
            encounter->OnPlayerTakePerilEffectOffTurnComplete(result);
        transaction->Complete();
    });

    // Also covers a missing card, for which no peril is looked up. Completing with None still
    // informs the challenge or encounter, which would otherwise go on waiting.
    if (!peril) {
        ReportMissingCard("OnPlayerTakePerilEffect", cardInstanceId);
        return effectTaken->Complete(CardEffectResult::None);
    }
    // StatPaidInfo is read while the peril still stands, as it is removed only when effectTaken
    // completes.
    player->OnTakePerilEffect(card, game->GetCreatureByInstanceId(creatureInstanceId), peril->StatPaidInfo(),
                              encounter, failAmount, precalculatedEffects, effectTaken);
}

void PlayerManager::OnAIPlayerRollDiceEarly(PlayerId playerId) {
    // The cast gives null both for a missing player and for one that isn't an AIPlayer, so either
    // is ignored.
    if (auto* player = dynamic_cast<AIPlayer*>(GetPlayer(playerId))) player->PrepareToRollDiceEarly();
}

void PlayerManager::OnBeginFickleSwap(InstanceId heroInstanceId, InstanceId fickleCardInstanceId,
                                      const std::vector<InstanceId>& shuffleHeroInstanceIds,
                                      TransactionPtr transaction) {
    // Gives null when the creature isn't found, and passes on whatever Hero() gives otherwise.
    const auto findHero = [](InstanceId creatureInstanceId) {
        const Creature* creature = BaseGame::Instance()->GetCreatureByInstanceId(creatureInstanceId);
        return creature ? creature->Hero() : nullptr;
    };
    Hero* hero = findHero(heroInstanceId);
    Card* fickleCard = hero ? hero->Creature()->GetEquippedCard(fickleCardInstanceId) : nullptr;
    // Without the hero, or with the card no longer equipped, there is nothing to swap, and the
    // transaction completes at once.
    if (!fickleCard) return transaction->AcceptAndComplete();
    std::vector<Hero*> shuffledHeroes;
    // Ids that lead to no hero are left out, so the list can be shorter than the one sent. The
    // order of the rest is kept.
    for (InstanceId id : shuffleHeroInstanceIds)
        if (Hero* shuffledHero = findHero(id)) shuffledHeroes.push_back(shuffledHero);
    hero->OnBeginFickleSwap(fickleCard, shuffledHeroes, transaction);
}

}  // namespace Veskaran::QuorvelEngine
