/*
 * Checks the clocks of a match in two parts. The first tests choose a timer option, let time pass
 * and watch how the turn and the timed decisions of the TimerManager affect one another. The last
 * two create a TimerPanel alone and look at what it shows.
 */
#include "client/match/timer/TimerManager.h"

#include "assets/GameplayModifierAssets.h"
#include "client/match/CostlyStrike.h"
#include "client/match/timer/TimerPanel.h"
#include "data/EngineDataManager.h"
#include "data/GameDatabase.h"
#include "engine/core/Game.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "stage/ui/UIText.h"
#include "tests/client/match/PlayedMatch.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

class TimerManagerTest : public PlayedMatch {
protected:
    static TimerManager& Timers() { return *TimerManager::Instance(); }
    // Starts the turn timer anew, so that the chosen option applies to the turn already under way.
    static void Choose(const char* option) {
        QuorvelEngine::Game::Instance()->ChangeGameplayOption(
            &GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId("GM_TIMERS"))->Data,
            &GameDatabase::Lookup<GameplayModifierTimersAsset>(GameDatabaseAssetId(option))->Data);
        Timers().StartNewTurnTimer();
    }
};

// The short turn has 45 seconds; the move adds 2 and the played card nothing, which makes 47.
TEST_F(TimerManagerTest, ATurnGainsTimeByMovesAndEndsByForce) {
    EXPECT_FALSE(Timers().TurnTimerRunning());
    Choose("GMT_SHORT");
    Player::Message::TakeAction::Send(Match().LocalPlayer(), PlayerActionType::Move);
    Player::Message::TakeAction::Send(Match().LocalPlayer(), PlayerActionType::PlayCard);
    EXPECT_EQ(Timers().TurnTimeRemaining(), 47);

    EXPECT_TRUE(Timers().PauseTurnTimer());
    Timers().DelayedResumeTurnTimer(2);
    // Pausing again also cancels the resume that was due after 2 seconds. The last pause returns
    // false because the timer is still standing after 5.
    EXPECT_TRUE(Timers().PauseTurnTimer());
    Seconds(5);
    EXPECT_FALSE(Timers().PauseTurnTimer());

    Timers().ResumeTurnTimer();
    Seconds(46);
    EXPECT_TRUE(Gate().MayAct());
    Seconds(2);
    EXPECT_FALSE(Gate().MayAct());
}

TEST_F(TimerManagerTest, OnlyTheNewestDecisionIsTimedAndTheTurnWaitsForIt) {
    Choose("GMT_SHORT");
    std::string timedOut;
    Vantle::Hold first = TimerManager::Limit(TimerType::Confirmation, [&](bool) { timedOut += "first"; });
    const Vantle::Hold draw = TimerManager::Limit(
        TimerType::CardDraw, [&](bool) { timedOut += "draw"; }, 3);
    first.Release();
    Seconds(14.5f);
    EXPECT_EQ(timedOut, "");
    EXPECT_EQ(Timers().TurnTimeRemaining(), 45);
    Seconds(1);
    EXPECT_EQ(timedOut, "draw");

    const Vantle::Hold last = TimerManager::Limit(TimerType::CardDraw, [&](bool) { timedOut += "last"; });
    Choose("GMT_DISABLED");
    // With timers disabled Limit hands back an empty hold, and the limit set before the change
    // never fires.
    EXPECT_FALSE(TimerManager::Limit(TimerType::CardDraw, nullptr));
    Seconds(60);
    EXPECT_TRUE(Gate().MayAct());
    EXPECT_EQ(timedOut, "draw") << "the rules no longer hurry anybody";
}

// Unlike a card draw, this question lets the turn's 45 seconds run on. It is open at 44 and
// answered with false by 46.
TEST_F(TimerManagerTest, TheQuestionBeforeAStrikeEndsWithTheTurnAndDoesNotProlongIt) {
    Choose("GMT_SHORT");
    // Optional, to tell no answer yet from the answer false.
    std::optional<bool> strikes;
    CostlyStrike::Message::Confirm::Send({Match().LocalPlayer()->Creature()->GetTile(), nullptr, "", ""},
                                         Transaction<bool>::Create([&](bool answer) { strikes = answer; }));
    Seconds(44);
    EXPECT_FALSE(strikes);
    Seconds(2);
    EXPECT_EQ(strikes, false);
    EXPECT_FALSE(Gate().MayAct());
}

TEST_F(TimerManagerTest, WhatAShownClockGainsRisesBesideItAndGoes) {
    // Searches afresh on each call, because the panel exists only while the gain is on display. A
    // clock not yet shown creates none.
    const auto gain = [] { return Vantle::World::Find<TimerAddTimePanel>(); };
    auto& clock = *Vantle::Prefab("match/Timer").Create<TimerPanel>();
    clock.TimeAdded(15);
    EXPECT_FALSE(gain());
    clock.Show(40, "");
    clock.TimeAdded(15);
    ASSERT_TRUE(gain());
    EXPECT_EQ(gain()->SceneObject().Component<Vantle::UIText>()->Text(), "+15");
    Seconds(0.5f);
    EXPECT_GT(gain()->Transform().LocalPosition().y, 40);
    Seconds(1);
    EXPECT_FALSE(gain());
}

// As whoever plays alone sees it when others are found for a match.
TEST_F(TimerManagerTest, ThePulseOfTheLastSecondsAlsoEndsOverAPausedMatch) {
    auto& clock = *Vantle::Prefab("lobby/Countdown").Create<TimerPanel>();
    const Vantle::Transform& count = *clock.Transform().FindChild("Count");
    // Pausing is global, so it is undone at the end; EXPECT_NEAR lets the test run on to that line
    // even when it fails.
    Time::SetPaused(true);
    clock.Show(5, "");
    clock.Tick(5, true);
    Seconds(0.5f);
    EXPECT_NEAR(count.LocalScale().x, 1, 0.01f);
    Time::SetPaused(false);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
