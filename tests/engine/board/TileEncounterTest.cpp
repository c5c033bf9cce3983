/*
 * Runs tile encounters in whole matches: moves, teleports, pushes, spawns and the start and end of
 * turns. Most tests set up a small board, start an encounter through the hero or a network event,
 * let the match settle, and then look at positions, stats and what is left over. Small listener
 * structs register for messages and count or hold up what happens in between. Several tests start
 * a second encounter before the first has finished, since the order in which they are worked off
 * is what matters there.
 */
#include "engine/board/TileEncounter.h"

#include <gtest/gtest.h>

#include "engine/board/TileEncounterManager.h"
#include "engine/board/TileStateData.h"
#include "engine/combat/Combat.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/StepPrice.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

using enum CreatureStatsType;

// A row is one attempted move. If it is refused, the hero must keep his place, his points and his
// Health.
struct MoveCase {
    const char* What;
    TestMatch::Rows Board;
    Pos To;
    int ActionPoints;
    bool Arrives;
    int ActionPointsLeft;
    int HealthLeft;
};

// From the left end of the lowest row, with 4 of 5 Health.
const MoveCase Moves[] = {
    {"plains cost a point", {"..", "."}, {1, 0}, 3, true, 2, 4},
    {"mountains cost two", {".m", "."}, {1, 0}, 3, true, 1, 4},
    {"too few points for mountains", {".m", "."}, {1, 0}, 1, false, 1, 4},
    {"swamps hurt", {".w", "."}, {1, 0}, 3, true, 2, 3},
    {"stone circles heal", {".o", "."}, {1, 0}, 3, true, 2, 5},
    {"tiles out of reach stay there", {"...", ".."}, {2, 0}, 3, false, 3, 4},
    {"nobody enters a rival's castle", {".c", "."}, {1, 0}, 3, false, 3, 4},
};

TEST(TileEncounterTest, MovesAHeroOntoATile) {
    for (const MoveCase& c : Moves) {
        SCOPED_TRACE(c.What);
        TestMatch match(c.Board);
        // Health starts one below its maximum, so that a swamp (3) and a stone circle (5) can both
        // be seen to work.
        Creature* hero = match.AddHero({0, 0}, {{Health, 4}, {ActionPoints, c.ActionPoints}});
        match.GiveTurn(hero);
        match.MoveTo(hero, c.To);
        EXPECT_EQ(hero->MapPos(), c.Arrives ? c.To : (Pos{0, 0}));
        EXPECT_EQ(hero->CreatureStats()->ActionPoints(), c.ActionPointsLeft);
        EXPECT_EQ(hero->CreatureStats()->Health(), c.HealthLeft);
        // The encounter has to be gone from the manager, the tile and the hero alike, also after a
        // move that was refused.
        EXPECT_TRUE(match->TileEncounterManager()->ActiveTileEncounterList().empty());
        EXPECT_FALSE(TestMatch::Tile(c.To)->ActiveTileEncounter());
        EXPECT_TRUE(hero->IsIdle());
    }
}

TEST(TileEncounterTest, CapturesTheSettlementThatAHeroEnters) {
    TestMatch match({".s", "."});
    Creature* hero = match.AddHero({0, 0});
    // Terror is set beforehand to show that a capture lifts it.
    TestMatch::Tile({1, 0})->SettlementStateData()->Terrorised = true;
    match.GiveTurn(hero);
    match.MoveTo(hero, {1, 0});
    EXPECT_EQ(TestMatch::Tile({1, 0})->SettlementOwner(), hero->Hero());
    EXPECT_FALSE(TestMatch::Tile({1, 0})->IsSettlementTerrorised());
    EXPECT_EQ(hero->Hero()->ActualSettlementCount(), 1);
}

