/*
 * Plays prologue sequences inside a running match and checks their order, timing, skipping, hints,
 * letters, focus advice and effects on the match. A test usually registers template text under
 * "Sequences/", starts it with Play, moves time on with Seconds and then reads two shared records:
 * the names in NotedStep::Notes and the count in _completions. The newcomer's test instead starts
 * the whole program and reaches the board by way of the hub. The last test needs no match and
 * drives an input gate directly.
 */
#include "client/prologue/CustomSequence.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/SequenceElement.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/SequenceSkip.h"
#include "client/prologue/acts/PrologueInputState.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "client/prologue/advice/UIFocusPanel.h"
#include "client/prologue/steps/FocusAdviceEndTriggerDelegates.h"
#include "client/session/PlayerSaveData.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/GameMessages.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/QuestManager.h"
#include "stage/input/Input.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::SimpleTransaction;

// Writes its object's name down, and takes a second.
struct NotedStep : SequenceElement {
    // Static because the steps are made from template text and the tests hold no pointer to them.
    // It outlives a test, so the fixture empties it each time.
    inline static std::string Notes;
    std::string Name() const override { return SceneObject().Name(); }
    Vantle::Routine Process(CustomSequence&) override {
        Notes += Name();
        // The name is written before the wait, so a step counts as noted from its start, not from
        // its end.
        co_await Vantle::Seconds(1);
    }
};

// Gives each test a played match whose scene also holds the focus panel, wired to its parts by
// relative paths, and the sequence "Steps" that several tests share.
class SequenceTest : public PlayedMatch {
protected:
    SequenceTest()
        : PlayedMatch(R"("Focus": {"From": "prologue/Focus", "UIFocusPanel": {
            "FullDarkening": "Full", "CutoutDarkening": "Cutout", "Prompt": "../../Overlay/Prologue/Prompt",
            "Continue": "../../Overlay/Prologue/Prompt/Continue",
            "ClickBlocker": "../../Overlay/Prologue/Prompt/ClickBlocker"}})") {
        NotedStep::Notes = "";
        Vantle::RegisterComponents<NotedStep>();
        // The children are listed out of order on purpose. By Time and then Index they run a (1,
        // 2), b (1, 5), c (2), d (9). Only d sets OverrideSkip, which is what keeps it in a
        // skipped run.
        Vantle::RegisterTemplateText("Sequences/Steps", R"({
            "CustomSequence": {"AllowSkip": true, "AttachLocation": "OverlayUICamera"}, "Children": {
            "d": {"NotedStep": {"Time": 9, "OverrideSkip": true}}, "b": {"NotedStep": {"Time": 1, "Index": 5}},
            "a": {"NotedStep": {"Time": 1, "Index": 2}}, "c": {"NotedStep": {"Time": 2}}}})");
    }
    // The transaction's callback is the sign that a sequence is over, so _completions tells both
    // whether it ended and whether it ended more than once.
    void Play(std::string_view key) {
        SequenceManager::Instance()->PlaySequence(key, SimpleTransaction::Create([this] { ++_completions; }));
    }
    // Sends the press and the release in separate frames, so that each is handled as a change of
    // its own. The pad number 1 has to match the one a test attaches.
    static void Tap(Vantle::PadControl control) {
        for (const float value : {1.f, 0.f}) {
            Vantle::Input::Post(Vantle::InputEvents::PadChanged{1, control, value});
            Vantle::FrameLoop::Update();
        }
    }
    // Input is shared by the whole process, so what a test posted must not reach the next one.
    ~SequenceTest() override { Vantle::Input::Reset(); }

    // Needs a board with at least one settlement, as front() has no meaning on an empty list.
    static QuorvelEngine::Pos Settlement() {
        return Match().TileManager()->TilesByType(QuorvelEngine::TileType::Settlement).front()->MapPos();
    }

    int _completions = 0;
};

// The timer stops while a step runs. Step a takes seconds 1 to 2 and b takes 2 to 3, both at timer
// 1; c starts at second 4, when the timer reaches 2. A timer that ran on would have started c
// before 3.5. Step d starts at second 12 and ends at 13, within the 14.5 seconds played in all.
TEST_F(SequenceTest, StepsComeInOrderOnATimerThatStandsStillForThem) {
    Play("Steps");
    Seconds(3.5f);
    EXPECT_EQ(NotedStep::Notes, "ab");
    // The sequence holds back the move input as long as it runs and gives it back on completion.
    EXPECT_FALSE(Gate().MoveActionInputEnabled());
    Seconds(11);
    EXPECT_EQ(std::tuple(NotedStep::Notes, _completions), std::tuple("abcd", 1));
    EXPECT_TRUE(Gate().MoveActionInputEnabled());
}

