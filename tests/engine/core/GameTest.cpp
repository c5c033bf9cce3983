#include "engine/combat/CombatResult.h"
#include "engine/core/Game.h"

#include <gtest/gtest.h>
#include <algorithm>

#include "engine/core/GameplayModifiers.h"
#include "engine/core/TurnManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "tests/engine/MessageLog.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

TEST(GameTest, IdsOfDifferentPeersNeverMeet) {
    TestMatch match;
    Game::Instance()->SetLocalPlayerId(PlayerId::Player3);
    Game::Instance()->SeedInstanceIdGeneratorOnLocalPlayerId();
    EXPECT_EQ(match->GenerateInstanceId(), 8);
    EXPECT_EQ(match->GenerateInstanceId(), 13);
    EXPECT_EQ(match->GenerateSyncInstanceId(), 10);
    EXPECT_EQ(match->GenerateSyncInstanceId(), 15);
}

TEST(GameTest, AMatchThatHasEndedIsNotClearedEarly) {
    for (const bool hasEnded : {false, true}) {
        Common::MessageLog<Game::Message::EndEarly> log;
        {
            TestMatch match;
            if (hasEnded) Game::Instance()->End();
        }
        EXPECT_FALSE(Game::HasInstance());
        EXPECT_EQ(log.Names.size(), hasEnded ? 0u : 1u);
    }
}

TEST(GameTest, AMatchCountsOnceHoweverOftenItIsEnded) {
    TestMatch match;
    Common::MessageLog<Game::Message::End> log;
    Game::Instance()->End();
    Game::Instance()->End();
    EXPECT_EQ(log.Names.size(), 1u);
}

TEST(GameTest, NobodyFillsTheLogWithEventsThatComeToNothing) {
    TestMatch match;
    match.GiveTurn(match.AddHero(TestMatch::At(1, 1)));
    Game::Instance()->TurnManager()->SetEnabled(true);
    testing::internal::CaptureStderr();
    for (int time = 0; time < 2000; ++time) {
        NetworkGameEvents::QuickRollDice::SendPeer(InstanceId::Invalid, 1, false);
        NetworkGameEvents::PrepareToEndTurn::SendPeer(TurnTakerId(99), false);
    }
    const std::string lines = testing::internal::GetCapturedStderr();
    EXPECT_NE(lines.find("isn't rolling"), std::string::npos);
    EXPECT_NE(lines.find("turnTakerId"), std::string::npos);
    EXPECT_LT(std::ranges::count(lines, '\n'), 2000);
}

TEST(GameTest, OptionsSetTheValuesThatTheRulesRead) {
    TestMatch match;
    EXPECT_FALSE(Game::Instance()->DrawFirstHandEnabled());
    EXPECT_EQ(Game::Instance()->KingsPerilTopupCount(), 0);

    GameplayModifierEngineData hand, perils, timers;
    GameplayModifierBooleanEngineData drawHand;
    drawHand.Type = GameplayModifierBooleanType::DrawFirstHand;
    drawHand.Value = true;
    GameplayModifierIntEngineData topUp;
    topUp.Type = GameplayModifierIntType::KingsPerilTopupCount;
    topUp.Value = 3;
    Game::Instance()->SetupGameplayModifiers({&hand, &perils}, {&drawHand, &topUp});
    EXPECT_TRUE(Game::Instance()->DrawFirstHandEnabled());
    EXPECT_EQ(Game::Instance()->KingsPerilTopupCount(), 3);

    Common::MessageLog<Game::Message::GameplayOptionChanged> log;
    const GameplayModifierTimersEngineData slow, fast;
    Game::Instance()->ChangeGameplayOption(&timers, &slow);
    Game::Instance()->ChangeGameplayOption(&timers, &fast);
    Game::Instance()->ChangeGameplayOption(&hand, nullptr);
    EXPECT_EQ(Game::Instance()->GetFirstActiveGameplayModifierOfType<GameplayModifierTimersEngineData>(),
              &fast);
    EXPECT_TRUE(Game::Instance()->DrawFirstHandEnabled()) << "without an option the value stays";
    EXPECT_EQ(Game::Instance()->ActiveGameplayModifiers().Count(), 3u);
    EXPECT_EQ(log.Names.size(), 3u);
}