// Beside the tile where he is at home.
Creature* AddHeroBesideHome(TestMatch& match, TestMatch::Stats stats) {
    // The hero is added on the tile that he will enter and only then set down beside it. A castle
    // there is his own, and he may enter it, unlike a rival's.
    Creature* hero = match.AddHero({1, 0});
    hero->SnapPosition({0, 0}, false);
    for (const auto& [type, value] : stats) hero->CreatureStats()->InitializeStat(type, value);
    return hero;
}

// Each row changes the tile, the hero's burden or the way he gets there, and names the Health that
// remains of 8.
struct EnterCase {
    const char* What;
    char TileSign;
    int Rot;
    bool IsPoisoned;
    bool IsTeleported;
    int HealthLeft;
};

// With 8 of 9 Health; 5 Rot corrupt a hero.
const EnterCase Entries[] = {
    {"poison works with every action point", 'm', 0, true, false, 6},
    {"a teleport costs none", 'm', 0, true, true, 8},
    {"swamps hurt whoever is teleported there", 'w', 0, false, true, 7},
    {"stone circles don't heal corrupted heroes", 'o', 5, false, false, 8},
    {"sanctified wards burn rot", 'c', 5, false, false, 3},
    {"they leave others alone", 'c', 4, false, false, 8},
};

// Poison takes 1 Health for each action point: the mountain costs 2, so 8 - 2 = 6, while a
// teleport spends none. The castle burns away as much Health as there is Rot, 8 - 5 = 3, but only
// from 5 Rot on.
TEST(TileEncounterTest, AppliesWhatATileDoesToAHero) {
    for (const EnterCase& c : Entries) {
        SCOPED_TRACE(c.What);
        const std::string row{'.', c.TileSign};
        TestMatch match({row});
        Creature* hero = AddHeroBesideHome(match, {{Body, 9}, {Health, 8}, {Rot, c.Rot}});
        StatusEffectConfig poison;
        poison.Type = PersistentEffectType::SpecialStatus;
        poison.SpecialStatusTypes = {SpecialStatusType::Poisoned};
        if (c.IsPoisoned) hero->AddStatusEffect(poison);
        match.GiveTurn(hero);
        if (c.IsTeleported)
            hero->Teleport(TestMatch::Tile({1, 0}));
        else
            hero->StartTileEncounterAction(TestMatch::Tile({1, 0}));
        match.Settle();
        EXPECT_EQ(hero->MapPos(), (Pos{1, 0}));
        EXPECT_EQ(hero->CreatureStats()->Health(), c.HealthLeft);
    }
}

struct DeathCount {
    int Died = 0;
    Common::MessageRegister Messages;

    // The register is given this object's address, so the counter has to stay where it was made.
    // The same holds for the other listeners here.
    DeathCount() { Messages.Add<Creature::Message::DeathBegin>(this, &DeathCount::OnDeath); }
    void OnDeath(Creature*, CreatureHealthChangeSource, TransactionPtr) { ++Died; }
};

