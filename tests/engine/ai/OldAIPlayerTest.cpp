/*
 * Checks the decisions of a computer player over a turn: which victory it plays for, what it
 * equips, when and through which gate it goes for the king, whom it stops, how long it waits and
 * how its grudges change. Most tests set up a match, call PrepareToTakeAction, which equips cards
 * and sets the movement goal, and then read the result from the hero or its MovementPlanner. Tests
 * of actual moves go on with TakeAction and let the match settle before they look at the log.
 */
#include "engine/ai/OldAIPlayer.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/players/PlayerManager.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/ai/AITest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

// An item, unless its name says otherwise.
Card* MakeCard(TestMatch& match, const std::string& name, const Creature* holder = nullptr) {
    // The name also becomes the asset id, which is how "Loved" and "Hated" match the lists of the
    // AIConfig.
    CardDefinition definition;
    definition.AssetIdString = name;
    definition.Type = name == "Friend"     ? CardType::Follower
                      : name == "Treasure" ? CardType::Treasure
                                           : CardType::Item;
    // A treasure is equipped like an item; only a follower needs an action of its own.
    definition.Action = name == "Friend" ? CardAction::Follower : CardAction::Equip;
    return match.AddCard(definition, holder);
}

TEST(OldAIPlayerTest, PlaysForTheVictoryThatLiesNearest) {
    struct Case {
        TestMatch::Stats Stats;
        int LeaderPrestige;
        VictoryType Strategy;
    };
    // The king has Rot 2, so Rot 4 is already enough to prefer that way, and Rot 9 outweighs even
    // the lead in Prestige. The last case has a leader with no Prestige at all, which doesn't make
    // Prestige attractive to a hero who isn't ahead.
    for (const Case& c :
         {Case{{}, 5, VictoryType::DefeatKing}, Case{{{Rot, 4}}, 5, VictoryType::Rot},
          Case{{{SpiritStones, 2}}, 5, VictoryType::BanishKing},
          Case{{{Prestige, 7}}, 5, VictoryType::Prestige},
          Case{{{Prestige, 7}, {Rot, 9}}, 5, VictoryType::Rot}, Case{{}, 0, VictoryType::DefeatKing}}) {
        TestMatch match;
        match.AddKing({{Rot, 2}});
        match.AddHero(match.At(0, 0), {{Prestige, c.LeaderPrestige}});
        const Creature* hero = match.AddHero(match.At(3, 0), c.Stats);
        // A tie leaves the human in front, as the hero has to have more Prestige to lead.
        const bool isLeading = hero->CreatureStats()->Prestige() > c.LeaderPrestige;
        // The ranking is set by hand and has to agree with the stats above.
        Game::Instance()->SetPlayerPrestigeRanking(isLeading
                                                       ? std::vector{PlayerId::Player2, PlayerId::Player1}
                                                       : std::vector{PlayerId::Player1, PlayerId::Player2});
        OldAIPlayer::StrategyWeights weights;
        EXPECT_EQ(OldAIPlayer::GetStrategy(PlayerOf(hero), weights), c.Strategy) << NameOf(c.Strategy);
    }
}

TEST(OldAIPlayerTest, EquipsFreeSlotsFirstAndThenWhatItLikesBetter) {
    struct Case {
        std::vector<const char*> Equipped, Hand, EquippedAfter;
    };
    // Three cards fill the hero. With free slots all but the hated card go on; when full, a loved
    // card or a treasure pushes out a plain one, while a loved card gains nothing against three
    // loved ones.
    for (const Case& c : {Case{{}, {"Plain", "Hated", "Plain", "Friend"}, {"Friend", "Plain", "Plain"}},
                          Case{{"Plain", "Plain", "Plain"}, {"Plain", "Loved"}, {"Plain", "Plain", "Loved"}},
                          Case{{"Loved", "Loved", "Loved"}, {"Plain", "Loved"}, {"Loved", "Loved", "Loved"}},
                          Case{{"Loved", "Plain", "Loved"}, {"Treasure"}, {"Loved", "Loved", "Treasure"}}}) {
        TestMatch match;
        AIConfig config = TestAIConfig();
        config.PreferredItemCards.CardAssetIDs = {GameDatabaseAssetId("Loved")};
        config.DoNotUseItemCards.CardAssetIDs = {GameDatabaseAssetId("Hated")};
        match.AddRecord(config);
        match.AddHero(match.At(0, 0));
        Creature* hero = match.AddHero(match.At(3, 0));
        match.GiveTurn(hero);
        for (const char* name : c.Equipped)
            hero->EquipCard(MakeCard(match, name), {}, {}, -1, SimpleTransaction::Create());
        for (const char* name : c.Hand) MakeCard(match, name, hero);

        // Equipping is part of the preparation, and the cards are in place only after the match
        // has settled.
        PlayerOf(hero).PrepareToTakeAction(SimpleTransaction::Create());
        match.Settle();
        // Slots don't matter but duplicates do: two plain cards have to be found twice.
        std::multiset<std::string> equipped;
        for (const Card* card : hero->EquippedCards()) equipped.insert(card->AssetIdString());
        EXPECT_EQ(equipped, std::multiset<std::string>(c.EquippedAfter.begin(), c.EquippedAfter.end()));
    }
}

