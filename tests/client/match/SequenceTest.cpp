#include "client/prologue/CustomSequence.h"
#include "client/prologue/SequenceElement.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/SequenceSkip.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/input/Input.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::SimpleTransaction;

// Writes its object's name down, and takes a second.
struct NotedStep : SequenceElement {
    inline static std::string Notes;
    Vantle::Routine Process(CustomSequence&) override {
        Notes += SceneObject().Name();
        co_await Vantle::Seconds(1);
    }
};

class SequenceTest : public PlayedMatch {
protected:
    SequenceTest() {
        NotedStep::Notes = "";
        Vantle::RegisterComponents<NotedStep>();
        Vantle::RegisterTemplateText("Sequences/Steps", R"({
            "CustomSequence": {"AllowSkip": true, "AttachLocation": "OverlayUICamera"}, "Children": {
            "d": {"NotedStep": {"Time": 9, "OverrideSkip": true}}, "b": {"NotedStep": {"Time": 1, "Index": 5}},
            "a": {"NotedStep": {"Time": 1, "Index": 2}}, "c": {"NotedStep": {"Time": 2}}}})");
    }
    void Play(std::string_view key) {
        SequenceManager::Instance()->PlaySequence(key, SimpleTransaction::Create([this] { ++_completions; }));
    }
    static void Tap(Vantle::PadControl control) {
        for (const float value : {1.f, 0.f}) {
            Vantle::Input::Post(Vantle::InputEvents::PadChanged{1, control, value});
            Vantle::FrameLoop::Update();
        }
    }
    ~SequenceTest() override { Vantle::Input::Reset(); }

    int _completions = 0;
};

TEST_F(SequenceTest, StepsComeInOrderOnATimerThatStandsStillForThem) {
    Play("Steps");
    Seconds(3.5f);
    EXPECT_EQ(NotedStep::Notes, "ab");
    EXPECT_FALSE(Gate().MoveActionInputEnabled());
    Seconds(11);
    EXPECT_EQ(std::tuple(NotedStep::Notes, _completions), std::tuple("abcd", 1));
    EXPECT_TRUE(Gate().MoveActionInputEnabled());
}

TEST_F(SequenceTest, TheSecondKeySkipsAllButWhatMustHappen) {
    Play("Steps");
    auto& skip = *Vantle::World::Find<SequenceSkip>();
    skip.OnSkipPressed();
    Seconds(1.5f);
    skip.OnSkipPressed();
    Seconds(2);
    EXPECT_EQ(std::tuple(NotedStep::Notes, _completions), std::tuple("ad", 1));
}

TEST_F(SequenceTest, NobodyWaitsForAMissingSequenceAndAHintWaitsForItsButton) {
    Play("Missing");
    EXPECT_EQ(_completions, 1);
    Play("Singleplayer/SpeedupInputInfoSequence");
    Seconds(5);
    EXPECT_EQ(_completions, 1);
    Vantle::World::Find<SequencePopup>()->OnDismiss();
    Seconds(1);
    EXPECT_EQ(_completions, 2);
    EXPECT_TRUE(Gate().DialogInteractionEnabled());
}

TEST_F(SequenceTest, AGamepadPutsALetterAwayAndOnlyThenSkips) {
    Vantle::RegisterTemplateText("Sequences/Letter", R"({
        "CustomSequence": {"AllowSkip": true, "AttachLocation": "OverlayUICamera"},
        "PopupSequenceElement": {"Target": "Letter"}, "CompleteSequenceElement": {"Time": 60},
        "Children": {"Letter": {"From": "prologue/Letter"}}})");
    Vantle::Input::Post(Vantle::InputEvents::PadAttached{1, "Pad", Vantle::PadFamily::XboxOne});
    Tap(Vantle::PadControl::LeftStickButton);
    Play("Letter");
    Seconds(1);
    ASSERT_TRUE(SequencePopup::IsAnyWaiting());
    Tap(Vantle::PadControl::Action1);
    EXPECT_FALSE(SequencePopup::IsAnyWaiting());
    Tap(Vantle::PadControl::Action1);
    EXPECT_EQ(_completions, 0);
    Tap(Vantle::PadControl::Action2);
    EXPECT_EQ(_completions, 1);
}

TEST_F(SequenceTest, NoAdviceWaitsForACardThatDoesNotExist) {
    Vantle::RegisterTemplateText("Sequences/NoCard", R"({
        "CustomSequence": {}, "FocusAdviceSequenceElement": {"EndTrigger": "PlayCard"}})");
    Play("NoCard");
    Seconds(1);
    EXPECT_EQ(_completions, 1);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
