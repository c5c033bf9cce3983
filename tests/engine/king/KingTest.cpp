/*
 * Checks the King's own rules: how rot turns into tiers, when an event in his name is accepted,
 * how he swaps the players' hands, what forbidden tiles bring, and how he plans and plays cards.
 * The tests set up a KingMatch and mostly call the King directly. A plan only names cards and
 * tiles; the perils reach the board when the plays are carried out, so a test settles the match
 * before it counts them.
 */
#include "engine/cards/CardType.h"
#include "engine/king/King.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/StepPrice.h"
#include "engine/events/EventSender.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "tests/engine/king/KingMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

TEST(KingTest, EveryStepOfRotThatHasBegunCounts) {
    KingMatch match;
    const CreatureConfig config;
    const StatsConfig stats{.Fight = 3, .Health = 9, .Body = 9, .Rot = 2, .RefillActionPoints = 1};
    // Tiers count the rot above the starting 2, rounded up. At 2 per tier, rot 4 is 2 above and
    // gives tier 1, and rot 5 is 3 above and gives tier 2. Rot 20 would come to 9 but stops at 3,
    // and rot 0, below the start, gives 0. A rotPerTier of 0 has to give the same tier as 1
    // instead of dividing by zero.
    for (const auto& [rotPerTier, rot, tier] : {std::tuple{2, 2, 0},
                                                {2, 0, 0},
                                                {2, 3, 1},
                                                {2, 4, 1},
                                                {2, 5, 2},
                                                {2, 20, 3},
                                                {1, 4, 2},
                                                {0, 4, 2}}) {
        auto* king =
            match->Objects().New<King>(&config, InstanceId(1000), stats, King::KingPos,
                                       std::vector<PhaseType>{}, 3, rotPerTier, GameDatabaseAssetId());
        king->CreatureStats()->SetStat(CreatureStatsType::Rot, rot);
        EXPECT_EQ(king->RotTier(), tier) << rotPerTier << " rot per tier, rot " << rot;
    }
}

TEST(KingTest, NobodyPlaysTheKingsCardsInHisOwnTurnOrUnasked) {
    KingMatch match;
    Creature* hero = match.AddHero({0, 0});
    NetworkGameEvent curse(
        NetworkGameEvents::KingPlayTemporaryCardOnCreature::Class(),
        {EventParameter::Of(GameDatabaseAssetId("Curse")), EventParameter::Of(InstanceId(7)),
         EventParameter::Of(hero->InstanceId()), EventParameter::Of(std::vector<PrecalculatedEffect>())});
    // The event is accepted only while the King has the turn, but it needs a prompt in either
    // case.
    for (const bool isKingsTurn : {false, true}) {
        match.GiveTurn(isKingsTurn ? match->King() : hero);
        EXPECT_EQ(IsFromRightfulSender(curse, true), isKingsTurn);
        EXPECT_TRUE(NeedsPrompt(curse));
    }
}

TEST(KingTest, EveryHandGoesToAnotherPlayer) {
    KingMatch match;
    std::vector<Card*> cards;
    for (int column : {0, 1, 2}) {
        cards.push_back(match.AddCard(CardType::Spell));
        match.AddHero({column, 0})
            ->Hero()
            ->Player()
            ->AddCard(cards.back(), CardSource::Draw, CardDisplayState::Idle);
    }
    match.King()->ShufflePlayerHands();
    // A set drops duplicates, so three entries at the end mean three different cards: none was
    // lost or handed out twice.
    std::set<const Card*> held;
    for (size_t i = 0; i < cards.size(); ++i) {
        ASSERT_EQ(match->Players()[i]->Cards().size(), 1u);
        EXPECT_NE(match->Players()[i]->Cards().front(), cards[i]);
        held.insert(match->Players()[i]->Cards().front());
    }
    EXPECT_EQ(held.size(), cards.size());

    // The two lists differ in length, and Player4 isn't among the three players added. The first
    // player must still hold one card after such an order.
    match.King()->OnShufflePlayerHands({PlayerId::Player1}, {PlayerId::Player2, PlayerId::Player4});
    EXPECT_EQ(match->Players().front()->Cards().size(), 1u) << "An order that doesn't fit the players";

    Card* played = match->Players().front()->Cards().front();
    // The reservation has to be set before the shuffle, which must then leave this card with its
    // holder.
    played->SetReservedForNetworkEvent(true);
    match.King()->ShufflePlayerHands();
    EXPECT_TRUE(match->Players().front()->FindCardByInstanceId(played->InstanceId())) << "It is being played";
}

