#include "client/hub/GameUnloading.h"
#include "client/ui/SpriteCutoffTweener.h"
#include "common/core/Time.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {
namespace {

class ScreenPartsTest : public RunningGame {
protected:
    ScreenPartsTest() { StartProgram(); }

    static Vantle::SceneObject& Make(const std::string& text) {
        Vantle::RegisterTemplateText("Part", text);
        return Vantle::Template::Load("Part")->Instantiate();
    }
};

TEST_F(ScreenPartsTest, AnObjectStaysOnlyWherePlatformAndScreenAreBothListed) {
    const std::pair<std::string, bool> cases[] = {
        {R"("Platforms": ["Android", "DRMFree"], "DeviceScreens": ["Monitor"])", true},
        {R"("Platforms": ["Android"], "DeviceScreens": ["Monitor"])", false},
        {R"("Platforms": ["DRMFree"], "DeviceScreens": ["Phone"])", false},
        {R"("Platforms": ["DRMFree"])", false}};
    for (const auto& [fields, stays] : cases)
        EXPECT_EQ(Make(R"({"EnableForPlatforms": {)" + fields + "}}").ActiveSelf(), stays) << fields;
}

TEST_F(ScreenPartsTest, TheUnloadingPanelFadesDuringAPauseAndEndsIt) {
    auto& menu = *Make(R"({"From": "kit/Root"})").Component<Vantle::UIPanel>();
    Vantle::SceneObject& cover = Make(R"({"From": "hub/UnloadingPanel"})");
    auto& unloading = *cover.Component<GameUnloading>();
    Time::SetPaused(true);
    unloading.StartRoutine(unloading.Transition(Scenes::Empty));
    Seconds(0.75f);
    EXPECT_NEAR(menu.Alpha(), 0.25f, 0.1f);
    EXPECT_NEAR(cover.Component<Vantle::UIPanel>()->Alpha(), 0.75f, 0.1f);

    EXPECT_TRUE(Reach(Scenes::Empty));
    Frames(3);
    EXPECT_FALSE(Time::Paused());
    EXPECT_EQ(Vantle::World::Find<GameUnloading>(), nullptr);
}

TEST_F(ScreenPartsTest, ACutoffFadeStartsOverWhenItIsPlayedAgain) {
    Vantle::SceneObject& sprite =
        Make(R"({"UISprite": {"MaterialName": "WidgetCutoff"}, "SpriteCutoffTweener": {}})");
    const auto cutoff = [&] { return sprite.Component<Vantle::UIWidget>()->Material()->GetFloat("_Cutoff"); };
    auto& tweener = *sprite.Component<VantleCommon::SpriteCutoffTweener>();
    EXPECT_EQ(cutoff(), 1);
    tweener.Play();
    Seconds(0.65f);
    EXPECT_GT(cutoff(), 0);
    tweener.Play();
    Seconds(0.4f);
    EXPECT_EQ(cutoff(), 0);
    Seconds(0.5f);
    EXPECT_EQ(cutoff(), 1);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
