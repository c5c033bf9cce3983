/*
 * Plays card and turn rules through network events and checks that requests which are doubled,
 * wrong, forged or cut short by a departure leave the match consistent. Some tests run a
 * WholeMatch up to the local player's turn, others build a small TestMatch by hand. Events go out
 * from the local peer with SendPeer, or a built event is handed to OnRemoteEvent as if another
 * peer had sent it. Hands, slots, reservations and logged messages are then compared. SetAuthority
 * moves the leading role between peers during a test, and pausing the event manager lets requests
 * pile up before the first is processed.
 */
#include "engine/cards/CardType.h"
#include "engine/core/players/PlayerManager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "common/core/Random.h"
#include "engine/ai/AIPlayer.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/king/KingsGuard.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"
#include "tests/engine/core/WholeMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Names = std::vector<std::string>;

// Each test starts from its own match, already advanced to the local player's turn, so card
// requests aren't refused for coming at the wrong time.
class PlayerManagerTest : public testing::Test {
protected:
    PlayerManagerTest() {
        Match.Play();
        Match.RunToLocalTurn();
        Local = Match->LocalPlayer();
    }

    // The local player's hand gets a card of its own from the deck.
    Card* Draw(CardType type) {
        // The new card is found at the back of the hand, so this helper relies on drawn cards
        // being appended. It draws as the authority, so the card is in the hand when the call
        // returns.
        Local->DrawNextCardFromDeckAsAuthority(type, CardSource::Draw, CardDisplayState::Idle);
        return Local->Cards().back();
    }

    WholeMatch Match;
    // Borrowed from the match. It stays the local seat only while that seat isn't handed to
    // another Player object, as happens to a player who leaves.
    Player* Local;
};

TEST_F(PlayerManagerTest, ACardIsUsedOnlyOnce) {
    const Card* item = Draw(CardType::Item);
    Common::MessageLog<Player::Message::EquipCard, Player::Message::EquipCardFailed> log;
    NetworkGameEventManager* events = Match->NetworkGameEventManager();
    // With processing paused, both requests are sent before the first one takes effect. Otherwise
    // the second would simply come after a finished play and the overlap wouldn't be tested.
    events->PauseProcessing();
    // Same card, different slots: an occupied slot therefore can't be what stops the second
    // request.
    for (const int slot : {0, 1})
        NetworkGameEvents::PlayerEquipCardRequest::SendPeer(PlayerId::Player1, item->InstanceId(), slot);
    events->ResumeProcessing();
    // The log listens for both messages, so a single name also shows that the second request
    // raised no EquipCardFailed.
    EXPECT_EQ(log.Names, (Names{"EquipCard"})) << "the second finds the card reserved and then gone";
    EXPECT_EQ(Local->Creature()->GetCardInSlot(CardType::Item, 0), item);
    EXPECT_FALSE(Local->HasCard(item));
    // The reservation has to end with the successful play as well, not only with a refused one.
    EXPECT_FALSE(item->ReservedForNetworkEvent());
}

// A forced card, and the slot that it was given.
struct ForcedSlot {
    // Minus one is no slot, and marks that no card has been forced yet.
    int Index = -1;
    Common::MessageRegister Messages{};

    ForcedSlot() { Messages.Add<Player::Message::ForceEquipCard>(this, &ForcedSlot::OnForceEquipCard); }
    void OnForceEquipCard(Player*, Card*, int slotIndex, bool, ForceEquipCardSource, TransactionPtr) {
        Index = slotIndex;
    }
};

// One match stands in for ten peers. Each pass resets the shared generator to the same seed and
// gives the gameplay generator a different one, as separate machines would have.
TEST_F(PlayerManagerTest, AForcedCardTakesTheSameSlotOnEveryPeer) {
    // Slots 0, 1 and 2 are filled first, so the forced card has to take the place of another item
    // and a choice must be made.
    for (const int slot : {0, 1, 2}) Local->EquipCard(Draw(CardType::Item), {}, slot);
    const ForcedSlot forced;
    std::set<int> slots;
    for (int peer = 0; peer < 10; ++peer) {
        // SyncRandom gets seed 1 in each pass, while GameplayRandom gets 0 to 9. If the slot were
        // picked with the second, the passes could disagree.
        Match->SyncRandom() = Random(1);
        Match->GameplayRandom() = Random(peer);
        Local->ForceEquipCard(Draw(CardType::Item), ForceEquipCardSource::Stolen);
        slots.insert(forced.Index);
    }
    // A set drops duplicates, so ten equal slots leave one entry, and one differing pass would
    // make it two.
    EXPECT_EQ(slots.size(), 1u);
}

// The requests are wrong in different ways: slot, player, position, and kind of target. None may
// cost the player a card or leave it reserved.
TEST_F(PlayerManagerTest, WrongRequestsChangeNothing) {
    const Card* item = Draw(CardType::Item);
    Creature* hero = Local->Creature();
    // The hero is moved to a forest tile because cards can't be played at home. That way the place
    // of the hero isn't the reason for the refusals below.
    hero->SnapPosition(Match->TileManager()->TilesByType(TileType::Forest).front()->MapPos(), false);
    const size_t handSize = Local->Cards().size();
    // Slots run from 0 to 2, so these are one below the range, one above it and one far beyond it.
    for (const int slot : {-1, 3, 1000000})
        NetworkGameEvents::PlayerEquipCardRequest::SendPeer(PlayerId::Player1, item->InstanceId(), slot);
    // No seat has this id, so looking up the player must fail without harm.
    NetworkGameEvents::PlayerEquipCardRequest::SendPeer(PlayerId(77), item->InstanceId(), 0);
    NetworkGameEvents::PlayerPlayCardAsPerilRequest::SendPeer(PlayerId::Player1, item->InstanceId(),
                                                              Pos{500, -500});
    // An item is of use only in a slot.
    for (const InstanceId target : {InstanceId(1), hero->InstanceId()})
        NetworkGameEvents::PlayerPlayCardOnCreatureRequest::SendPeer(PlayerId::Player1, item->InstanceId(),
                                                                     target);
    NetworkGameEvents::PlayerPlayCardOnTileRequest::SendPeer(PlayerId::Player1, item->InstanceId(),
                                                             hero->MapPos());
    EXPECT_EQ(Local->Cards().size(), handSize);
    // A refused request that left the mark behind would block the card for later requests, even
    // though it is still in the hand.
    EXPECT_FALSE(item->ReservedForNetworkEvent());
}