TEST(GameTest, HouseRulesSpareTheKingHisRotAndTakeTheHandsOfTheDead) {
    TestMatch match;
    Creature* hero = match.AddHero(match.At(0, 0));
    const CreatureStats* king = match.AddKing({{CreatureStatsType::Rot, 1}})->CreatureStats();
    match.AddCard({}, hero);
    GameplayModifierEngineData dawn, death;
    GameplayModifierBooleanEngineData harmless, deadHand;
    harmless.Type = GameplayModifierBooleanType::KingImmuneToRotDamage;
    deadHand.Type = GameplayModifierBooleanType::DeadMansHand;
    for (const bool isOn : {false, true}) {
        harmless.Value = deadHand.Value = isOn;
        Game::Instance()->ChangeGameplayOption(&dawn, &harmless);
        Game::Instance()->ChangeGameplayOption(&death, &deadHand);
        TurnManager::Message::PhaseStartForKing::Send(PhaseType::Day);
        EXPECT_EQ(king->Health(), 4);
        hero->BeginDeath(true, nullptr, CreatureHealthChangeSource::Card);
        match.Settle();
        EXPECT_EQ(hero->Hero()->Player()->HasCards(), !isOn);
    }
}

// Who wins when the King dies. Player 1 leads in prestige; the killer is player 2's hero.
TEST(GameTest, TheKingsDeathDecidesTheMatch) {
    using Source = CreatureHealthChangeSource;
    using Result = CombatResult::Result;
    const struct {
        Source KillSource;
        Result KillerResult;
        int KillerRot;  // the King's is 6
        VictoryType Victory;
        PlayerId Winner;
    } cases[] = {
        {Source::Combat, Result::Victory, 7, VictoryType::Rot, PlayerId::Player2},
        {Source::Combat, Result::Victory, 6, VictoryType::DefeatKing, PlayerId::Player2},
        {Source::Combat, Result::BothDead, 7, VictoryType::Prestige, PlayerId::Player1},
        {Source::Combat, Result::Defeat, 0, VictoryType::Prestige, PlayerId::Player1},
        {Source::Card, Result::Defeat, 7, VictoryType::DefeatKing, PlayerId::Player2},
        {Source::Banish, Result::None, 7, VictoryType::BanishKing, PlayerId::Player2},
    };
    for (const auto& [source, killerResult, killerRot, victory, winner] : cases) {
        TestMatch match;
        match.AddHero(TestMatch::At(0, 0));
        Creature* killer = match.AddHero(TestMatch::At(1, 0), {{CreatureStatsType::Rot, killerRot}});
        CreatureStats* king = match.AddKing({{CreatureStatsType::Rot, 6}})->CreatureStats();
        Game::Instance()->SetPlayerPrestigeRanking({PlayerId::Player1, PlayerId::Player2});
        killer->SetLastCombatResult(killerResult);
        king->SetHealthChangeSource(source);
        king->SetBaseKiller(killer);
        Game::Instance()->CalculateWinner();
        EXPECT_EQ(match->GameVictoryType(), victory) << NameOf(source) << " " << NameOf(killerResult);
        EXPECT_EQ(match->Winner(), match->GetPlayer(winner));

        king->SetBaseKiller(nullptr);
        Game::Instance()->SetWinner(nullptr);
        Game::Instance()->SetPlayerPrestigeRanking({PlayerId::Player2, PlayerId::Player1});
        Game::Instance()->CalculateWinner();
        EXPECT_EQ(match->GameVictoryType(), VictoryType::Prestige) << "nobody's kill";
        EXPECT_EQ(match->Winner(), match->GetPlayer(PlayerId::Player2)) << "who leads with equal prestige";
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