// Whatever the hero carries with him, on each kind of tile, with and without a Spirit Stone that lies there.
TEST(TileEncounterTest, AStepTakesTheHealthThatWasForetold) {
    // Each burden is one bit, so counting from 0 to 31 goes through every combination. For
    // example, 5 is a poisoned hero who steps into fog.
    constexpr int IsPoisoned = 1, IsCursed = 2, IsFoggy = 4, HasThreeStones = 8, IsShotAt = 16,
                  AllBurdens = 32;
    // High enough to outlive the step and still below the Body of 60, so that healing shows as
    // well.
    constexpr int Sound = 40;
    StatusEffectConfig poison, curse, cannon;
    poison.Type = PersistentEffectType::SpecialStatus;
    poison.SpecialStatusTypes = {SpecialStatusType::Poisoned};
    curse.Type = PersistentEffectType::StatTickEffect;
    curse.StatTickEffectType = StatTickPersistentEffectType::EnterTileEffect;
    // The same effect serves twice: on the hero as a curse that he carries along, and on the tile
    // as the fog that he walks into.
    curse.PeriodicStatChanges = {{Health, -2}};
    cannon.Type = PersistentEffectType::SpecialStatus;
    cannon.SpecialStatusTypes = {SpecialStatusType::Cannoneer};
    for (const char sign : {'.', 'w', 'm', 'o', 'O', 'c', 's'})
        for (const int rot : {0, 2, 5})
            for (const int health : {2, 4, Sound})
                for (int burdens = 0; burdens < AllBurdens; ++burdens) {
                    SCOPED_TRACE(testing::Message() << sign << ", Rot " << rot << ", Health " << health
                                                    << ", burdens " << burdens);
                    // The sign O is known only to this test. The board gets an ordinary stone
                    // circle, and the stone is put on it further down.
                    const bool hasStone = sign == 'O';
                    const std::string row{'.', hasStone ? 'o' : sign, '.'};
                    TestMatch match({row});
                    Creature* hero = AddHeroBesideHome(match, {{Body, 60}, {Health, health}, {Rot, rot}});
                    Tile& tile = *TestMatch::Tile({1, 0});
                    if (burdens & HasThreeStones) hero->CreatureStats()->SetStat(SpiritStones, 3);
                    if (burdens & IsPoisoned) hero->AddStatusEffect(poison);
                    if (burdens & IsCursed) hero->AddStatusEffect(curse);
                    if (burdens & IsFoggy) tile.AddStatusEffect(curse);
                    if (hasStone) tile.SpawnSpiritStone(hero, SimpleTransaction::Create());
                    if (burdens & IsShotAt) {
                        Creature* shooter = match.AddHero({2, 0});
                        shooter->AddStatusEffect(cannon);
                        // The cannoneer acts at the end of a turn, so that end is brought about by
                        // hand before the hero moves.
                        shooter->ApplyEndTurnEffects(false, SimpleTransaction::Create());
                    }
                    match.Settle();
                    // The forecast is made after the preparations have settled and before the
                    // step, from the same state that the step will meet.
                    const int foretold = HealthForStep(*hero, tile);
                    // The counter starts only now, so that it sees nothing of the preparations.
                    const DeathCount deaths;
                    match.GiveTurn(hero);
                    hero->StartTileEncounterAction(&tile);
                    match.Settle();
                    // Losing exactly as much as he has also kills: with 4 Health a forecast of 4
                    // must mean death and one of 3 must not. After a death the remaining Health
                    // says nothing about the step, so it is compared only for survivors.
                    EXPECT_EQ(deaths.Died > 0, foretold >= health);
                    if (deaths.Died == 0) {
                        EXPECT_EQ(health - hero->CreatureStats()->Health(), foretold);
                    }
                }
}

TEST(TileEncounterTest, PoisonAlsoCountsTheActionPointsOfAnAttackThatTheKingOutlives) {
    TestMatch match({". . . . .", " . . . .", ". . N . .", " . . . .", ". . . . ."});
    // With no Fight and 60 Health the king neither wounds the hero nor falls, so what the hero
    // loses is due to the poison.
    match.AddKing({{Fight, 0}, {Body, 60}, {Health, 60}});
    Tile& throne = *TestMatch::Tile(Pos::KingPos);
    Creature* hero = match.AddHero(TestMatch::At(2, 2), {{Body, 9}, {Health, 9}});
    StatusEffectConfig poison;
    poison.Type = PersistentEffectType::SpecialStatus;
    poison.SpecialStatusTypes = {SpecialStatusType::Poisoned};
    hero->AddStatusEffect(poison);
    match.GiveTurn(hero);
    // The price is read from the tile before the attack, so the test holds whatever the throne
    // costs.
    const int price = throne.GetMovementCost(hero->CreatureStats());
    hero->StartTileEncounterAction(&throne);
    match.Settle();
    EXPECT_EQ(hero->CreatureStats()->Health(), 9 - price);
}