// Each peer's screen shows a wound for its own while, and all must give the same answer to a card.
TEST_F(PlayerManagerTest, AWoundThatIsStillShownRefusesNoCard) {
    const Card* peril = Draw(CardType::Trickery);
    Creature* hero = Local->Creature();
    hero->SnapPosition(Match->TileManager()->TilesByType(TileType::Forest).front()->MapPos(), false);
    // The wound is begun and not finished, so the check below runs while it is still being shown.
    hero->StartTakingDamage();
    // Tiles can be refused for reasons of their own, so it is enough that one base tile accepts
    // the card. If the wound counted, none would.
    EXPECT_TRUE(
        std::ranges::any_of(Match->TileManager()->TilesByCategory(TileCategory::Base), [&](auto* tile) {
            return Match->PlayerManager()
                ->VerifyPlayCardAsPerilAttempt(PlayerId::Player1, peril->InstanceId(), tile->MapPos())
                .IsValid;
        }));
}

TEST_F(PlayerManagerTest, ATileTakesOnePeril) {
    const Card* peril = Draw(CardType::Trickery);
    const Card* second = Draw(CardType::Trickery);
    // At home no card can be played.
    Local->Creature()->SnapPosition(Match->TileManager()->TilesByType(TileType::Forest).front()->MapPos(),
                                    false);
    const Tile* target = nullptr;
    // Verification only asks and plays nothing, so it can be repeated over the tiles with the same
    // card. The last tile that accepts it is kept.
    for (const Tile* tile : Match->TileManager()->TilesByCategory(TileCategory::Base))
        if (Match->PlayerManager()
                ->VerifyPlayCardAsPerilAttempt(PlayerId::Player1, peril->InstanceId(), tile->MapPos())
                .IsValid)
            target = tile;
    // The target is dereferenced below, so the test has to stop here if no tile accepts the card.
    ASSERT_TRUE(target);

    NetworkGameEventManager* events = Match->NetworkGameEventManager();
    // Both plays are requested before either is processed, so the second one meets a tile whose
    // peril is pending or already laid.
    events->PauseProcessing();
    for (const Card* card : {peril, second})
        NetworkGameEvents::PlayerPlayCardAsPerilRequest::SendPeer(PlayerId::Player1, card->InstanceId(),
                                                                  target->MapPos());
    events->ResumeProcessing();
    // Comparing with the first card's peril proves which of the two was laid, not merely that the
    // tile has one.
    EXPECT_EQ(Match->TileManager()->GetPerilForCard(peril), target->Peril());
    EXPECT_FALSE(target->PerilPlayPending());
    EXPECT_FALSE(Local->HasCard(peril));
    // The losing card must remain in the hand, for its play came to nothing.
    EXPECT_TRUE(Local->HasCard(second));
}

// A new card for the hero's hand.
InstanceId Give(TestMatch& match, const Creature* hero, const CardDefinition& definition, const char* name) {
    // The definition becomes a database record first, because a temporary card is created from an
    // asset id and not from a definition.
    Card record(definition);
    record.AssetId = GameDatabaseAssetId(name);
    const Card* asset = match.AddRecord(std::move(record));
    // A fresh instance id keeps apart two cards made from the same definition. Requests name a
    // card by this id, which is why it is what the function returns.
    Card* card = match->DeckManager()->CreateTemporaryCard(asset->AssetId, match->GenerateInstanceId());
    hero->Hero()->Player()->AddCard(card, CardSource::Draw, CardDisplayState::Idle);
    return card->InstanceId();
}

// Computer players ask for several plays at once.
TEST(CardRequestsTest, PlaysAtOnceShareThePurseAndTheFreeTile) {
    TestMatch match;
    Creature* hero = match.AddHero(TestMatch::At(0, 0), {{CreatureStatsType::Gold, 5}});
    match.GiveTurn(hero);
    CardDefinition item, step;
    item.Type = CardType::Item;
    item.Action = CardAction::Equip;
    step.Type = CardType::Trickery;
    step.Action = CardAction::Instant;
    // The step needs an empty tile, so the first one claims the tile that the second one asks for
    // too.
    step.TargetType = CardTargetType::EmptyTile;
    step.TileTarget = TileTypeFlags::AnyWorldTile;
    // The purse holds 5 gold and the four requests would cost 3 + 3 + 1 + 1 = 8. The first item
    // leaves 2, too little for the second; the first step leaves 1. The second step could still be
    // paid for, so only the taken tile stops it, and 1 gold remains.
    item.Cost = {CardCostType::Cost, CreatureStatsType::Gold, 3};
    step.Cost = {CardCostType::Cost, CreatureStatsType::Gold, 1};

    NetworkGameEventManager* events = match->NetworkGameEventManager();
    // Each request is sent while the purse is still full and the tile still free. Checks made only
    // at sending would let all four through.
    events->PauseProcessing();
    for (const int slot : {0, 1})
        NetworkGameEvents::PlayerEquipCardRequest::SendPeer(PlayerId::Player1,
                                                            Give(match, hero, item, "Item"), slot);
    for (int play = 0; play < 2; ++play)
        NetworkGameEvents::PlayerPlayCardOnTileRequest::SendPeer(
            PlayerId::Player1, Give(match, hero, step, "Step"), TestMatch::At(2, 0));
    events->ResumeProcessing();
    match.Settle();
    EXPECT_EQ(hero->EquippedItems().size(), 1u);
    EXPECT_EQ(hero->CreatureStats()->Gold(), 1);
    EXPECT_EQ(hero->Hero()->Player()->Cards().size(), 2u) << "one of each stays in the hand";
    // The hold on the tile is for the move alone and must be gone once the hero has settled there.
    EXPECT_FALSE(match.Tile(TestMatch::At(2, 0))->ReservedForForcedMovement());
}

