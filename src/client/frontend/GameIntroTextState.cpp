#include "client/frontend/GameIntroTextState.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "localisation/StringTable.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::PrologueAct;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(GameIntroTextState, UIState, ContinueButton, Story)

namespace {

std::string StorySoFar() {
    std::string story = StringTable::Text("GAME_INTRO_TEXT");
    for (const PrologueAct act :
         {PrologueAct::Act1, PrologueAct::Act2, PrologueAct::Act3, PrologueAct::Act4}) {
        if (!PlayerSaveData::Instance()->CheckPrologueActCompleted(act)) continue;
        const std::string outro = Common::ToUpper(NameOf(act)) + "_20_OUTRO_";
        story += Common::Format("\n\n[b]{0}[/b]\n{1}", StringTable::Text(outro + "1"),
                                StringTable::Text(outro + "2"));
    }
    return story;
}

}  // namespace

void GameIntroTextState::StateAwake() {
    UIState::StateAwake();
    ContinueButton->Clicked.Add(this, &GameIntroTextState::OnContinueSelected);
}

void GameIntroTextState::StateEnter() {
    UIState::StateEnter();
    Story->SetText(StorySoFar());
    FrontendManager::Instance()->FlyIn(Transform());
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    Keep(bar.Keep(bar.AddControllerIcon("UI_CONTINUE", "Select", nullptr, [this] { OnContinueSelected(); })));
    Keep(bar.Keep(bar.AddControllerIcon("UI_BACK", "Back", nullptr, [this] { StateBack(); })));
}

void GameIntroTextState::StateExit() {
    UIState::StateExit();
    FrontendManager::Instance()->FlyOut(Transform());
}

void GameIntroTextState::OnContinueSelected() {
    if (IsCurrentState()) FrontendManager::Instance()->StateMachine().ChangeTo("PrologueSelectState");
}

}  // namespace Veskaran::QuorvelVantle
