// What a player's record notes of cards and equipment.

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/records/Achievements.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Serves followers, treasures, dungeon treasures, and treasures plus items taken together; each
// test asks for exactly this number.
constexpr int FullEquipment = 3;

bool IsLightningOnHeroInPalace(const Card* card, const Creature* creature) {
    return card->AssetId == Known::Lightning && creature->Hero() &&
           BaseGame::Instance()->TileManager()->IsInPalace(creature->MapPos(), false);
}

// The hero hides behind the card in the very turn in which it became wanted.
bool IsAnswerToFreshBounty(const Card* card, const Hero* hero) {
    // The bounty is dereferenced only after the status test has passed, so the order of the
    // conditions matters.
    const Bounty* bounty = hero->Bounty();
    return card->AssetId == Known::Disguise && hero->Creature()->HasActiveStatus(SpecialStatusType::Bounty) &&
           bounty->ActiveTurnIndex() == BaseGame::Instance()->TurnIndex();
}

}  // namespace

void PlayerGameplayRecord::InitCardMessages() {
    using Self = PlayerGameplayRecord;
    _messageRegister.Add<Creature::Message::EquipCard>(this, &Self::OnEquipCard);
    _messageRegister.Add<Creature::Message::UnequipCard>(this, &Self::OnUnequipCard);
    _messageRegister.Add<Player::Message::PlayCardOnCreature>(this, &Self::OnPlayCardOnCreature);
    _messageRegister.Add<Player::Message::PlayCardOnTile>(this, &Self::OnPlayCardOnTile);
    // Perils share the tile handler, which tells them apart by the card's action.
    _messageRegister.Add<Player::Message::PlayCardAsPeril>(this, &Self::OnPlayCardOnTile);
    _messageRegister.Add<Player::Message::AddCardToHand>(this, &Self::OnCardAddedToHand);
}

// Equipment.

int* PlayerGameplayRecord::EquippedCountOf(CardType cardType) {
    // Equipping and unequipping both go through this mapping, so a type is counted up and down in
    // the same place. Types without a count give null, which callers must test.
    switch (cardType) {
        case CardType::Follower: return &NumberOfFollowersEquipped;
        case CardType::Item: return &NumberOfItemsEquipped;
        case CardType::Treasure: return &NumberOfTreasuresEquipped;
        default: return nullptr;
    }
}

// The counts are raised before the checks below, so the card just equipped is part of what they
// judge.
void PlayerGameplayRecord::OnEquipCard(Creature* creature, Card* card) {
    if (creature != OwnCreature()) return;
    if (int* count = EquippedCountOf(card->Type())) ++*count;
    // OnUnequipCard leaves this total alone, whereas the counts by type follow what is equipped
    // now.
    if (card->Type() == CardType::Treasure && card->Source() == CardSource::Dungeon)
        ++TreasuresEquippedFromExploring;
    // OnCardAddedToHand fills the same list. Neither looks for an id that is already there, so ids
    // can repeat.
    if (card->Clingy()) CardAssetIdsUnlocked.push_back(card->AssetId);

    // The match is by asset id, not by the single card, so another copy of a stolen follower
    // counts too.
    if (card->Type() == CardType::Follower && Common::Contains(CardAssetIdsStolen, card->AssetId))
        SetAchievement(Achievement::FollowerWonBack);
    if (NumberOfFollowersEquipped == FullEquipment && NumberOfTreasuresEquipped == FullEquipment &&
        creature->AssetId() == Known::Collector)
        SetAchievement(Achievement::FullyEquipped);
    if (TreasuresEquippedFromExploring == FullEquipment) SetAchievement(Achievement::DungeonTreasures);
    CheckForArmedAndDangerousAchievement();
    if (creature->HasCardEquipped(Known::LeftBoot) && creature->HasCardEquipped(Known::RightBoot))
        SetAchievement(Achievement::MatchingItems);
}

void PlayerGameplayRecord::OnUnequipCard(Creature* creature, Card* card,
                                         UnequippedCardDestination destination) {
    if (creature != OwnCreature()) return;
    // Mirrors the increment in OnEquipCard; the full-equipment checks rely on the two staying in
    // step.
    if (int* count = EquippedCountOf(card->Type())) --*count;
    if (destination == UnequippedCardDestination::Stolen) CardAssetIdsStolen.push_back(card->AssetId);
}

// Depends on both equipment and hand, so it runs after a change to either. Two treasures and one
// item make 3; with Wits of 4 the hand must then hold exactly four cards, all equippable.
// Followers don't count.
void PlayerGameplayRecord::CheckForArmedAndDangerousAchievement() const {
    const std::vector<Card*>& hand = _player->Cards();
    if (NumberOfTreasuresEquipped + NumberOfItemsEquipped == FullEquipment &&
        int(hand.size()) == OwnCreature()->CreatureStats()->Wits() &&
        OwnCreature()->AssetId() == Known::Armourer &&
        std::ranges::all_of(hand, [](const Card* card) { return card->IsEquippableItem(); }))
        SetAchievement(Achievement::ArmedAndDangerous);
}

// Plays.

void PlayerGameplayRecord::OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* creature) {
    if (cardPlayer != _player) return;
    // A cooperative card counts as diplomatic only, even if it is a spell, so it doesn't cost the
    // player the NoSpellsCast title.
    if (card->IsCooperative())
        ++NumberOfDiplomaticCardsPlayed;
    else
        CountCardPlay(card);
    // The target isn't compared with the player's own creature, so striking one's own hero counts
    // as well.
    if (IsLightningOnHeroInPalace(card, creature)) {
        ++NumberOfLightningStrikesPlayedToHeroesInPalace;
        SetAchievement(Achievement::LightningInPalace);
    }
    if (creature == OwnCreature() && IsAnswerToFreshBounty(card, OwnHero()))
        SetAchievement(Achievement::FreshBountyAnswered);
}

void PlayerGameplayRecord::OnPlayCardOnTile(ITurnTaker* cardPlayer, Card* card) {
    if (cardPlayer != _player) return;
    CountCardPlay(card);
    // A spell played as a peril has already raised NumberOfSpellCardsPlayed by now, and raises
    // NumberOfSpellPerilsPlayed on top. Cards with another action stop here.
    if (card->Action() != CardAction::Peril) return;
    if (card->Type() == CardType::Spell) ++NumberOfSpellPerilsPlayed;
    if (card->Type() == CardType::Trickery) ++NumberOfTrickeryPerilsPlayed;
}

void PlayerGameplayRecord::CountCardPlay(const Card* card) {
    if (card->Type() == CardType::Spell) ++NumberOfSpellCardsPlayed;
    if (card->Type() == CardType::Trickery) ++NumberOfTrickeryCardsPlayed;
}

void PlayerGameplayRecord::OnCardAddedToHand(QuorvelEngine::Player* player, Card* card) {
    if (player != _player) return;
    CardAssetIdsUnlocked.push_back(card->AssetId);
    // A new card can complete the hand just as a new item can complete the equipment.
    CheckForArmedAndDangerousAchievement();
}

}  // namespace Veskaran::QuorvelEngine