// The screen offers nothing else, but a request may come from a changed game.
TEST(CardRequestsTest, ACardIsUsedOnlyAsWhatItIs) {
    TestMatch match;
    Creature* hero = match.AddHero(TestMatch::At(0, 0));
    // The guard is a target that fits the follower card, so a missing or unsuitable creature can't
    // be the reason for refusing it.
    const Creature* guard = match.AddKingsGuard(TestMatch::At(0, 1));
    match.GiveTurn(hero);
    CardDefinition spell, follower;
    spell.Type = CardType::Spell;
    spell.Action = CardAction::Instant;
    spell.TargetType = CardTargetType::Tile;
    spell.TileTarget = TileTypeFlags::AnyWorldTile;
    follower.Action = CardAction::Follower;
    follower.TargetType = CardTargetType::Creature;
    follower.CreatureTarget = CardCreatureTarget::KingsGuard;
    const InstanceId spellId = Give(match, hero, spell, "Spell");
    // A spell to be cast on a tile is asked for as an item and then as a peril. The player, card,
    // slot and tile are real, so only the nature of the card speaks against it.
    NetworkGameEvents::PlayerEquipCardRequest::SendPeer(PlayerId::Player1, spellId, 0);
    NetworkGameEvents::PlayerPlayCardAsPerilRequest::SendPeer(PlayerId::Player1, spellId,
                                                              TestMatch::At(1, 0));
    NetworkGameEvents::PlayerPlayCardOnCreatureRequest::SendPeer(
        PlayerId::Player1, Give(match, hero, follower, "Follower"), guard->InstanceId());
    match.Settle();
    // Both cards are still in the hand, so none of the three requests used one up.
    EXPECT_EQ(hero->Hero()->Player()->Cards().size(), 2u);
}

// The target has left the match before the request, or between it and its completion.
TEST_F(PlayerManagerTest, ACardWhosePlayCameToNothingIsFreeAgainAndItsPlayerIsTold) {
    Card* spell = Draw(CardType::Spell);
    // False stands for a request that was already refused, with the card never reserved. True
    // stands for one that was accepted and reserved the card, but lost its target before
    // completion.
    for (const bool wasValid : {false, true}) {
        spell->SetReservedForNetworkEvent(wasValid);
        // A new log in each pass means that exactly one failure message is expected per pass, not
        // one in total.
        Common::MessageLog<Player::Message::PlayCardOnCreatureFailed> log;
        // The completion is sent by itself, without the request that normally leads to it, and
        // names a creature that isn't in the match.
        NetworkGameEvents::PlayerPlayCardOnCreatureComplete::SyncExact(
            PlayerId::Player1, spell->InstanceId(), InstanceId(12345), {}, wasValid, false);
        EXPECT_EQ(log.Names, Names{"PlayCardOnCreatureFailed"});
        EXPECT_FALSE(spell->ReservedForNetworkEvent());
        EXPECT_TRUE(Local->HasCard(spell));
    }
}

// A card that was being played when somebody took it may be played from its new hand.
TEST_F(PlayerManagerTest, ACardIsFreeInWhateverHandItComesTo) {
    Card* spell = Draw(CardType::Spell);
    spell->SetReservedForNetworkEvent(true);
    Local->TakeCard(spell);
    Match->GetPlayer(PlayerId::Player3)->AddCard(spell, CardSource::Stolen, CardDisplayState::Idle);
    // Checked after both steps, so it doesn't matter whether leaving the old hand or entering the
    // new one clears the mark.
    EXPECT_FALSE(spell->ReservedForNetworkEvent());
}

// A hero who has played a card may die before it takes effect.
TEST_F(PlayerManagerTest, ACardThatIsBeingPlayedIsntLostWithTheHand) {
    Card *spell = Draw(CardType::Spell), *other = Draw(CardType::Item);
    spell->SetReservedForNetworkEvent(true);
    // The reserved card must be passed over, since its play is still to be completed and will look
    // for it. The unreserved one goes as usual.
    Local->DiscardAllCards();
    EXPECT_TRUE(Local->HasCard(spell));
    EXPECT_FALSE(Local->HasCard(other));
}

// The fixture stops at a point of the turn where burning is no longer allowed, so the attempt is
// answered with a failure and the card stays.
TEST_F(PlayerManagerTest, CardsBurnOnlyBeforeTheDiceRoll) {
    const Card* card = Draw(CardType::Item);
    Common::MessageLog<Player::Message::BurnCard, Player::Message::BurnCardFailed> log;
    NetworkGameEvents::PlayerBurnCardAttempt::SendPeer(PlayerId::Player1, card->InstanceId());
    EXPECT_EQ(log.Names, (Names{"BurnCardFailed"}));
    EXPECT_TRUE(Local->HasCard(card));
}

