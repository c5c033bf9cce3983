#include "client/frontend/UIPlayVideoButton.h"

#include "client/frontend/FrontendBackground.h"
#include "client/session/PlayerSaveData.h"
#include "stage/templates/TemplateFiles.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/PickCollider.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {
namespace {

using UIPlayVideoButtonTest = RunningGame;

TEST_F(UIPlayVideoButtonTest, TheLockHoldsUntilItsActIsDoneAndThenBreaks) {
    StartProgram();
    Vantle::RegisterTemplateText(
        "tests/LockedVideo",
        R"({"From": "video/Button", "UIPlayVideoButton": {"actRequiredUnlock": "Act2"}})");
    auto& button = *Vantle::Prefab("tests/LockedVideo").Create<UIPlayVideoButton>();
    const auto& lock = *button.Transform().FindChild("Lock")->SceneObject().Component<Vantle::UISprite>();
    const auto& collider = *button.SceneObject().Component<Vantle::PickCollider>();
    button.Setup(true);
    EXPECT_TRUE(lock.Enabled());
    EXPECT_FALSE(collider.Enabled());

    PlayerSaveData::Instance()->CompletePrologueAct(QuorvelEngine::PrologueAct::Act2);
    const double start = Vantle::Clock::ScaledTime();
    button.Setup(true);
    EXPECT_TRUE(collider.Enabled());
    EXPECT_TRUE(RunUntil([&] { return !lock.Enabled(); }, 3));
    EXPECT_NEAR(Vantle::Clock::ScaledTime() - start, 1, 0.1f);

    button.Setup(false);
    EXPECT_FALSE(lock.Enabled());
}

// A blur that is drawn meanwhile is kept.
TEST_F(UIPlayVideoButtonTest, TheMenusHaveAPictureBehindThemWhileAFilmIsWatched) {
    StartProgram();
    auto& movie = *Vantle::Prefab("frontend/Background").Create<FrontendBackgroundMovie>();
    const auto isStill = [&] { return movie.BackgroundStatic->ActiveSelf(); };
    EXPECT_TRUE(RunUntil([&] { return !isStill(); }, 1));
    movie.Stop();
    Frames();
    EXPECT_TRUE(isStill());
    movie.Play();
    EXPECT_TRUE(RunUntil([&] { return !isStill(); }, 1));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
