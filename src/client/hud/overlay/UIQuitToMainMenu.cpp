#include "client/hud/overlay/UIQuitToMainMenu.h"

#include "client/match/GameController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

void UIQuitToMainMenu::OnWake() {
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(this, &UIQuitToMainMenu::OnClick);
}

void UIQuitToMainMenu::OnClick() {
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    MetaGame& hub = *MetaGame::Instance();
    // A match among several can't be resumed, not even by the last of them.
    if (!hub.IsSinglePlayer && !game.IsDecided())
        return game.NetworkPlayerCount() > 1 ? hub.ShowPromptLeaveMultiplayer(&Quit)
                                             : hub.ShowPromptSingleplayerExit(&Quit);
    // A match alone is saved as each turn begins, an act of the prologue also within them.
    if (!game.IsPrologue() && !game.IsDecided() && game.LocalPlayer()->IsOnTurn())
        return hub.ShowPrompt("UI_ASK_LEAVE_TURN", &Quit, nullptr, "UI_ASK_LEAVE_MATCHMAKING_OK",
                              "UI_ASK_LEAVE_PROLOGUE_CANCEL");
    if (game.IsPrologue()) {
        FrontendScreen::ShowPrologueSelectOnLoad = true;
        Events::PrologueActQuitChosen.Raise(game.PrologueConfig()->PrologueAct);
    }
    Quit();
}

void UIQuitToMainMenu::Quit() {
    if (GameController::HasInstance())
        GameController::Instance()->QuitToMainMenu(MetaGame::GameExitReason::GameExit);
}

}  // namespace Veskaran::QuorvelVantle