TEST(TileEncounterTest, PushesWhoeverStandsWhereABaneRises) {
    TestMatch match({"...", ".."});
    Creature* hero = match.AddHero({0, 0}, {{Body, 50}, {Health, 50}});
    // He is moved off his home tile, so that the bane rises under him on a tile that isn't his
    // castle.
    hero->SetMapPos({1, 0});
    NetworkGameEvents::SpawnBane::SyncExact(match->GenerateSyncInstanceId(), {1, 0}, true,
                                            InstanceId::Invalid);
    match.Settle();
    ASSERT_EQ(match->Banes().size(), 1u);
    EXPECT_EQ(match->Banes()[0]->MapPos(), (Pos{1, 0}));
    // Where he is pushed is left open. He only has to end on a neighbouring tile, which leaves the
    // bane alone on its own.
    EXPECT_EQ(Pos::HexDistance(hero->MapPos(), {1, 0}), 1);
}

// Counts the combats that have come to their end, whoever fought in them and whatever the result.
struct CombatCount {
    int Ended = 0;
    Common::MessageRegister Messages;

    CombatCount() { Messages.Add<Combat::Message::End>(this, &CombatCount::OnEnd); }
    void OnEnd(CombatResult*) { ++Ended; }
};

TEST(TileEncounterTest, FightsOneCombatAfterTheOther) {
    TestMatch match({".....", "....."});
    Creature* attacker = match.AddHero({0, 0}, {{Body, 50}, {Health, 50}});
    match.AddBane({1, 0}, {{Body, 50}, {Health, 50}});
    Creature* bystander = match.AddHero({4, 0}, {{Body, 50}, {Health, 50}});
    bystander->SetMapPos({3, 0});
    // A reference into the manager's configuration, so the change has to come before the bane
    // rises.
    StatsConfig& risingBane = match->NPCManager()->BaneStatsConfig();
    risingBane.Body = risingBane.Health = risingBane.RefillActionPoints = 5;
    CombatCount combats;
    match.GiveTurn(attacker);
    // A bane rises under the other hero while the first one attacks.
    NetworkGameEvents::SpawnBane::SyncExact(match->GenerateSyncInstanceId(), {3, 0}, true,
                                            InstanceId::Invalid);
    // The attack is started before the spawn has settled, so two encounters are under way at the
    // same time. Both combats must end, and neither may be lost or left in the list.
    attacker->StartTileEncounterAction(TestMatch::Tile({1, 0}));
    match.Settle();
    EXPECT_EQ(combats.Ended, 2);
    EXPECT_TRUE(match->TileEncounterManager()->ActiveTileEncounterList().empty());
}

// A view that shows a move until it is told to stop.
struct MoveView {
    TransactionPtr Held;
    Common::MessageRegister Messages;

    MoveView() { Messages.Add<Creature::Message::MoveStart>(this, &MoveView::OnMoveStart); }
    void OnMoveStart(Creature*, CreatureMoveType, TransactionPtr transaction) {
        // Accepting the transaction without completing it makes the game wait. The move stays
        // unfinished until somebody calls Complete on Held.
        transaction->Accept();
        Held = transaction;
    }
};