// The east and the south gate are beside the hero, the others three steps away.
TEST(OldAIPlayerTest, AttacksTheKingThroughTheGateThatIsEasiest) {
    struct Gate {
        char Sign;
        CreatureStatsType PerilStat;  // None: no peril
    };
    struct Case {
        std::vector<Gate> Gates;
        char Chosen;
    };
    // The hero has Wits 5 and Spirit 2, so a Wits peril is the easier one. In the first case that
    // is worth the longer way to the north; in the second the south gate is both easy and near; in
    // the third an open gate beats them all.
    for (const Case& c : {Case{{{'N', Wits}, {'E', Spirit}, {'S', Spirit}, {'W', Spirit}}, 'N'},
                          Case{{{'N', Wits}, {'E', Spirit}, {'S', Wits}, {'W', Wits}}, 'S'},
                          Case{{{'N', Wits}, {'E', None}, {'S', Wits}, {'W', Wits}}, 'E'}}) {
        TestMatch match({"N . . E", " . . .", "W . . S"});
        // Equal bounds leave no choice of the round, and with 1 the attack is due at once.
        match.Config().AttackKingMinRound = match.Config().AttackKingMaxRound = 1;
        King* king = match.AddKing();
        match.AddHero(match.At(1, 0));
        const Creature* hero = match.AddHero(match.At(2, 1), {{Wits, 5}, {Spirit, 2}});
        std::map<char, Pos> places{
            {'N', match.At(0, 0)}, {'E', match.At(3, 0)}, {'S', match.At(3, 2)}, {'W', match.At(0, 2)}};
        for (const Gate& gate : c.Gates) {
            // The gate stays in the places map, so it can still be the chosen one.
            if (gate.PerilStat == None) continue;
            CardDefinition peril;
            peril.Type = CardType::PalacePeril;
            peril.PerilStat = gate.PerilStat;
            // The king owns the palace perils, so they are foreign to the hero.
            match.Tile(places[gate.Sign])
                ->AddPeril(match.AddCard(peril), king, match->GenerateInstanceId(), {});
        }
        PlayerOf(hero).PrepareToTakeAction(SimpleTransaction::Create());
        EXPECT_EQ(PlayerOf(hero).MovementPlanner().MetaGoal(), places[c.Chosen]) << c.Chosen;
    }
}

TEST(OldAIPlayerTest, AttacksAKingWhomItCantKillYetOnlyFromWithinThePalace) {
    struct Case {
        bool IsInside;
        int Hearts, Stones;
        bool IsAttacking;
    };
    // Nine hearts are enough to attack from inside, with or without two stones, but one heart
    // isn't. The last case has the same nine hearts outside the palace and shows that the place
    // matters too.
    for (const Case& c : {Case{true, 9, 0, true}, Case{true, 9, 2, true}, Case{true, 1, 0, false},
                          Case{false, 9, 0, false}}) {
        TestMatch match({"N . . E", " . . .", "W . . S"});
        // Keeps the general attack on the king from being due yet, so a goal can come only from
        // the hero's own situation.
        match.Config().AttackKingMinRound = match.Config().AttackKingMaxRound = 9;
        match.AddKing({{Health, 9}, {Fight, 6}});
        match.AddHero(match.At(2, 1));
        const Creature* hero =
            match.AddHero(c.IsInside ? match.At(0, 0) : match.At(1, 1), {{Health, c.Hearts}, {Fight, 4}});
        hero->CreatureStats()->SetStat(SpiritStones, c.Stones);
        PlayerOf(hero).PrepareToTakeAction(SimpleTransaction::Create());
        // An invalid goal means that the player has no attack in mind.
        EXPECT_EQ(PlayerOf(hero).MovementPlanner().MetaGoal() != Pos::InvalidPos, c.IsAttacking)
            << c.IsInside << ' ' << c.Hearts << ' ' << c.Stones;
    }
}

TEST(OldAIPlayerTest, StrikesTheKingOnlyIfItExpectsToLive) {
    for (const int hearts : {9, 2}) {
        TestMatch match({". . . . .", " . . . .", ". . N . .", " . . . .", ". . . . ."});
        match.Config().AttackKingMinRound = match.Config().AttackKingMaxRound = 1;
        // With 60 hearts the king can't be the one whose death makes the fight attractive; what
        // counts is whether the hero survives Fight 8.
        match.AddKing({{Fight, 8}, {Body, 60}, {Health, 60}});
        match.AddHero(match.At(0, 0));
        // Body is 9 both times, so the rounds differ only in the hearts left.
        Creature* hero = match.AddHero(match.At(2, 2), {{Body, 9}, {Health, hearts}});
        match.GiveTurn(hero);
        PlayerOf(hero).PrepareToTakeAction(SimpleTransaction::Create());
        // Starts after the preparation and counts fights that have ended, so one entry means that
        // the king was really fought.
        Common::MessageLog<Combat::Message::End> fights;
        PlayerOf(hero).TakeAction();
        match.Settle();
        EXPECT_EQ(fights.Names.size(), hearts == 9 ? 1u : 0u);
    }
}