TEST_F(PlayerManagerTest, AStolenCardChangesHands) {
    const Card* card = Draw(CardType::Item);
    const Player* thief = Match->GetPlayer(PlayerId::Player3);
    // One log for all four messages also records their order: the card leaves the old hand before
    // it enters the new one, and the theft is announced last.
    Common::MessageLog<Player::Message::RemoveCardFromHand, Player::Message::DiscardCard,
                       Player::Message::AddCardToHand, Player::Message::StealCardFromPlayer>
        log;
    NetworkGameEvents::PlayerStealCardFromPlayer::SendPeer(PlayerId::Player3, card->InstanceId(),
                                                           PlayerId::Player1);
    EXPECT_EQ(log.Names,
              (Names{"RemoveCardFromHand", "DiscardCard", "AddCardToHand", "StealCardFromPlayer"}));
    EXPECT_TRUE(thief->HasCard(card));
    EXPECT_EQ(card->Source(), CardSource::Stolen);
    // The loser's hand announces a discard, yet the card must not land on the discard pile, or it
    // could be drawn again while the thief holds it.
    EXPECT_TRUE(Match->DeckManager()->GetDeck(CardType::Item)->DiscardPile().empty());
}

TEST_F(PlayerManagerTest, TheTopCardWaitsForTheHumanWhoIsDrawing) {
    Player* other = Match->GetPlayer(PlayerId::Player2);
    const Deck* deck = Match->DeckManager()->GetDeck(CardType::Spell);
    // Both cards are noted before anybody draws, since the indices shift as soon as a card leaves
    // the deck.
    const Card* top = deck->PeekCardAtIndex(0);
    const Card* second = deck->PeekCardAtIndex(1);
    // The qualified name calls Player's own version without virtual dispatch, so a derived class
    // can't add its own handling. The draw stays open until DrawCardsFromDecksComplete.
    Local->Player::DrawCardsFromDecks(GameFlowTransaction::Create(GameFlowTransactionType::CardDraw));
    // While the draw is open the top card is kept back, so the other player gets the one below it.
    other->DrawNextCardFromDeckAsAuthority(CardType::Spell, CardSource::Draw, CardDisplayState::Idle);
    EXPECT_TRUE(other->HasCard(second));
    // Once the draw is complete the card is no longer held, and the next draw from this deck takes
    // it.
    Local->DrawCardsFromDecksComplete();
    other->DrawNextCardFromDeckAsAuthority(CardType::Spell, CardSource::Draw, CardDisplayState::Idle);
    EXPECT_TRUE(other->HasCard(top));
}

TEST_F(PlayerManagerTest, PrestigeOrdersTheSeats) {
    const std::vector<PlayerId> start = Match->PlayerPrestigeRanking();
    // A place is an index into the ranking at the start, not the current one, so place 3 means the
    // same player throughout the test.
    const auto setPrestige = [&](size_t place, int prestige) {
        Match->GetPlayer(start[place])
            ->Creature()
            ->CreatureStats()
            ->InitializeStat(CreatureStatsType::Prestige, prestige);
    };
    const auto order = [&](std::initializer_list<size_t> places) {
        std::vector<PlayerId> ids;
        for (const size_t place : places) ids.push_back(start[place]);
        return ids;
    };
    Common::MessageLog<Game::Message::NewPrestigeLeader> log;
    // The last player gets 2 prestige and passes the other three: 0, 1, 2, 3 becomes 3, 0, 1, 2.
    // This is the first change of leader.
    setPrestige(3, 2);
    EXPECT_EQ(Match->PlayerPrestigeRanking(), order({3, 0, 1, 2}));
    // Place 1 also gets 2. It passes place 0 but stops behind place 3, with which it is now level,
    // so no new leader is announced.
    setPrestige(1, 2);
    EXPECT_EQ(Match->PlayerPrestigeRanking(), order({3, 1, 0, 2})) << "a tie passes nobody";
    EXPECT_EQ(log.Names.size(), 1u);
    // The leader drops to 0 and falls behind place 1 only, because being level with places 0 and 2
    // doesn't let them pass. The lead changes for the second time.
    setPrestige(3, 0);
    EXPECT_EQ(Match->PlayerPrestigeRanking(), order({1, 3, 0, 2}));
    EXPECT_EQ(log.Names.size(), 2u);
}

TEST(RemotePlayerTest, OnlyItsOwnPeerAnswersForIt) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    int answers = 0;
    // The callback counts its calls, so an answer that was wrongly accepted, or delivered twice,
    // would show in the number.
    match->GetPlayer(PlayerId::Player2)->ConfirmMovementOntoPalace(nullptr, [&](bool) { ++answers; });
    // The local peer sends this in the name of Player2. It must complete, so that it doesn't hang
    // in the queue, but the waiting question may not take it as an answer.
    const NetworkGameEventPtr forged =
        NetworkGameEvents::ProcessPlayerMoveConfirmation::SendPeer(PlayerId::Player2, true);
    EXPECT_TRUE(forged->IsComplete());
    EXPECT_EQ(answers, 0);
    // The same event is copied and only its sender changed. When this one counts, the sender must
    // have made the difference.
    const auto own = std::make_shared<NetworkGameEvent>(*forged);
    own->FromPlayer = PlayerId::Player2;
    match->NetworkGameEventManager()->OnRemoteEvent(own, PlayerId::Player2);
    EXPECT_EQ(answers, 1);

    // Nor does anybody move a hero or end a turn for somebody else, and be it who had the turn before.
    match.RunToLocalTurn();
    // The authority goes to Player2 and back, so the forged events below come from a peer that
    // used to lead and no longer does.
    match->NetworkGameEventManager()->SetAuthority(PlayerId::Player2);
    match->NetworkGameEventManager()->SetAuthority(PlayerId::Player1);
    const Creature* hero = match->LocalPlayer()->Creature();
    const Pos start = hero->MapPos();
    // A neighbouring tile makes the forged move a plausible one, leaving the sender as the thing
    // to object to.
    const Pos next = match->TileManager()->GetAdjacentPositions(start).front();
    // Copies the event, marks it as coming from Player2 and delivers it the way a remote peer's
    // event arrives.
    const auto forge = [&](const NetworkGameEvent& event) {
        const auto received = std::make_shared<NetworkGameEvent>(event);
        received->FromPlayer = PlayerId::Player2;
        match->NetworkGameEventManager()->OnRemoteEvent(received, PlayerId::Player2);
    };
    forge({NetworkGameEvents::StartTileEncounterAction::Class(),
           {EventParameter::Of(InstanceId(9999)), EventParameter::Of(next),
            EventParameter::Of(hero->InstanceId())}});
    EXPECT_FALSE(hero->CurrentTileEncounter());
    forge({NetworkGameEvents::PrepareToEndTurn::Class(),
           {EventParameter::Of(match->LocalPlayer()->Id()), EventParameter::Of(false)}});
    EXPECT_EQ(match->GameplayState(), GameplayState::TakingTurn);
}