TEST(TileEncounterTest, LeavesNothingBehindWhenItIsAborted) {
    TestMatch match({"..."});
    Creature* hero = match.AddHero({0, 0});
    match.GiveTurn(hero);
    {
        // The view lives in a scope of its own, so that it can't hold up the second move further
        // down.
        MoveView view;
        match.MoveTo(hero, {1, 0});
        TileEncounter* encounter = hero->CurrentTileEncounter();
        ASSERT_NE(encounter, nullptr);
        // The abort comes while the view still holds the move, which is when the encounter has
        // steps left to run.
        Game::Instance()->AbortCurrentGameFlow(SimpleTransaction::Create());
        // A copy, so that it can still be compared after the late step has been delivered.
        const TileEncounterStates::List steps = encounter->RemainingEncounterStates();
        encounter->OnContinueTileEncounter(steps.front(), {1, 0}, CreatureMoveType::Move,
                                           SimpleTransaction::Create());
        EXPECT_EQ(encounter->RemainingEncounterStates(), steps) << "A step on its way comes too late";
        // Only now may the game go on, and settling then has to clear the encounter from the
        // manager, the hero and the tile.
        view.Held->Complete();
        match.Settle();
    }
    EXPECT_TRUE(match->TileEncounterManager()->ActiveTileEncounterList().empty());
    EXPECT_EQ(hero->CurrentTileEncounter(), nullptr);
    EXPECT_FALSE(TestMatch::Tile({1, 0})->ActiveTileEncounter());
    // A new turn and a full move show that the abort has blocked neither the hero nor the board.
    match.GiveTurn(hero);
    match.MoveTo(hero, {2, 0});
    EXPECT_EQ(hero->MapPos(), (Pos{2, 0}));
}

// A card takes the hero away before its first step.
struct Abduction {
    Common::MessageRegister Messages;

    Abduction() {
        // This message comes before the encounter's first step, so the hero is gone by the time it
        // would start. From {3, 0} the target {1, 0} is no longer a neighbour.
        Messages.Add<TileEncounter::Message::ContinueWhenReady>(this, &Abduction::OnContinueWhenReady);
    }
    void OnContinueWhenReady(TileEncounter* encounter, TransactionPtr) {
        encounter->Creature()->SetMapPos({3, 0});
    }
};

TEST(TileEncounterTest, AMoveThatACardForestallsIsOffWithoutAnError) {
    TestMatch match({"...."});
    Creature* hero = match.AddHero({0, 0}, {{ActionPoints, 3}});
    match.GiveTurn(hero);
    const Abduction abduction;
    // Capturing begins right before the move and has to be closed by GetCapturedStderr, so only
    // what the move itself prints is compared.
    testing::internal::CaptureStderr();
    match.MoveTo(hero, {1, 0});
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    EXPECT_EQ(hero->MapPos(), (Pos{3, 0}));
    // The move is dropped before it is paid for, so all 3 points remain.
    EXPECT_EQ(hero->CreatureStats()->ActionPoints(), 3);
}

// Keeps the kinds of encounter in the order in which they end.
struct EndedEncounters {
    std::vector<TileEncounterType> Types;
    Common::MessageRegister Messages;

    EndedEncounters() { Messages.Add<TileEncounter::Message::End>(this, &EndedEncounters::OnEnd); }
    void OnEnd(TileEncounter* encounter, TransactionPtr) { Types.push_back(encounter->EncounterType()); }
};

TEST(TileEncounterTest, EndsTheTurnOnlyOnceTheHeroHasArrived) {
    TestMatch match({"...."});
    Creature* hero = match.AddHero({0, 0});
    match.GiveTurn(hero);
    // Registered after the turn was given, so that the list begins with the teleport.
    EndedEncounters ended;
    hero->Teleport(TestMatch::Tile({3, 0}));
    // The end of the turn is asked for while the teleport is still on its way. It has to wait, and
    // so the passive move must be first in the list.
    Game::Instance()->StartGameplayState(GameplayState::EndingTurn);
    NetworkGameEvents::StartTileEncounterEndTurn::SendPeer(match->GenerateInstanceId(), false);
    match.Settle();
    EXPECT_EQ(ended.Types, (std::vector{TileEncounterType::PassiveMove, TileEncounterType::EndTurn}));
    EXPECT_EQ(hero->MapPos(), (Pos{3, 0}));
}

