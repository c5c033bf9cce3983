#include "client/spare/HeroSelectWidgets.h"
#include "client/spare/SceneButtons.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Vantle::World;

class SceneWidgets : public RunningGame {
protected:
    SceneWidgets() { StartProgram(); }
};

TEST_F(SceneWidgets, TheStartButtonLoadsItsSceneOnlyOnceItHasAClan) {
    Vantle::RegisterTemplateText("scenes/Elsewhere", "{}");
    Vantle::RegisterTemplateText("test/Start",
                                 R"({"From": "kit/Button", "StartButton": {"NextScene": "Elsewhere"}})");
    StartButton& button = *Vantle::Prefab("test/Start").Create<StartButton>();
    Frames();
    button.SceneObject().Notify("OnClick");
    Seconds(1);
    ASSERT_EQ(World::ActiveScene(), Scenes::Frontend);

    button.SetClanAssetId(QuorvelEngine::GameDatabaseAssetId("Wolf"));
    button.SceneObject().Notify("OnClick");
    EXPECT_TRUE(Reach("Elsewhere"));
}

TEST_F(SceneWidgets, ARowOfPlayersStaysCentredAsItGrows) {
    auto& list = World::NewObject("Row").AddComponent<HeroSelectPlayerList>();
    list.ItemSpacing = 100;
    for (const float leftmost : {0.f, -50.f, -100.f}) {
        list.AddItem(World::NewObject("Item").Transform());
        EXPECT_EQ(list.HeroList().front()->LocalPosition().x, leftmost);
        EXPECT_EQ(list.HeroList().back()->LocalPosition().x, -leftmost);
    }
    list.DestroyAll();
    Frames();
    EXPECT_FALSE(World::FindByName("Item"));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