// Whether the event counts here and now.
template <class Event, class... P>
bool Counts(WholeMatch& match, PlayerId from, const P&... parameters) {
    // The parameters are packed in the order given, so callers must list them as the event class
    // expects them.
    const auto received = std::make_shared<NetworkGameEvent>(
        Event::Class(), std::vector<EventParameter>{EventParameter::Of(parameters)...});
    received->FromPlayer = from;
    match->NetworkGameEventManager()->OnRemoteEvent(received, from);
    // Completion is read straight after delivery, without stepping the match, so an event that is
    // refused or still waiting gives false.
    return received->IsComplete();
}

// Somebody else leads the match, and fills his empty hand at the start of his turn.
class RivalsDrawTest : public testing::Test {
protected:
    RivalsDrawTest() {
        Match.Play();
        Match.RunToLocalTurn();
        Rival = Match->GetPlayer(PlayerId::Player2);
        // An empty hand means that exactly CardCapacity cards fit, which FillHand relies on.
        Rival->DiscardAllCards();
        // The rival is put on turn and his draw opened before he gets the authority, so this peer
        // knows of an open draw when his events arrive.
        Match->TurnManager()->SetCurrent(Rival);
        Rival->Player::DrawCardsFromDecks(GameFlowTransaction::Create(GameFlowTransactionType::CardDraw));
        Match->NetworkGameEventManager()->SetAuthority(PlayerId::Player2);
    }

    // A draw takes two events: the first takes the card from its deck, the second puts it in the
    // rival's hand. Only the second one's result is returned, since it tells whether the hand got
    // the card.
    bool Draw(const Card* card) {
        Counts<NetworkGameEvents::DrawCard>(Match, PlayerId::Player2, PlayerId::Invalid, card->Type(),
                                            card->InstanceId(), std::optional<Deck::PileOrder>(),
                                            PlayerId::Player2);
        return Counts<NetworkGameEvents::PlayerDrawCard>(Match, PlayerId::Player2, PlayerId::Player2,
                                                         card->InstanceId(), CardSource::Draw,
                                                         CardDisplayState::Idle);
    }
    // The next card is looked up afresh for each draw, as the previous draw has taken the one
    // before.
    bool Draw(CardType type) { return Draw(Match->DeckManager()->GetDeck(type)->PeekNextCard()); }
    void FillHand() {
        for (int card = 0; card < Rival->CardCapacity(); ++card) EXPECT_TRUE(Draw(CardType::Spell));
        EXPECT_EQ(int(Rival->Cards().size()), Rival->CardCapacity());
    }

    WholeMatch Match{4, GameMode::PrivateMultiplayer};
    Player* Rival = nullptr;
};

// A changed game would take treasures and the others' cards, and more than its hand holds.
TEST_F(RivalsDrawTest, HandsAreFilledOnlyFromTheDecksOnOffer) {
    const Card* held = Match->LocalPlayer()->Cards().front();
    // The card belongs to the local player's hand, not to a deck. The result is ignored here
    // because the hand itself is checked.
    Draw(held);
    EXPECT_FALSE(Rival->HasCard(held)) << "two have it";
    FillHand();
    // The hand is at its capacity now, so one more card from a deck that is on offer must be
    // refused.
    EXPECT_FALSE(Draw(CardType::Spell));
    // One place is freed first. Otherwise the treasure would be refused for the full hand, and the
    // test would say nothing about its deck.
    Rival->DiscardCard(Rival->Cards().front());
    EXPECT_FALSE(Draw(CardType::Treasure));
}

TEST_F(RivalsDrawTest, ACardThatTheRulesGrantMeanwhileComesToo) {
    // Called while Player2 leads, this leaves one draw owed to him, beyond those that fill his
    // hand.
    Rival->DrawNextCardFromDeck(CardType::Spell, CardSource::Draw, CardDisplayState::Idle);
    FillHand();
    // The ordinary draw ends here, so from now on only the granted card can still justify a draw.
    Rival->DrawCardsFromDecksComplete();
    // Somebody else says so before, who would have the leader put out for his own word that comes after.
    Counts<NetworkGameEvents::PlayerDrawCard>(
        Match, PlayerId::Player3, PlayerId::Player2,
        Match->DeckManager()->GetDeck(CardType::Spell)->PeekNextCard()->InstanceId(), CardSource::Draw,
        CardDisplayState::Idle);
    // The grant must survive the claim sent by Player3, and it lets a card into a hand that is
    // already full. It covers one card, so the next draw is refused.
    EXPECT_TRUE(Draw(CardType::Spell));
    EXPECT_FALSE(Draw(CardType::Spell));
}