TEST(TileEncounterTest, ATurnBeginsOnlyOnceItsHeroHasArrived) {
    TestMatch match({"...."});
    Creature* hero = match.AddHero({0, 0});
    match.GiveTurn(hero);
    hero->Teleport(TestMatch::Tile({3, 0}));
    // Sent before the teleport has settled, so the start of the turn has to queue behind the
    // arrival. When the move ends it must close only itself: the start of the turn is still open
    // afterwards.
    NetworkGameEvents::StartTileEncounterStartTurn::SendPeer(match->GenerateInstanceId());
    match.Settle();
    EXPECT_EQ(hero->MapPos(), (Pos{3, 0}));
    ASSERT_TRUE(hero->CurrentTileEncounter()) << "The end of the way has ended the start of the turn";
    EXPECT_EQ(hero->CurrentTileEncounter()->EncounterType(), TileEncounterType::StartTurn);
}

TEST(TileEncounterTest, OfTwoWhoTeleportToOneTileTheFirstGetsIt) {
    // At once, the tile is merely the goal of a teleport under way. Otherwise the first hero
    // already stands on it. The outcome has to be the same.
    for (const bool isAtOnce : {true, false}) {
        SCOPED_TRACE(isAtOnce);
        TestMatch match({"...."});
        Creature* first = match.AddHero({0, 0});
        Creature* second = match.AddHero({1, 0});
        first->Teleport(TestMatch::Tile({3, 0}));
        if (!isAtOnce) match.Settle();
        second->Teleport(TestMatch::Tile({3, 0}));
        match.Settle();
        EXPECT_EQ(first->MapPos(), (Pos{3, 0}));
        EXPECT_EQ(second->MapPos(), (Pos{1, 0}));

        // A bane is turned away just like a hero, and whoever is refused stays where he was.
        Creature* bane = match.AddBane({2, 0});
        bane->Teleport(TestMatch::Tile({3, 0}));
        match.Settle();
        EXPECT_EQ(bane->MapPos(), (Pos{2, 0}));
    }
}

TEST(TileEncounterTest, AHeroOnTurnFightsTheBaneThatWasThereBeforeHim) {
    // The bane is either still rising or already there when the hero arrives. Unlike the heroes in
    // the test before, this one has the turn, so he isn't turned away but fights, and exactly
    // once.
    for (const bool isAtOnce : {true, false}) {
        SCOPED_TRACE(isAtOnce);
        TestMatch match({"....", "...."});
        Creature* hero = match.AddHero({0, 0}, {{Body, 50}, {Health, 50}});
        // Set before the spawn, as the rising bane takes its stats from here.
        match->NPCManager()->BaneStatsConfig().Body = match->NPCManager()->BaneStatsConfig().Health = 5;
        match.GiveTurn(hero);
        const CombatCount combats;
        NetworkGameEvents::SpawnBane::SyncExact(match->GenerateSyncInstanceId(), {3, 0}, true,
                                                InstanceId::Invalid);
        if (!isAtOnce) match.Settle();
        hero->Teleport(TestMatch::Tile({3, 0}));
        match.Settle();
        EXPECT_EQ(combats.Ended, 1);
        EXPECT_TRUE(match->TileEncounterManager()->ActiveTileEncounterList().empty());
    }
}

TEST(TileEncounterTest, OfTwoWhoArePushedToOneTileTheSecondIsRouted) {
    TestMatch match({"........."});
    std::vector<Creature*> heroes;
    for (const int column : {0, 1, 3, 4}) {
        // The homes are at 5 to 8 in the order of the list, so the third hero's castle is at 7.
        // The heroes are then set down at 0, 1, 3 and 4.
        heroes.push_back(match.AddHero({5 + int(heroes.size()), 0}));
        heroes.back()->SetMapPos({column, 0});
    }
    // Only the tile between them is free when banes rise under the middle two.
    match->NetworkGameEventManager()->PauseProcessing();
    for (const int column : {1, 3})
        NetworkGameEvents::SpawnBane::SyncExact(match->GenerateSyncInstanceId(), {column, 0}, true,
                                                InstanceId::Invalid);
    match->NetworkGameEventManager()->ResumeProcessing();
    match.Settle();
    // The hero from 1 can't go to 0, which is taken, and gets 2. The one from 3 finds 4 taken and
    // 2 given away, so he is sent home.
    EXPECT_EQ(heroes[1]->MapPos(), (Pos{2, 0}));
    EXPECT_EQ(heroes[2]->MapPos(), (Pos{7, 0}));  // back at his castle
    EXPECT_TRUE(match->TileEncounterManager()->ActiveTileEncounterList().empty());
}

