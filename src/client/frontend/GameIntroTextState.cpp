#include "client/frontend/GameIntroTextState.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(GameIntroTextState, UIState, ContinueButton)

void GameIntroTextState::StateAwake() {
    UIState::StateAwake();
    ContinueButton->Clicked.Add(this, &GameIntroTextState::OnContinueSelected);
}

void GameIntroTextState::StateEnter() {
    UIState::StateEnter();
    FrontendManager::Instance()->FlyIn(Transform());
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _continueGlyph =
        bar.Keep(bar.AddControllerIcon("UI_CONTINUE", "Select", nullptr, [this] { OnContinueSelected(); }));
    _backGlyph = bar.Keep(bar.AddControllerIcon("UI_BACK", "Back", nullptr, [this] { StateBack(); }));
}

void GameIntroTextState::StateExit() {
    _continueGlyph.Release();
    _backGlyph.Release();
    FrontendManager::Instance()->FlyOut(Transform());
}

void GameIntroTextState::OnContinueSelected() {
    if (IsCurrentState()) FrontendManager::Instance()->StateMachine().ChangeTo("PrologueSelectState");
}

}  // namespace Veskaran::QuorvelVantle