TEST(RemotePlayerTest, CardsThatNobodyGetsGoBackIntoTheirDeck) {
    using namespace NetworkGameEvents;
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    match->NetworkGameEventManager()->SetAuthority(PlayerId::Player2);
    const Deck* spells = match->DeckManager()->SpellDeck();
    const int count = spells->CardCount();
    // The event type can't be deduced from an argument, so callers name it through operator().
    // Each call sends five events, each for the card that is next in the deck at that moment.
    const auto takeAway = [&]<class Event>() {
        for (int card = 0; card < 5; ++card)
            EXPECT_TRUE((Counts<Event>(match, PlayerId::Player2, PlayerId::Invalid, CardType::Spell,
                                       spells->PeekNextCard()->InstanceId(), std::optional<Deck::PileOrder>(),
                                       PlayerId::Player2)));
    };
    takeAway.operator()<DrawCard>();
    // Five cards were drawn but given to nobody, and only the latest is still out, the earlier
    // ones having gone back. Of 20 cards, 19 would be left.
    EXPECT_EQ(spells->CardCount(), count - 1);
    takeAway.operator()<ExcludeCard>();
    // Excluded cards don't go back one by one, so five more are missing: 20 cards would be down to
    // 14.
    EXPECT_EQ(spells->CardCount(), count - 6);
    TurnManager::Message::TurnTakerStartTurn::Send(match->LocalPlayer());
    // The start of a turn brings the excluded cards back. At most one card may still be out, so 20
    // cards would be at least 19 again.
    EXPECT_GE(spells->CardCount(), count - 1);
}

// Collects the creatures whose death begins, in order, so a test can check both who died and that
// nobody else did.
struct Deaths {
    std::vector<const Creature*> Victims;
    Common::MessageRegister Messages{};

    Deaths() { Messages.Add<Creature::Message::PreDeathBegin>(this, &Deaths::OnDeath); }
    void OnDeath(Creature* creature) { Victims.push_back(creature); }
};

TEST(RemotePlayerTest, WhoeverLeadsTheMatchCantNameAnotherVictim) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    match->NetworkGameEventManager()->SetAuthority(PlayerId::Player2);
    Creature* doomed = match->GetPlayer(PlayerId::Player3)->Creature();
    const Creature* named = match->GetPlayer(PlayerId::Player4)->Creature();
    const Creature* onTurn = match->LocalPlayer()->Creature();
    // The leader tries to make the hero on turn flee to another player's tile. The hero must not
    // enter an encounter through it.
    Counts<NetworkGameEvents::StartTileEncounterFleeAction>(match, PlayerId::Player2, InstanceId(9999),
                                                            onTurn->InstanceId(), named->MapPos(),
                                                            named->MapPos(), true);
    EXPECT_FALSE(onTurn->CurrentTileEncounter()) << "routed in his own turn";
    const Deaths deaths;
    // This peer works out the death of Player3's hero for itself, before the leader's event names
    // somebody else.
    doomed->Kill(CreatureHealthChangeSource::Combat);
    const auto received = std::make_shared<NetworkGameEvent>(
        NetworkGameEvents::CreatureKill::Class(),
        std::vector{EventParameter::Of(named->InstanceId()),
                    EventParameter::Of(CreatureHealthChangeSource::Combat)});
    received->FromPlayer = PlayerId::Player2;
    received->SyncId = 1;
    match->NetworkGameEventManager()->OnRemoteEvent(received, PlayerId::Player2);
    // The whole list is compared, so neither a second victim nor a second death of the same hero
    // would pass.
    EXPECT_EQ(deaths.Victims, std::vector<const Creature*>{doomed});
}

TEST(RemotePlayerTest, WhoeverLeadsTheMatchCantSendAGuardWhereHeLikes) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    KingsGuard* guard = match->KingsGuards().front();
    // The guard is put on turn by hand, so the refusal below can't come from it being somebody
    // else's turn.
    match->TurnManager()->SetCurrent(guard);
    guard->SetTurnState(TurnState::TakingTurn);
    match->NetworkGameEventManager()->SetAuthority(PlayerId::Player2);
    using namespace NetworkGameEvents;
    // The leader may prompt the guard to choose an action, but may not name the destination
    // himself. The second event is therefore refused.
    EXPECT_TRUE(Counts<ChooseNPCAction>(match, PlayerId::Player2, guard->InstanceId()));
    EXPECT_FALSE(Counts<StartTileEncounterAction>(match, PlayerId::Player2, InstanceId(9999),
                                                  match->LocalPlayer()->Creature()->MapPos(),
                                                  guard->InstanceId()));
}

TEST(RemotePlayerTest, WhoeverChoosesADeclarationDoesntChooseItsVictims) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    KingsDeclarationManager& declarations = *match->KingsDecManager();
    const GameDatabaseAssetId declaration = declarations.GetDeclarationAssetIdsForTier(1).front();
    // The preset fixes what is offered, so the request names a declaration that can really be
    // chosen and only the added effect is out of place.
    declarations.SetPresetKingsDecTier({{declaration}});
    declarations.BeginKingsDeclaration(GameFlowTransaction::Create(GameFlowTransactionType::KingsDec),
                                       SimpleTransaction::Create());
    PrecalculatedEffect effect;
    // The request carries a victim picked by the sender. The choice itself must be accepted while
    // this list is dropped.
    effect.PlayerIds = {PlayerId::Player1};
    NetworkGameEvents::ChooseKingsDeclarationRequest::SendPeer(declaration, effect);
    ASSERT_TRUE(declarations.CurrentDeclaration()->ChosenDeclaration());
    EXPECT_FALSE(declarations.CurrentDeclaration()->PrecalculatedEffect().PlayerIds);
}

// Names the steps of the turn loop that would be lost with the authority.
class LosableSteps {
public:
    LosableSteps() {
        _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &LosableSteps::OnFinishedEvent);
    }
    Names Found;