TEST(KingTest, ForbiddenTilesPutABountyOnWhoStandsThere) {
    KingMatch match({"o d . ."});
    const Creature* onStones = match.AddHero({0, 0});
    const Creature* elsewhere = match.AddHero({3, 0});
    match.King()->AddForbiddenTileTypes({TileType::StoneCircle, TileType::Dungeon});
    // StoneCircle is forbidden already, so the repeat must neither add a second entry nor change
    // the order.
    match.King()->AddForbiddenTileTypes({TileType::StoneCircle});
    EXPECT_EQ(match.King()->ForbiddenTileTypes(), (std::vector{TileType::StoneCircle, TileType::Dungeon}));
    EXPECT_TRUE(onStones->HasActiveStatus(SpecialStatusType::Bounty));
    EXPECT_FALSE(elsewhere->HasActiveStatus(SpecialStatusType::Bounty));
    // These checks ask about a step that isn't taken: {1, 0} is the dungeon, {2, 0} an ordinary
    // tile.
    EXPECT_TRUE(StepBringsBounty(*elsewhere, *match.Tile({1, 0})));
    EXPECT_FALSE(StepBringsBounty(*elsewhere, *match.Tile({2, 0})));
    EXPECT_FALSE(StepBringsBounty(*onStones, *match.Tile({1, 0}))) << "He is wanted already";
    match.King()->RemoveForbiddenTileTypes({TileType::StoneCircle});
    EXPECT_EQ(match.King()->ForbiddenTileTypes(), std::vector{TileType::Dungeon});
}

class KingCardPlaysTest : public testing::Test {
protected:
    KingCardPlaysTest() {
        // Two cards for either category, so a plan that uses a card once runs out after four.
        _match.AddPerils({{"Spell1", CardType::Spell},
                          {"Spell2", CardType::Spell},
                          {"Trickery1", CardType::Trickery},
                          {"Trickery2", CardType::Trickery}});
    }

    // The order of the categories matters: the first play takes a Trickery, the next a Spell, and
    // so on in turn.
    King::CardPlays Plan(int count) {
        return _match.King()->PlanRandomCardPlay(
            {RandomGrantedCardCategory::TrickeryPeril, RandomGrantedCardCategory::SpellPeril}, count, {});
    }

    KingMatch _match{{"N . . . .", " . . . .", ". . . . ."}};
};

TEST_F(KingCardPlaysTest, TakeTurnsBetweenTheCategoriesAndNeedFreeTiles) {
    const Creature* hero = _match.AddHero({1, 0});
    const King::CardPlays plays = Plan(5);
    ASSERT_EQ(plays.size(), 4u) << "Each card is planned once";
    // If these sets end up as large as the plan, no tile and no card came up twice.
    std::set<std::pair<int, int>> targets;
    std::set<GameDatabaseAssetId> cards;
    for (size_t i = 0; i < plays.size(); ++i) {
        const Pos pos = plays[i].TargetPos;
        EXPECT_EQ(_match->DeckManager()->GetCardType(plays[i].TemporaryCardAssetId),
                  i % 2 == 0 ? CardType::Trickery : CardType::Spell);
        EXPECT_EQ(_match.Tile(pos)->Type(), TileType::Plains);
        EXPECT_NE(pos, hero->MapPos());
        targets.insert({pos.x, pos.y});
        cards.insert(plays[i].TemporaryCardAssetId);
    }
    EXPECT_EQ(targets.size(), plays.size());
    EXPECT_EQ(cards.size(), plays.size());

    // The perils have to lie on the board before the second plan, which must keep away from their
    // tiles.
    for (const KingCardPlayInfo& play : plays) _match.King()->PlayCard(play);
    _match.Settle();
    EXPECT_EQ(_match->TileManager()->AllPerils().size(), plays.size());
    for (const KingCardPlayInfo& play : Plan(4)) EXPECT_FALSE(_match.Tile(play.TargetPos)->HasPeril());
}

// The steps of the plays are events, too, and come after that which is to end them.
TEST_F(KingCardPlaysTest, AnEndBeforeItsTimeHoldsNothingUp) {
    const King::CardPlays plays = Plan(1);
    // Pausing first keeps the events of the plays waiting, so the end overtakes them. Its
    // transaction must complete at once, as those steps can't run while processing is paused.
    _match->NetworkGameEventManager()->PauseProcessing();
    _match.King()->OnPlayCards(plays);
    const TransactionPtr ended = SimpleTransaction::Create();
    _match.King()->OnPlayCardsEnd(ended);
    EXPECT_TRUE(ended->Completed());
}

TEST_F(KingCardPlaysTest, FollowAScriptWithoutADraw) {
    // The script has two entries, so a request for seven plays yields two. They keep the order of
    // the script: {2, 0} comes first although {1, 0} has the smaller x.
    _match.King()->SetPresetCardPlayDictionary(
        {{{2, 0}, GameDatabaseAssetId("Spell1")}, {{1, 0}, GameDatabaseAssetId("Trickery1")}});
    // The state of the generator is written down before the plan is made. An equal state
    // afterwards shows that no random number was drawn.
    const std::string random = _match->GameplayRandom().SerializedData();
    const King::CardPlays plays = Plan(7);
    ASSERT_EQ(plays.size(), 2u);
    EXPECT_EQ(plays.front().TargetPos, (Pos{2, 0}));
    EXPECT_EQ(_match->GameplayRandom().SerializedData(), random);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