// The first press skips nothing, as a still runs at second 1. The second press, at 1.5, drops b
// and c but still plays d, whose single second fits into the two that follow.
TEST_F(SequenceTest, TheSecondKeySkipsAllButWhatMustHappen) {
    Play("Steps");
    auto& skip = *Vantle::World::Find<SequenceSkip>();
    skip.OnSkipPressed();
    Seconds(1.5f);
    skip.OnSkipPressed();
    Seconds(2);
    EXPECT_EQ(std::tuple(NotedStep::Notes, _completions), std::tuple("ad", 1));
}

// Looks through the labels of the whole world, so a phrase has to be distinctive enough not to
// occur elsewhere on the screen.
bool IsShown(std::string_view words) {
    return std::ranges::any_of(
        Vantle::World::FindAll<Vantle::UIText>(), [words](const Vantle::UIText* label) {
            return label->IsVisible() && label->Text().find(words) != std::string::npos;
        });
}

// Both sequences complete inside Play, before any time passes: the missing one because there is
// nothing to play, the hint because it stays up on its own while the player may already act. It is
// seen after 1 second and gone after 13.
TEST_F(SequenceTest, NobodyWaitsForAMissingSequenceOrForAHint) {
    const auto isHintShown = [] { return IsShown("the others then play faster"); };

    Play("Missing");
    EXPECT_EQ(_completions, 1);
    Play("Singleplayer/SpeedupInputInfoSequence");
    EXPECT_EQ(_completions, 2);
    EXPECT_TRUE(Gate().MayAct());
    Seconds(1);
    EXPECT_TRUE(isHintShown());
    Seconds(12);
    EXPECT_FALSE(isHintShown());
}

// Runs the real way into a match, from program start through loading to the board, with tutorial
// popups let through.
class NewcomerTest : public RunningGame {
protected:
    static void StartMatch() {
        PlayedMatch::RegisterBoard();
        PlayGameState::BlockTutorialPopups = false;
        StartProgram();
        Hub().StartQuickMatch(1);
        // The second Reach is tried only if the first succeeds. A failed ASSERT leaves this helper
        // alone, not the test that called it.
        ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    }
    static bool ReachOwnAction() {
        return RunUntil([] { return PlayerInput::Instance()->MayAct(); }, 300);
    }
    // Runs before the base class takes the game down, so transactions still held by an unfinished
    // match are dropped first.
    ~NewcomerTest() override { QuorvelEngine::HeldTransaction::AbandonAll(); }
};

// The popup holds the match back until it is dismissed: after 20 seconds there is still no active
// quest and no hint about tiles. Only OnDismiss lets the match go on to the player's own action.
TEST_F(NewcomerTest, TheWaysToWinAreReadOnceAndBeforeTheFirstRumourIsChosen) {
    StartMatch();
    ASSERT_TRUE(RunUntil([] { return IsShown("Four ways to the throne"); }, 60));
    Seconds(20);
    const QuorvelEngine::BaseGame& match = *QuorvelEngine::BaseGame::Instance();
    EXPECT_FALSE(match.QuestManager()->GetPlayerActiveQuest(match.LocalPlayer()));
    EXPECT_FALSE(IsShown("Click a bright tile"));
    Vantle::World::Find<SequencePopup>()->OnDismiss();
    EXPECT_TRUE(ReachOwnAction());
    Seconds(1);
    EXPECT_TRUE(IsShown("Click a bright tile"));

    // The first match is left in the middle, so its held transactions are dropped before another
    // starts. Nobody dismisses a popup this time; reaching the own action shows that none stood in
    // the way.
    QuorvelEngine::HeldTransaction::AbandonAll();
    StartMatch();
    EXPECT_TRUE(ReachOwnAction());
}

TEST_F(SequenceTest, TheFirstHintGoesWithTheFirstStepAndTheNextWaitsForTheOthers) {
    PlayerSaveData::Instance()->CompletePrologueAct(QuorvelEngine::PrologueAct::Act4);
    // Gives the labels a second to come or go before reading them. The pair is the first hint,
    // then the next one.
    const auto hints = [] {
        Seconds(1);
        return std::pair(IsShown("Click a bright tile"), IsShown("play faster"));
    };
    Play("Singleplayer/QuickGameplayModeInfoSequence");
    EXPECT_EQ(hints(), std::pair(true, false));
    // Running out of action points is enough to remove the first hint. The next one appears only
    // once the turn has been completed, so between the two neither is shown.
    OwnHero().CreatureStats()->ClearActionPoints();
    EXPECT_EQ(hints(), std::pair(false, false));
    Gate().CompleteTurn(false);
    EXPECT_EQ(hints(), std::pair(false, true));
}