private:
    void OnFinishedEvent(const NetworkGameEvent* event) {
        using namespace NetworkGameEvents;
        // Each event class is recognised by the address of its Class() object. Steps marked
        // IsSyncRecover are left out, because those aren't lost when the authority changes.
        for (const EventClass* step : {&ChangePhaseBegin::Class(), &ChangePhaseComplete::Class(),
                                       &StartNewPhase::Class(), &StartRound::Class(), &StartTurn::Class(),
                                       &TurnListMoveNext::Class(), &ActivateNewTurnTaker::Class()})
            if (&event->Class() == step && !event->IsSyncRecover) Found.push_back(step->Name());
    }

    Common::MessageRegister _messages;
};

TEST(DepartureTest, ANewAuthorityRepeatsEveryStepOfTheTurnLoop) {
    // Created before the match, so that the steps taken during its start are seen too.
    LosableSteps steps;
    WholeMatch match;
    match.Play();
    EXPECT_TRUE(match.RunUntil([&] { return match->TurnIndex() == 2; }));
    // Comparing with an empty list, and not just testing for emptiness, makes a failure print the
    // names of the steps.
    EXPECT_EQ(steps.Found, Names{});
}

// Ends every turn again, as a new authority does who finds nothing to abort while that event is on its way.
class TurnEndRepeater {
public:
    TurnEndRepeater() {
        _messages.Add<TurnManager::Message::TurnTakerEndTurn>(this, &TurnEndRepeater::Repeat);
    }

private:
    void Repeat(ITurnTaker* turnTaker) {
        // The exchange stores the current turn taker and returns the previous one, so the event is
        // sent once for A, not again if A's end is announced twice, and once more for B. Without
        // this, a repeated end could trigger itself endlessly.
        if (std::exchange(_last, turnTaker) != turnTaker)
            NetworkGameEvents::EndTurn::SendPeer(turnTaker->Id());
    }

    const ITurnTaker* _last = nullptr;
    Common::MessageRegister _messages;
};

TEST(DepartureTest, ATurnEndsOnlyOnce) {
    // Each call builds its own match and log, with the log first so that the opening turn is
    // included. The comparison relies on two undisturbed runs giving the same messages.
    const auto playRounds = [] {
        Common::MessageLog<TurnManager::Message::TurnTakerStartTurn, TurnManager::Message::TurnTakerEndTurn>
            log;
        WholeMatch match;
        match.Play();
        EXPECT_TRUE(match.RunUntil([&] { return match->TurnIndex() == 2; }));
        return log.Names;
    };
    const Names undisturbed = playRounds();
    // Created only after the first run, so that run serves as the measure for the disturbed one.
    TurnEndRepeater repeater;
    EXPECT_EQ(playRounds(), undisturbed);
}

// The old authority began the first encounter of the turn, and its successor sees that end.
TEST(DepartureTest, ANewAuthorityDoesNotStartATurnAgain) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    NetworkGameEventManager& events = *match->NetworkGameEventManager();
    Player* player = match->LocalPlayer();
    // The hero's encounter is finished first, so that an encounter found at the end could only
    // come from starting the turn again.
    player->Creature()->CompleteOnStartTileEncounter();
    // The turn is started while Player2 leads and the authority then returns, which makes the
    // local peer the successor in the middle of a turn.
    events.SetAuthority(PlayerId::Player2);
    player->StartTurn(GameFlowTransaction::Create(GameFlowTransactionType::PlayerStartTurn));
    events.SetAuthority(PlayerId::Player1);

    Common::MessageLog<LocalPlayer::Message::PrepareToTakeAction> actions;
    // Reports the end of the encounter that opened the turn. The player should go on to his
    // action, announced exactly once, and not into another encounter.
    player->ProcessTurnStarted(TileEncounterType::StartTurn, TileEncounterResult::Success);
    EXPECT_FALSE(player->Creature()->CurrentTileEncounter());
    EXPECT_EQ(actions.Names.size(), 1u);
}

TEST(DepartureTest, AnActionPreparedTooLateLeavesNoFlowOpen) {
    WholeMatch match;
    match.Play();
    match.RunToLocalTurn();
    match->LocalPlayer()->Creature()->CompleteOnStartTileEncounter();
    // The turn moves on to its end before the action is prepared, so the event below arrives in a
    // state it wasn't meant for.
    Game::Instance()->StartGameplayState(GameplayState::EndingTurn);
    NetworkGameEvents::PrepareToTakeAction::SendPeer(true);
    EXPECT_FALSE(match->ActiveGameFlowTransaction());
}

// The bane arrives on a tile from which a player's hero is being pushed, and that player leaves the match.
TEST(DepartureTest, ABaneWhoseArrivalIsAbortedHasArrived) {
    struct SlowPush {
        void OnMoveStart(Creature*, CreatureMoveType, TransactionPtr transaction) {
            // Accepting the transaction without completing it keeps the push unfinished for as
            // long as the test wants.
            transaction->Accept();
            Held = transaction;
        }
        TransactionPtr Held;
        Common::MessageRegister Messages;
    };
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    SlowPush push;
    push.Messages.Add<Creature::Message::MoveStart>(&push, &SlowPush::OnMoveStart);
    // The bane is placed on the tile of Player2's hero, who has to be pushed away before the
    // arrival can finish.
    NetworkGameEvents::SpawnBane::SyncExact(match->GenerateSyncInstanceId(),
                                            match->GetPlayer(PlayerId::Player2)->Creature()->MapPos(), true,
                                            InstanceId::Invalid);
    ASSERT_TRUE(match.RunUntil([&] { return push.Held; }));
    const Bane* bane = match->Banes().back();
    EXPECT_EQ(bane->CreatureState(), CreatureState::Spawning);
    // The flow is aborted while the push is still held, and the push completes only afterwards.
    // The bane must get over its interrupted arrival in that order.
    Game::Instance()->AbortCurrentGameFlow(SimpleTransaction::Create());
    push.Held->Complete();
    // The condition is never met, so the match runs as far as it can. The result says nothing here
    // and is ignored.
    match.RunUntil([] { return false; });
    EXPECT_TRUE(bane->IsIdle() && bane->Spawned());
}

