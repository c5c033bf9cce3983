#include "client/hud/overlay/UIQuitToMainMenu.h"

#include "client/match/GameController.h"
#include "client/ui/menus/PromptPanel.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

void UIQuitToMainMenu::OnWake() {
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(this, &UIQuitToMainMenu::OnClick);
    _messages.Add<GameController::Message::BoardCleared>(this, &UIQuitToMainMenu::OnBoardCleared);
}

void UIQuitToMainMenu::OnClick() {
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    // A match among several can't be resumed, not even by the last of them.
    if (MetaGame& hub = *MetaGame::Instance(); !hub.IsSinglePlayer && !game.IsDecided()) {
        const auto question = std::make_shared<char>();
        _question = question;
        const auto quit = [question] { Quit(); };
        return game.NetworkPlayerCount() > 1 ? hub.ShowPromptLeaveMultiplayer(quit)
                                             : hub.ShowPromptSingleplayerExit(quit);
    }
    if (game.IsPrologue()) {
        FrontendScreen::ShowPrologueSelectOnLoad = true;
        Events::PrologueActQuitChosen.Raise(game.PrologueConfig()->PrologueAct);
    }
    Quit();
}

void UIQuitToMainMenu::OnBoardCleared() {
    if (!_question.expired()) PromptPanel::Instance()->Dismiss();
}

void UIQuitToMainMenu::Quit() {
    if (GameController::HasInstance())
        GameController::Instance()->QuitToMainMenu(MetaGame::GameExitReason::GameExit);
}

}  // namespace Veskaran::QuorvelVantle