// Even with its last heart, and in this turn: the settlement beside it can wait.
TEST(OldAIPlayerTest, AttacksWhoeverWouldWinNext) {
    struct Case {
        int KingsFight, Stones;
        bool IsWinning;
    };
    // The rival stands in the palace each time. Against a king with Fight 0 it wins by combat even
    // without stones; against Fight 40 it needs four stones, and three aren't enough.
    for (const auto& [kingsFight, stones, isWinning] :
         {Case{0, 0, true}, Case{40, 4, true}, Case{40, 3, false}}) {
        TestMatch match({"N . . E", " . . s", "W . . S"});
        match.AddKing({{Health, 9}, {Fight, kingsFight}});
        Creature* rival = match.AddHero(match.At(0, 0), {{Fight, 5}});
        rival->CreatureStats()->SetStat(SpiritStones, stones);
        // A single heart would normally keep the hero out of a fight, so going for the rival shows
        // that stopping it comes first.
        Creature* hero = match.AddHero(match.At(1, 1), {{Health, 1}});
        match.GiveTurn(hero);
        PlayerOf(hero).PrepareToTakeAction(SimpleTransaction::Create());
        const std::vector<Pos> path = PlayerOf(hero).MovementPlanner().Path();
        // The index of the rival's tile is the number of steps before it. At index 1 it is entered
        // with the second step, which takes at least two action points to happen in this turn.
        const auto stepsBefore = std::ranges::find(path, rival->MapPos()) - path.begin();
        EXPECT_EQ(stepsBefore < hero->CreatureStats()->ActionPoints(), isWinning);
    }
}

// Three times it waits for a creature that is busy where it wants to go; then its turn ends.
TEST(OldAIPlayerTest, WaitsForWhoeverIsBusyButNotForever) {
    TestMatch match({". . s"});
    match.AddHero(match.At(0, 0));
    Creature* hero = match.AddHero(match.At(1, 0));
    Creature* other = match.AddBane(match.At(2, 0), {{Fight, 0}});
    // Nothing ends this state during the test, so only the player's own limit can stop the
    // waiting.
    other->SetCreatureState(CreatureState::BeingAffectedByCard);
    match.GiveTurn(hero);
    // One log for both messages keeps their order, which shows that the turn ends after the third
    // wait and not between two of them.
    Common::MessageLog<AIPlayer::Message::WaitForBusyCreature, AIPlayer::Message::PrepareToEndTurn> log;
    PlayerOf(hero).TakeAction();
    // The repeated attempts follow from the single TakeAction and run while the match settles.
    match.Settle();
    EXPECT_EQ(log.Names, (std::vector<std::string>{"WaitForBusyCreature", "WaitForBusyCreature",
                                                   "WaitForBusyCreature", "PrepareToEndTurn"}));
}

TEST(OldAIPlayerTest, GrudgesGrowAndFade) {
    TestMatch match({". . . N"});
    Creature* human = match.AddHero(match.At(0, 0));
    const Creature* hero = match.AddHero(match.At(1, 0));
    match->PlayerManager()->CompleteSetup();
    // Looks up the relation anew on each call, so it gives the current value.
    const auto hostility = [&] { return PlayerOf(hero).GetRelation(human->Hero())->Hostility; };
    // Both calls belong to the start of a turn, and the expected values below are the sum of what
    // the two do.
    const auto startTurn = [&] {
        PlayerOf(hero).StartTurn(GameFlowTransaction::Create(GameFlowTransactionType::PlayerStartTurn));
        PlayerOf(hero).PrepareToTakeAction(SimpleTransaction::Create());
    };
    Player::Message::PlayCardOnCreature::Send(human->TurnTaker(), match.AddCard({}), hero->Hero()->Creature(),
                                              nullptr);
    EXPECT_FLOAT_EQ(hostility(), 0.8f);
    human->SnapPosition(match.At(3, 0), false);
    startTurn();
    // A turn takes off 0.5 and a rival in the palace adds 1.5, so 0.8 becomes 1.8.
    EXPECT_FLOAT_EQ(hostility(), 0.8f - 0.5f + 1.5f) << "in the palace";
    human->SnapPosition(match.At(0, 0), false);
    startTurn();
    // Fading alone would leave 1.8 - 0.5 = 1.3. Zero shows that the share for being in the palace
    // goes as well, and that hostility doesn't drop below zero.
    EXPECT_EQ(hostility(), 0) << "and out again";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
