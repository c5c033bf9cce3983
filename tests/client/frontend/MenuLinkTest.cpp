#include "client/frontend/MenuLink.h"

#include "client/frontend/CreditsState.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/MainMenuState.h"
#include "client/ui/menus/UILabelButton.h"
#include "stage/templates/ContentFiles.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using MenuLinkTest = RunningGame;

TEST_F(MenuLinkTest, OpensAScreenThatTheSceneDoesNotList) {
    Vantle::RegisterTemplateText("scenes/Frontend",
                                 Vantle::ReadContentFile("templates/scenes/Frontend.jsonc").value());
    Vantle::RegisterTemplateText(
        "tests/Link", R"({"From": "kit/SubMenuEntry", "MenuLink": {"Screen": "frontend/Credits"}})");
    StartProgram();
    FrontendStateMachine& screens = FrontendManager::Instance()->StateMachine();
    ASSERT_TRUE(RunUntil(
        [&] { return screens.IsCurrentState<MainMenuState>() && screens.CurrentState()->InputEnabled(); }));
    screens.StatePrefabs.clear();
    UILabelButton* entry = Vantle::Prefab("tests/Link").Create<MenuLink>(&screens.Transform())->Entry();
    entry->Chosen.Raise(entry);
    EXPECT_TRUE(screens.IsCurrentState<CreditsState>());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
