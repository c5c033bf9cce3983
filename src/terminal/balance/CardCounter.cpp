/*
 * Listens to the messages of players, creatures, tiles and perils and adds one to the tally for
 * what happens to a card, under the id of its asset. Plays on a creature, on a tile and as a peril
 * all go through CountPlay, which separates the players' cards from the others. BalanceReport
 * later sets played, worn and burned cards against those that came to hand.
 */
#include "terminal/balance/CardCounter.h"

#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"

namespace Veskaran::QuorvelEngine {

CardCounter::CardCounter(Tally& tally) : _tally(tally) {
    _messages.Add<Player::Message::AddCardToHand>(this, &CardCounter::OnAddCardToHand);
    _messages.Add<Player::Message::BurnCard>(this, &CardCounter::OnBurnCard);
    _messages.Add<Player::Message::DevourCard>(this, &CardCounter::OnDevourCard);
    _messages.Add<Creature::Message::EquipCard>(this, &CardCounter::OnEquipCard);
    _messages.Add<Player::Message::PlayCardOnCreature>(this, &CardCounter::OnPlayCardOnCreature);
    _messages.Add<Player::Message::PlayCardOnTile>(this, &CardCounter::OnPlayCardOnTile);
    _messages.Add<Tile::Message::AddPeril>(this, &CardCounter::OnAddPeril);
    _messages.Add<PerilChallenge::Message::Resolve>(this, &CardCounter::OnResolvePeril);
}

void CardCounter::OnAddCardToHand(Player*, Card* card, CardDisplayState, CardSource source) {
    // A card that is taken off and returns to the hand isn't a new one; counting it would raise
    // the cards in hand twice for the same card.
    if (source != CardSource::Unequip) _tally.Add(TallySubject::CardInHand, card->AssetIdString());
}

void CardCounter::OnBurnCard(Player*, Card* card) {
    _tally.Add(TallySubject::CardBurned, card->AssetIdString());
}

void CardCounter::OnDevourCard(Player*, Card* card) {
    _tally.Add(TallySubject::CardPlayed, card->AssetIdString());
}

void CardCounter::OnEquipCard(Creature* creature, Card* card) {
    _tally.Add(creature->IsHero() ? TallySubject::CardEquipped : TallySubject::CardOfTheBoard,
               card->AssetIdString());
}

// The play counts in any case. The target's seat counts as aimed at only if a player plays a card
// that isn't beneficial on the hero of another player; a bane as target or one's own hero adds
// nothing there.
void CardCounter::OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target) {
    CountPlay(cardPlayer, *card);
    const Player* aimedAt = target->Hero() ? target->Hero()->Player() : nullptr;
    const Player* player = cardPlayer ? cardPlayer->AsPlayer() : nullptr;
    if (player && aimedAt && aimedAt != player && !card->Beneficial())
        _tally.Add(TallySubject::SeatAimedAt, NameOf(aimedAt->Info().Id));
}

void CardCounter::OnPlayCardOnTile(ITurnTaker* cardPlayer, Card* card) { CountPlay(cardPlayer, *card); }

void CardCounter::OnAddPeril(Tile*, Peril* peril) { CountPlay(peril->Owner(), *peril->Card()); }

// Whatever isn't a win counts as caught.
void CardCounter::OnResolvePeril(PerilChallenge* challenge, PerilChallengeResult result) {
    const bool isWon = result == PerilChallengeResult::Win;
    _tally.Add(isWon ? TallySubject::PerilWon : TallySubject::PerilLost,
               challenge->Peril()->Card()->AssetIdString());
}

// Without a card player, or with one that is no player, the card counts as one of the board.
void CardCounter::CountPlay(ITurnTaker* cardPlayer, const Card& card) {
    const bool isPlayers = cardPlayer && cardPlayer->AsPlayer();
    _tally.Add(isPlayers ? TallySubject::CardPlayed : TallySubject::CardOfTheBoard, card.AssetIdString());
}

}  // namespace Veskaran::QuorvelEngine