TEST(DepartureTest, WhoeverChoosesADeclarationKeepsHisChoice) {
    WholeMatch match(4, GameMode::PrivateMultiplayer);
    match.Play();
    match.RunToLocalTurn();
    // Player2 leads while the local player chooses, so his departure also forces a change of
    // authority in the middle of the choice.
    match->NetworkGameEventManager()->SetAuthority(PlayerId::Player2);
    Game::Instance()->SetPlayerPrestigeRanking({PlayerId::Player1, PlayerId::Player2, PlayerId::Player3});
    match.RestHuman();
    KingsDeclarationManager& declarations = *match->KingsDecManager();
    // Two declarations are on offer, one from each of the first two tiers, which leaves the local
    // player a real choice.
    declarations.SetPresetKingsDecTier({{declarations.GetDeclarationAssetIdsForTier(1).front(),
                                         declarations.GetDeclarationAssetIdsForTier(2).front()}});
    declarations.BeginKingsDeclaration(GameFlowTransaction::Create(GameFlowTransactionType::KingsDec),
                                       SimpleTransaction::Create());
    ASSERT_TRUE(declarations.IsChoosingKingsDec(match->LocalPlayer()));
    match->PlayerManager()->DisconnectPlayer(PlayerId::Player2);
    // The seat is handed over in a step of the game, so the checks for the computer player have to
    // come after it.
    Game::Instance()->Step();
    EXPECT_TRUE(match->GetPlayer(PlayerId::Player2)->IsAIPlayer());
    EXPECT_TRUE(declarations.IsChoosingKingsDec(match->LocalPlayer()));
}

TEST(DepartureTest, OnceTheKingHasFallenALeaversHeroKeepsHisPlace) {
    WholeMatch match(3, GameMode::PrivateMultiplayer);
    match.Play();
    CreatureStats& stats = *match->GetPlayer(PlayerId::Player2)->Creature()->CreatureStats();
    stats.ChangeStatRelative(CreatureStatsType::Prestige, 3, {});
    // The winner is settled before the player leaves; that order is what the test is about. His
    // hero must keep the prestige gained above and stay alive.
    Game::Instance()->CalculateWinner();
    match->PlayerManager()->DisconnectPlayer(PlayerId::Player2);
    Game::Instance()->Step();
    ASSERT_TRUE(match->GetPlayer(PlayerId::Player2)->IsAIPlayer());
    EXPECT_GE(stats.Prestige(), 3);
    EXPECT_GT(stats.Health(), 0);
}

// The seat of the peer that has the authority on its own turn.
TEST(DepartureTest, AComputerPlayerTakesOverFromAHumanWhoLeaves) {
    WholeMatch match(3, GameMode::PrivateMultiplayer);
    match.Play();
    // The condition is never met, so this runs until the match can't go on without input, which is
    // on Player2's turn.
    EXPECT_FALSE(match.RunUntil([] { return false; })) << "it waits for the other human";
    const Player* departed = match->GetPlayer(PlayerId::Player2);
    ASSERT_EQ(match->AuthorityPlayerId(), PlayerId::Player2);
    // Copied, because the departing player's own list may change when the seat is handed over.
    const std::vector<Card*> hand = departed->Cards();
    const Creature* creature = departed->Creature();
    // The game hands back the very address it was given, so both objects must outlive it. Being
    // static, they do.
    static GameplayModifierEngineData rule;
    static GameplayModifierTimersEngineData timers;
    Game::Instance()->ChangeGameplayOption(&rule, &timers);
    EXPECT_EQ(TimersOf(*Game::Instance()), &timers);

    // A report about Player2 in the name of Player3, sent from the local peer, must have no
    // effect.
    NetworkGameEvents::DisconnectPlayer::SendPeer(PlayerId::Player3, PlayerId::Player2);
    EXPECT_FALSE(departed->IsDisconnected) << "nobody reports in the name of others";
    match->PlayerManager()->DisconnectPlayer(PlayerId::Player2);
    // The second call is deliberate: a departure reported twice must still lead to a single
    // handover.
    match->PlayerManager()->DisconnectPlayer(PlayerId::Player2);
    Game::Instance()->Step();

    const Player* heir = match->GetPlayer(PlayerId::Player2);
    // The seat gets a new Player object, which takes over the same creature and the same cards.
    // The old object is still read below for its turn count.
    ASSERT_NE(heir, departed);
    EXPECT_TRUE(heir->IsAIPlayer());
    EXPECT_EQ(heir->Info().Name, "AI_PLAYER_2");
    EXPECT_EQ(heir->Creature(), creature);
    EXPECT_EQ(heir->Cards(), hand);
    EXPECT_GT(departed->SelfTurnCount(), 0);
    EXPECT_GE(heir->SelfTurnCount(), departed->SelfTurnCount()) << "it would have to wait for its next quest";
    // The heir needs a relation to each player's hero, its own included, since it takes up its
    // decisions in the middle of a match.
    for (const Player* player : match->Players())
        EXPECT_TRUE(ToOldAIPlayer(heir)->GetRelation(player->Hero()))
            << "it has no opinion of " << player->Info().Name;
    EXPECT_EQ(match->AuthorityPlayerId(), PlayerId::Player1);
    EXPECT_EQ(match->Players().size(), 4u);
    EXPECT_FALSE(TimersOf(*Game::Instance())) << "only computer players wait for the last human";
    const int turnIndex = match->TurnIndex();
    // Three more turns show that the match, which stood still above, no longer waits for the
    // departed player.
    EXPECT_TRUE(match.RunUntil([&] { return match->TurnIndex() == turnIndex + 3; })) << "the match goes on";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