// The closing step at 60 seconds keeps the sequence going, so within this short test only a skip
// can complete it.
TEST_F(SequenceTest, AGamepadPutsALetterAwayAndOnlyThenSkips) {
    Vantle::RegisterTemplateText("Sequences/Letter", R"({
        "CustomSequence": {"AllowSkip": true, "AttachLocation": "OverlayUICamera"},
        "PopupSequenceElement": {"Target": "Letter"}, "CompleteSequenceElement": {"Time": 60},
        "Children": {"Letter": {"From": "prologue/Letter"}}})");
    Vantle::Input::Post(Vantle::InputEvents::PadAttached{1, "Pad", Vantle::PadFamily::XboxOne});
    // Makes the pad the latest device to send input before the letter opens.
    Tap(Vantle::PadControl::LeftStickButton);
    Play("Letter");
    Seconds(1);
    const auto& letter = *Vantle::World::Find<SequencePopup>();
    ASSERT_TRUE(letter.IsOpen());
    Tap(Vantle::PadControl::Action1);
    EXPECT_FALSE(letter.IsOpen());
    // A tap that follows at once was still meant for the letter.
    Tap(Vantle::PadControl::Action1);
    Seconds(1);
    // This is the first press that counts towards skipping. Had the tap right after the letter
    // closed counted too, this would be the second and the sequence would already be complete. The
    // next press completes it although it is another button.
    Tap(Vantle::PadControl::Action1);
    EXPECT_EQ(_completions, 0);
    Tap(Vantle::PadControl::Action2);
    EXPECT_EQ(_completions, 1);
}

// The letter is never dismissed, so it would keep the sequence waiting. The first press leaves it
// so, and the second ends the letter's wait along with the sequence.
TEST_F(SequenceTest, SkippingPutsAwayTheLetterThatIsUp) {
    Vantle::RegisterTemplateText("Sequences/Unread", R"({
        "CustomSequence": {"AllowSkip": true, "AttachLocation": "OverlayUICamera"},
        "PopupSequenceElement": {"Target": "Letter"}, "Children": {"Letter": {"From": "prologue/Letter"}}})");
    Play("Unread");
    for (const int completions : {0, 1}) {
        Vantle::World::Find<SequenceSkip>()->OnSkipPressed();
        Seconds(1);
        EXPECT_EQ(_completions, completions);
    }
}

// The advice is to end when a card is played, but the step names no card. It has to end by itself,
// or the sequence would hang.
TEST_F(SequenceTest, NoAdviceWaitsForACardThatDoesNotExist) {
    Vantle::RegisterTemplateText("Sequences/NoCard", R"({
        "CustomSequence": {}, "FocusAdviceSequenceElement": {"EndTrigger": "PlayCard"}})");
    Play("NoCard");
    Seconds(1);
    EXPECT_EQ(_completions, 1);
}

// Both copies start at once but share one focus panel. Each click completes exactly one of them,
// so the count goes from 1 to 2 and never jumps.
TEST_F(SequenceTest, AdviceWaitsUntilThatOfAnotherScriptHasBeenRead) {
    Vantle::RegisterTemplateText("Sequences/Note", R"({
        "CustomSequence": {}, "FocusAdviceSequenceElement": {"Prompt": {"TextId": "UI_OK"}}})");
    Play("Note");
    Play("Note");
    for (const int read : {1, 2}) {
        // The panel needs time to come up before its button is clicked, and the second after the
        // click lets the sequence finish.
        Seconds(1);
        UIFocusPanel::Instance()->Continue->Button->Clicked.Raise();
        Seconds(1);
        EXPECT_EQ(_completions, read);
    }
}

// No time passes between Play and the check, so the alpha must be set while the sequence is being
// created. A later change would show the veil at full strength for a frame.
TEST_F(SequenceTest, InitialAlphasAreSetBeforeTheFirstFrame) {
    Vantle::RegisterTemplateText("Sequences/Faded", R"({
        "CustomSequence": {"InitialAlphaSequenceElements": [{"Target": "Veil", "TargetAlpha": 0.25}]},
        "Children": {"Veil": {"UIWidget": {}}}})");
    Play("Faded");
    EXPECT_FLOAT_EQ(Vantle::World::FindByName("Veil")->Component<Vantle::UIWidget>()->Alpha(), 0.25f);
}

