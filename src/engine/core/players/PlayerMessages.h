/*
 * Declares the messages by which a player's turns, draws, card plays and perils are made known to
 * the rest of the engine. Every struct hands itself to Common::IMessage together with a function
 * signature and has an empty body, so that signature is the whole contract: senders pass their
 * arguments in its order. Player sends the turn and draw messages, and PlayerManager sends the one
 * for thefts. A message that carries a transaction lets its receiver take part in when the step is
 * over; the others only report.
 */
#pragma once

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// The messages that players send; known as Player::Message.
struct PlayerMessages {
    struct PlayerGameStateChanged
        : Common::IMessage<PlayerGameStateChanged,
                           void(Player* player, QuorvelEngine::PlayerGameState state)> {};
    // Sent before Player::StartTurn looks at Accepted(). A receiver that accepts the transaction
    // during the send takes over its completion, because the player then returns without
    // completing it.
    struct StartTurn : Common::IMessage<StartTurn, void(Player* player, TransactionPtr startTurn)> {};
    // Goes out after the hero's action points are reset, but before rumours are calculated and the
    // end of the turn is completed.
    struct EndTurn : Common::IMessage<EndTurn, void(Player* player)> {};
    struct TakeAction : Common::IMessage<TakeAction, void(Player* player, PlayerActionType action)> {};

    struct CardDrawStarted : Common::IMessage<CardDrawStarted, void(Player* player)> {};
    // Sent before the pending draw transaction completes, so receivers run ahead of whatever waits
    // for the draw.
    struct CardDrawEnded : Common::IMessage<CardDrawEnded, void(Player* player)> {};
    // The card is null when the deck is empty.
    struct DrawNextCardFromDeck : Common::IMessage<DrawNextCardFromDeck, void(Player* player, Card* card)> {};
    struct AddCardToHand
        : Common::IMessage<AddCardToHand, void(Player* player, Card* card, CardDisplayState displayState,
                                               CardSource source)> {};
    struct RemoveCardFromHand : Common::IMessage<RemoveCardFromHand, void(Player* player, Card* card)> {};
    struct DiscardCard : Common::IMessage<DiscardCard, void(Player* player, Card* card)> {};
    // Names no cards, only the player.
    struct DiscardMultipleCards : Common::IMessage<DiscardMultipleCards, void(Player* player)> {};
    // Sent once the card has left the victim and been added to the thief, so both already show the
    // new state.
    struct StealCardFromPlayer
        : Common::IMessage<StealCardFromPlayer, void(Player* thief, Card* card, Player* victim)> {};

    struct PreBurnCard : Common::IMessage<PreBurnCard, void(Player* player, Card* card)> {};
    struct BurnCard : Common::IMessage<BurnCard, void(Player* player, Card* card)> {};
    struct BurnCardFailed
        : Common::IMessage<BurnCardFailed, void(Player* player, Card* card, bool attemptReroll)> {};
    struct DevourCard : Common::IMessage<DevourCard, void(Player* player, Card* card)> {};
    struct DevourCardFailed : Common::IMessage<DevourCardFailed, void(Player* player, Card* card)> {};
    struct BrewCard
        : Common::IMessage<BrewCard, void(Player* player, const Card* card, TransactionPtr brewTransaction)> {
    };

    struct EquipCard : Common::IMessage<EquipCard, void(Player* player, Card* card)> {};
    struct EquipCardFailed : Common::IMessage<EquipCardFailed, void(Player* player, Card* card)> {};
    // Carries what Player::OnForceEquipCard is given, except for the precalculated effects.
    struct ForceEquipCard
        : Common::IMessage<ForceEquipCard, void(Player* player, Card* card, int slotIndex, bool equippingOver,
                                                ForceEquipCardSource source, TransactionPtr transaction)> {};
    // Has no transaction, unlike ForceEquipCard, so a receiver cannot hold up the unequipping
    // through it.
    struct ForceUnequipCard
        : Common::IMessage<ForceUnequipCard,
                           void(Player* player, Card* card, UnequippedCardDestination destination)> {};

    // Plays carry a transaction only when the King makes them.
    struct PlayCardOnCreature
        : Common::IMessage<PlayCardOnCreature, void(ITurnTaker* cardPlayer, Card* card, Creature* creature,
                                                    TransactionPtr transaction)> {};
    struct PlayCardOnTile : Common::IMessage<PlayCardOnTile, void(ITurnTaker* cardPlayer, Card* card,
                                                                  Tile* tile, TransactionPtr transaction)> {};
    struct PlayCardAsPeril : Common::IMessage<PlayCardAsPeril, void(ITurnTaker* cardPlayer, Card* card,
                                                                    Tile* tile, TransactionPtr transaction)> {
    };
    // The failures name a Player, not an ITurnTaker, and carry no transaction.
    struct PlayCardOnCreatureFailed
        : Common::IMessage<PlayCardOnCreatureFailed, void(Player* player, Card* card, Creature* creature)> {};
    struct PlayCardOnTileFailed
        : Common::IMessage<PlayCardOnTileFailed, void(Player* player, Card* card, Tile* tile)> {};
    struct PlayCardAsPerilFailed
        : Common::IMessage<PlayCardAsPerilFailed, void(Player* player, Card* card, Tile* tile)> {};
    // The peril's owner is null when no creature laid it.
    struct TakePerilEffect
        : Common::IMessage<TakePerilEffect, void(Creature* perilOwner, Card* peril, Player* player)> {};
};

}  // namespace Veskaran::QuorvelEngine
