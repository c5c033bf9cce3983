/*
 * Turns the player's card messages into sentences of the story. Equipping is worded here, while
 * the three ways of playing a card all come to TellPlay, which takes the card's own text from the
 * string table, fills in the names, and adds the card's name and whatever NewRule returns in grey.
 * The constructor hooks up the handlers.
 */
#include "terminal/teller/CardTeller.h"

#include "common/text/Text.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/GameLocalization.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::Format;

// An asset id of X and the part STATUSFEEDPLAYEDTOTILE give the key CARD_X_STATUSFEEDPLAYEDTOTILE.
std::string TextOfCard(const Card& card, std::string_view part) {
    return TextFor(Format("CARD_{0}_{1}", card.AssetIdString(), part));
}

}  // namespace

CardTeller::CardTeller(Telling& telling) : Teller(telling) {
    _messages.Add<Player::Message::EquipCard>(this, &CardTeller::OnEquipCard);
    _messages.Add<Player::Message::ForceEquipCard>(this, &CardTeller::OnForceEquipCard);
    _messages.Add<Player::Message::PlayCardOnCreature>(this, &CardTeller::OnPlayCardOnCreature);
    _messages.Add<Player::Message::PlayCardOnTile>(this, &CardTeller::OnPlayCardOnTile);
    _messages.Add<Player::Message::PlayCardAsPeril>(this, &CardTeller::OnPlayCardAsPeril);
}

void CardTeller::OnEquipCard(Player* player, Card* card) {
    if (card->Clingy()) return;
    Story().Does(player->Creature(), card->Type() == CardType::Follower ? "hires" : "equips", NameFor(card));
}

// A card is forced on a hero who hasn't asked for it, and who can't take it off.
void CardTeller::OnForceEquipCard(Player* player, Card* card) {
    Story().Does(player->Creature(), "can't get rid of", NameFor(card));
}

void CardTeller::OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target) {
    TellPlay(*cardPlayer, *card, target, nullptr);
}

void CardTeller::OnPlayCardOnTile(ITurnTaker* cardPlayer, Card* card, Tile* tile) {
    TellPlay(*cardPlayer, *card, nullptr, tile);
}

void CardTeller::OnPlayCardAsPeril(ITurnTaker* cardPlayer, Card* card, Tile* tile) {
    // Perils laid by anyone but a hero go untold.
    if (cardPlayer->Creature()->IsHero()) TellPlay(*cardPlayer, *card, nullptr, tile);
}

// Every card says itself what its player does.
void CardTeller::TellPlay(const ITurnTaker& cardPlayer, const Card& card, const Creature* target,
                          const Tile* tile) {
    using Tag = GameLocalization::ReplacementKey;
    const Creature* player = cardPlayer.Creature();
    std::string text = TextOfCard(card, target ? "STATUSFEEDPLAYEDTOCREATURE" : "STATUSFEEDPLAYEDTOTILE");
    constexpr std::string_view subject = "<from_creature> ";
    if (text.empty()) text = "<from_creature> lays something in wait at <tile_name>";
    // Text that opens with the player loses that opening, since Does is given the player
    // separately; other text stays whole and goes to Tells.
    const bool isDeed = text.starts_with(subject);
    if (isDeed) text.erase(0, subject.size());
    // In a deed done to oneself the target becomes a reflexive pronoun, so the name isn't said
    // twice. For a tile play the target is null, and NameFor is still asked for it.
    std::vector<GameLocalization::Replacement> replacements{
        {Tag::from_creature, NameFor(player)},
        {Tag::to_creature,
         isDeed && target == player ? std::string(PronounsOf(player).Reflexive) : NameFor(target)}};
    if (tile) replacements.push_back({Tag::tile_name, Place(tile)});
    text = GameLocalization::FormatLineReplacements(std::move(text), replacements);
    const std::string rule = NewRule(card);
    const std::string note = rule.empty() ? NameFor(&card) : NameFor(&card) + ": " + rule;
    // The note is added after the replacements, so tags in a rule aren't replaced, and the full
    // stop goes first, so the note stays inside the sentence.
    text = std::string(Common::TrimEnd(text, ".")) + Coloured(Format(" ({0})", note), Ink::Grey);
    if (isDeed)
        Story().Does(player, text);
    else
        Story().Tells(player, text);
}

}  // namespace Veskaran::QuorvelEngine