// The times 1 and 1.0000005 count as equal, so Index decides and b (2) comes before c (5) although
// its time is a trifle later.
TEST_F(SequenceTest, StepsAreAddedMovedAndRemovedWithinTheOrderOfTheirTimes) {
    Vantle::RegisterTemplateText("Sequences/Edited", R"({"CustomSequence": {}, "Children": {
        "a": {"NotedStep": {}}, "c": {"NotedStep": {"Time": 1, "Index": 5}},
        "b": {"NotedStep": {"Time": 1.0000005, "Index": 2}}}})");
    CustomSequence& sequence = *Vantle::Prefab("Sequences/Edited").Create<CustomSequence>();
    const auto order = [&] {
        std::string names;
        for (const SequenceElement* step : sequence.SequenceElements) names += step->Name() + ",";
        return names;
    };
    SequenceElement& added =
        SequenceElement::AddElementToSequence(SequenceElementType::HideUIPrologueElement, sequence);
    EXPECT_EQ(order(), "a,b,c,Hide,");
    EXPECT_TRUE(added.Key.ends_with("_0"));
    // The move is cut short at the steps of the same time: Hide passes c and b, but stays behind
    // a, which has no Time and so belongs to an earlier moment.
    SequenceElement::ReorderElementInSequence(added, sequence, -9);
    EXPECT_EQ(order(), "a,Hide,b,c,");
    SequenceElement::RemoveElementFromSequence(*sequence.SequenceElements.front(), sequence);
    EXPECT_EQ(std::tuple(order(), added.Index), std::tuple("Hide,b,c,", 0));

    // Count only marks the end of the enumeration and has no step of its own, so asking for it
    // throws.
    EXPECT_ANY_THROW(SequenceElement::AddElementToSequence(SequenceElementType::Count, sequence));
    // A set drops duplicates, so its size equals Count only if each type can be created and has a
    // name unlike the others.
    std::set<std::string> names;
    for (int type = 0; type < int(SequenceElementType::Count); ++type)
        names.insert(SequenceElement::AddElementToSequence(SequenceElementType(type), sequence).Name());
    EXPECT_EQ(names.size(), size_t(SequenceElementType::Count));
    EXPECT_TRUE(names.contains("SetInputEnabled(-,-,-,-,-,-)"));
}

// Each case pairs the text of a step with a figure that must rise by exactly one. A yes-or-no
// figure counts as 0 or 1, so its condition must not hold beforehand.
TEST_F(SequenceTest, StepsReachIntoTheMatch) {
    using namespace QuorvelEngine;
    const Player& player = *Match().LocalPlayer();
    // Template text names an asset by its string, so the hero's id is looked up in the database
    // first.
    const std::string hero =
        R"("HeroId": ")" + GameDatabase::Instance()->LookupAssetIdString(OwnHero().AssetId()) + '"';
    const auto trigger = [](const std::string& name, const std::string& more = "") {
        return R"("TriggerSequenceElement": {"Trigger": ")" + name + "\", " + more + "}";
    };
    const std::pair<std::string, std::function<int()>> cases[] = {
        {trigger("GivePlayerCard", hero + R"(, "CardId": "MAG01")"),
         [&] { return int(player.Cards().size()); }},
        {trigger("GrantBountyToHero", hero), [&] { return int(player.Hero()->Bounty()->Level()); }},
        {trigger("DisableCardDraw"), [&] { return !player.CardDrawEnabled(); }},
        {trigger("ClaimSettlementForHero",
                 hero + Common::Format(R"(, "Pos": {{"x": {0}, "y": {1}}})", Settlement().x, Settlement().y)),
         [&] { return player.Hero()->OwnedSettlementCount(); }},
        {R"("SetCircadianPeriodElement": {"CircadianPeriod": "Night3"})",
         [] { return Match().TurnManager()->CircadianPeriod() == CircadianPeriod::Night3; }},
        {R"("ModifyNPCTurnPrioritySequenceElement": {"NPCAssetId": "KingsGuard01", "NPCIndex": 1, "TurnPriority": 77})",
         [] {
             // NPCIndex 1 means the second guard. The first is checked as well, since a step that
             // changed every guard would otherwise pass.
             return Match().KingsGuards()[1]->TurnPriority() == 77 &&
                    Match().KingsGuards()[0]->TurnPriority() != 77;
         }},
    };
    for (const auto& [step, figure] : cases) {
        // The count of completions goes up with each case, which gives every template its own key:
        // Step0, Step1 and so on.
        const std::string key = "Step" + std::to_string(_completions);
        Vantle::RegisterTemplateText("Sequences/" + key, R"({"CustomSequence": {}, )" + step + "}");
        const int before = figure();
        Play(key);
        Seconds(1);
        EXPECT_EQ(figure(), before + 1) << step;
    }
}