TEST(TileEncounterTest, EditsTheStepsStillToRun) {
    using enum TileEncounterState;
    TestMatch match({".."});
    // Built directly and not through the manager, so no step runs by itself and the list can be
    // examined as it is edited.
    TileEncounter encounter(InstanceId(1), match.AddHero({0, 0}), TestMatch::Tile({0, 0}),
                            TileEncounterType::Spawn, CreatureMoveType::None, false);
    EXPECT_TRUE(encounter.RemainingEncounterStates().empty());
    encounter.InsertEncounterStates({Peril, Complete});
    // New steps go in front of the waiting ones, which gives MoveOntoTile, Peril, Peril, Complete.
    // Removing Peril then takes out just one of the two.
    encounter.InsertEncounterStates({MoveOntoTile, Peril});
    encounter.RemoveEncounterState(Peril);
    EXPECT_EQ(encounter.RemainingEncounterStates(),
              (TileEncounterStates::List{MoveOntoTile, Peril, Complete}));

    encounter.SetTileActiveTileEncounter(true);
    // A change of target has to take the mark along. If it stayed behind, the old tile would seem
    // to be in an encounter still.
    encounter.ChangeTargetTile(TestMatch::Tile({1, 0}));
    EXPECT_FALSE(TestMatch::Tile({0, 0})->ActiveTileEncounter());
    EXPECT_TRUE(TestMatch::Tile({1, 0})->ActiveTileEncounter());
}

// Whatever a faulty peer sends, the next event is processed.
TEST(TileEncounterTest, SurvivesEventsThatNameWhatIsNotThere) {
    using namespace NetworkGameEvents;
    TestMatch match({".."});
    Creature* hero = match.AddHero({0, 0});
    match.GiveTurn(hero);
    const InstanceId heroId = hero->InstanceId(), nobody(999);
    const Pos nowhere{50, -50};
    StartTileEncounterAction::SendPeer(InstanceId(1), nowhere, heroId);
    // Stands for the reservation that is made when a move is requested. The event must release it
    // even if its creature is unknown, or the tile would stay reserved for good.
    TestMatch::Tile({1, 0})->SetReservedForActiveMovement(true);
    StartTileEncounterAction::SendPeer(InstanceId(2), {1, 0}, nobody);
    EXPECT_FALSE(TestMatch::Tile({1, 0})->ReservedForActiveMovement());
    StartTileEncounterPushback::Sync(InstanceId(3), heroId, nowhere, CreatureMoveType::Move, nobody);
    // The tile and the hero exist here, but 77 is no known kind of move, so this one has to be
    // turned down for its type.
    StartTileEncounterPushback::Sync(InstanceId(4), heroId, {1, 0}, CreatureMoveType(77), nobody);
    StartTileEncounterTeleport::Sync(InstanceId(5), nobody, {1, 0});
    StartTileEncounterSpawn::SendPeer(InstanceId(6), heroId);
    ContinueTileEncounter::Sync(nobody, TileEncounterState::Start, nowhere, CreatureMoveType::Move);
    EndTileEncounter::Sync(nobody, TileEncounterResult::Success);
    EXPECT_EQ(hero->MapPos(), (Pos{0, 0}));
    // After all the refused events an ordinary move must still go through, which shows that none
    // of them has left the queue or the hero stuck.
    match.MoveTo(hero, {1, 0});
    EXPECT_EQ(hero->MapPos(), (Pos{1, 0}));
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
