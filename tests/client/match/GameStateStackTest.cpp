#include "client/match/GameStateStack.h"

#include "client/hud/feed/StatusFeedGameState.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Feed = StatusFeedExpandState;

struct StubbornState : GameState {
    void OnWake() override { Keep(PlayerInput::Instance()->Block({InputKind::Chat})); }
};

struct YieldingState : GameState {
    GameStateModes Modes() const override { return {.HeroShelfMode = Disable, .IsInterruptible = true}; }
};

// The rules go on with its end, and have the next thing to show.
struct LeadingOnState : GameState {
    void FinishState() override {
        GameState::FinishState();
        GameController::Instance()->PlayGameState()->PushGameState<YieldingState>();
    }
};

struct StandInShelf : Vantle::SceneBehaviour, IHeroShelf {
    void Open() {
        IsOpen = true;
        GameController::Instance()->States().OnHeroShelfOpen();
    }
    void Close() override {
        if (IsEnabled && std::exchange(IsOpen, false))
            GameController::Instance()->States().OnHeroShelfClose();
    }
    void SetShelfEnabled(bool isEnabled) override { IsEnabled = isEnabled; }
    bool IsOpen = false, IsEnabled = true;
};

struct StandInFeed : Vantle::SceneBehaviour, IStatusFeed {
    Feed ExpandState() const override { return State; }
    bool TakesWheel() const override { return false; }
    void GoToExpandState(Feed state) override {
        if (std::exchange(State, state) != state)
            GameController::Instance()->States().OnStatusFeedChangeExpandState(state);
    }
    void AutoClose(Feed state) override { GoToExpandState(state); }
    void SetToggleEnabled(bool) override {}
    void ResetToPreviousExpandState() override {}
    void AutoDisable() override {}
    Feed State = Feed::HalfwayOpened;
};

struct StandInChat : Vantle::SceneBehaviour, IChat {
    void Open() {
        IsOpen = true;
        GameController::Instance()->States().OnChatMenuOpen();
    }
    void Close() override {
        if (std::exchange(IsOpen, false)) GameController::Instance()->States().OnChatMenuClose();
    }
    void SetToggleEnabled(bool) override {}
    bool IsOpen = false;
};

class GameStateStackTest : public PlayedMatch {
protected:
    GameStateStackTest() {
        Vantle::RegisterComponents<StubbornState, YieldingState, LeadingOnState, StatusFeedGameState>();
        Vantle::RegisterTemplateText("GameStates/StubbornState", R"({"StubbornState": {}})");
        Vantle::RegisterTemplateText("GameStates/YieldingState", R"({"YieldingState": {}})");
        Vantle::RegisterTemplateText("GameStates/LeadingOnState", R"({"LeadingOnState": {}})");
        Vantle::RegisterTemplateText("GameStates/StatusFeedGameState", R"({"StatusFeedGameState": {}})");
    }

    StandInShelf& _shelf = Vantle::World::NewObject("Shelf").AddComponent<StandInShelf>();
    StandInFeed& _feed = Vantle::World::NewObject("Feed").AddComponent<StandInFeed>();
};

TEST_F(GameStateStackTest, AFinishedStateLeavesWithItsChildrenAndThenItsParentGoesOn) {
    std::string ends;
    auto* parent =
        Root().PushGameState<StubbornState>([&] { ends += Root().InFocus() ? "parent" : "too early"; });
    parent->PushGameState<YieldingState>([&] { ends += "child, "; });
    EXPECT_FALSE(Gate().MoveActionInputEnabled() || Gate().ChatInputEnabled() || _shelf.IsEnabled);

    parent->FinishState();
    parent->FinishState();
    EXPECT_EQ(ends, "child, parent");
    EXPECT_TRUE(Gate().MoveActionInputEnabled() && Gate().ChatInputEnabled() && _shelf.IsEnabled);
    EXPECT_TRUE(Controller().IsGameState<PlayGameState>());
}

TEST_F(GameStateStackTest, OnlyWhatMustBeShownEndsAStateThatCannotBeInterrupted) {
    const auto* yielding = Root().PresentIfFree<YieldingState>();
    const auto* stubborn = Root().PresentIfFree<StubbornState>();
    ASSERT_TRUE(yielding && stubborn);
    EXPECT_TRUE(yielding->IsFinished());
    EXPECT_EQ(Root().PresentIfFree<YieldingState>(), nullptr);
    EXPECT_NE(Root().Present<YieldingState>("Test"), nullptr);
    EXPECT_TRUE(stubborn->IsFinished());
}

TEST_F(GameStateStackTest, NothingIsLeftOfAnInterruptedStateWhoseEndPushesAnother) {
    Root().PushGameState<LeadingOnState>();
    Root().InterruptPushedState("Test", true);
    EXPECT_TRUE(Root().InFocus());

    Root().PushGameState<StubbornState>()->PushGameState<LeadingOnState>();
    Root().InterruptPushedState("Test", true);
    EXPECT_TRUE(Root().InFocus()) << "nor of its parent";
}

TEST_F(GameStateStackTest, ShelfAndOpenedFeedExcludeEachOtherAndGiveTheBoardBack) {
    _shelf.Open();
    EXPECT_EQ(_feed.State, Feed::Closed);
    EXPECT_TRUE(Gate().PlayCardInputEnabled());
    EXPECT_FALSE(Gate().MoveActionInputEnabled() || Gate().DialogInteractionEnabled());

    _feed.GoToExpandState(Feed::Opened);
    EXPECT_EQ(std::tuple(_shelf.IsOpen, _feed.State, Root().InFocus()),
              std::tuple(false, Feed::Opened, false));
    EXPECT_TRUE(Gate().MoveActionInputEnabled() && Gate().PlayCardInputEnabled()) << "while one reads";
    _feed.GoToExpandState(Feed::Opened);

    _shelf.Open();
    EXPECT_FALSE(Gate().MoveActionInputEnabled());
    _shelf.Close();
    EXPECT_EQ(std::tuple(_feed.State, Root().InFocus()), std::tuple(Feed::Opened, false));

    _feed.GoToExpandState(Feed::HalfwayClosed);
    EXPECT_TRUE(Gate().MoveActionInputEnabled() && Gate().PlayCardInputEnabled() &&
                Gate().DialogInteractionEnabled());
}

TEST_F(GameStateStackTest, TheChatExcludesShelfAndOpenedFeed) {
    StandInChat& chat = Vantle::World::NewObject("Chat").AddComponent<StandInChat>();
    _shelf.Open();
    chat.Open();
    EXPECT_EQ(std::tuple(_shelf.IsOpen, chat.IsOpen, Root().InFocus()), std::tuple(false, true, false));

    _feed.GoToExpandState(Feed::Opened);
    EXPECT_FALSE(chat.IsOpen);
    chat.Open();
    EXPECT_NE(_feed.State, Feed::Opened);
    _shelf.Open();
    EXPECT_FALSE(chat.IsOpen);

    _shelf.Close();
    EXPECT_TRUE(Root().InFocus() && Gate().MoveActionInputEnabled());
}

TEST_F(GameStateStackTest, AStateUnderAModalOneGetsTheFocusWhenThatCloses) {
    Controller().States().OnStatusFeedChangeExpandState(Feed::Opened);
    const auto* state = Root().PushGameState<StubbornState>();
    EXPECT_FALSE(state->InFocus());
    Controller().States().OnStatusFeedChangeExpandState(Feed::Closed);
    EXPECT_TRUE(state->InFocus());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