// Both triggers fall due at the same moment, as neither has a Time. The round must still wait for
// the change of phase, so the count noted at its start is one higher than before; without the wait
// it would be the old one.
TEST_F(SequenceTest, ASkippedScriptsRoundWaitsForItsPhase) {
    using QuorvelEngine::BaseGame;
    Vantle::RegisterTemplateText("Sequences/Dawn", R"({"CustomSequence": {},
        "TriggerSequenceElement": {"Trigger": "ChangePhase"}, "TriggerSequenceElement#2": {"Trigger": "StartTurn"}})");
    const int phase = Match().TurnManager()->PhaseCount();
    int phaseOfRound = 0;
    const auto onStartRound = [&](auto) { phaseOfRound = Match().TurnManager()->PhaseCount(); };
    PrologueMessageState<BaseGame::Message::StartRound> listener(onStartRound);
    // Has to listen before the sequence starts, or the round could begin unnoticed and
    // phaseOfRound would stay 0.
    listener.Register();
    Play("Dawn");
    Seconds(20);
    EXPECT_EQ(phaseOfRound, phase + 1);
}

// The messages are sent by hand, without a turn being played. Those of all other players must
// leave the trigger waiting.
TEST_F(SequenceTest, AnEndTriggerWaitsForTheLocalPlayerAlone) {
    using QuorvelEngine::Player;
    FocusAdviceEndTriggerDelegates end;
    end.Register(FocusAdviceEndTrigger::EndTurn, {}, {});
    for (Player* player : Match().Players())
        if (player != Match().LocalPlayer()) Player::Message::EndTurn::Send(player);
    EXPECT_TRUE(end.IsWaiting());
    Player::Message::EndTurn::Send(Match().LocalPlayer());
    EXPECT_FALSE(end.IsWaiting());
}

// One event brings two lines in turn. At 3 seconds only the right label is up, at 5 only the left
// one, and at 10 the left is gone too.
TEST_F(SequenceTest, TheStrangerAnswersTheKingWhenHisLineIsOver) {
    const PrologueAdvisor& subtitles = *PrologueMenuController::Instance()->SubtitleAdvisor;
    QuorvelEngine::Creature::Message::FickleCardLeft::Send(&OwnHero(), nullptr);
    Seconds(3);
    EXPECT_TRUE(subtitles.Right.Label->IsVisible() && !subtitles.Left.Label->IsVisible());
    Seconds(2);
    EXPECT_TRUE(subtitles.Left.Label->IsVisible() && !subtitles.Right.Label->IsVisible());
    Seconds(5);
    EXPECT_FALSE(subtitles.Left.Label->IsVisible());
}

TEST_F(SequenceTest, ALetterIsLargerOnAPhone) {
    // Creates a new letter for each measurement, so that it is laid out for the device in force at
    // that time. Corners 0 and 2 lie diagonally opposite, so their x values differ by the width.
    const auto width = [] {
        const auto* letter = Vantle::Prefab("prologue/Letter").Create<SequencePopup>();
        const auto corners =
            letter->DismissButton()->SceneObject().ComponentBelow<Vantle::UIWidget>()->WorldCorners();
        return corners[2].x - corners[0].x;
    };
    const float onMonitor = width();
    // The returned object is kept to the end of the test, so that the second measurement is still
    // taken as a phone.
    const auto phone = BePhone();
    EXPECT_NEAR(width() / onMonitor, 1.3f, 0.01f);
}

// Setup(-2) and one Disable bring the count to -3, and three calls of Enable bring it back to 0. A
// piped gate reports all six changes, while the other reports only the way into the disabled state
// and the way out.
TEST(PrologueInputStateTest, OnlyAPipedGatePassesEveryCallOn) {
    for (const auto& [isPiped, expected] : {std::pair(true, "---+++"), std::pair(false, "-+")}) {
        std::string calls;
        PrologueInputState gate([&](bool isEnabled, auto) { calls += isEnabled ? '+' : '-'; }, isPiped);
        gate.Setup(-2);
        gate.Disable(nullptr);
        while (gate.EnableRefCount() < 0) gate.Enable(nullptr);
        EXPECT_EQ(calls, expected);
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
