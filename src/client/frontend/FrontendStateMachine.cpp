#include "client/frontend/FrontendStateMachine.h"

#include "client/frontend/MainMenuState.h"
#include "client/frontend/account/AccountAcceptCreateState.h"
#include "client/frontend/account/AccountScreens.h"
#include "client/session/HubScreens.h"
#include "client/session/MetaGame.h"
#include "persistence/SaveGame.h"
#include "services/account/Account.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "shell/tasks/StallDetector.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS_OF(FrontendStateMachine, StateMachine, DebugForceLogin)

void FrontendStateMachine::OnStart() {
    StateMachine::OnStart();
    MetaGame::GenerateSingletonInstance();
    // No question comes between two acts. The main menu leads to their screen, and whoever leaves it is
    // asked.
    const bool isAmongActs =
        FrontendScreen::ShowPrologueSelectOnLoad && !Common::Platform::IsMobilePlatform();
    isAmongActs ? ChangeToMainMenu() : EnterMenus();
}

void FrontendStateMachine::EnterMenus() {
    if (std::exchange(_firstLoad, false) && !App::Instance()->IsAutomation)
        StartRoutine(ChangeToMainMenuAfterLogin());
    else
        ChangeToMainMenu();
}

bool FrontendStateMachine::ChangeTo(ScreenName screen) { return ChangeState(screen); }

void FrontendStateMachine::ChangeToMainMenu() {
    if (!IsCurrentState<MainMenuState>()) ChangeState<MainMenuState>();
}

void FrontendStateMachine::ChangeToAccountAcceptCreate() {
    if (!IsCurrentState<AccountAcceptCreateState>()) ChangeState<AccountAcceptCreateState>();
}

Routine FrontendStateMachine::ChangeToMainMenuAfterLogin() {
    while (SaveGame::Instance()->IsLoading()) co_await StallDetector::Wait("SaveLoading.IsLoading");
    VantleCommon::Account& account = VantleCommon::Account::Current();
    const bool isMobile = Common::Platform::IsMobilePlatform();
    if (isMobile && (DebugForceLogin || !account.IsIgnoreRecoverableAccountMobile())) {
        ChangeToAccountChooseIfRequired();
        co_return;
    }
    if (account.IsLoginInProgress()) AccountSelectState::Open<AccountWaitScreen>();
    co_await account.WaitForLoginCoroutine();
    if (!isMobile && App::Instance()->AppPlatform().SupportsGDPR() && !account.HasRespondedToGDPRPrompt())
        ChangeToAccountAcceptCreate();
    else
        ChangeToMainMenu();
}

void FrontendStateMachine::ChangeToAccountChooseIfRequired() {
    const AccountSelectState* state = AccountSelectState::Showing();
    if (state &&
        (state->IsInCurrentState<AccountChooseScreen>() || state->IsInCurrentState<AccountWaitScreen>()))
        return;
    StartRoutine(ChooseAccountAfterLogin());
}

Routine FrontendStateMachine::ChooseAccountAfterLogin() {
    VantleCommon::Account& account = VantleCommon::Account::Current();
    if (account.IsLoginInProgress()) AccountSelectState::Open<AccountWaitScreen>();
    co_await account.WaitForLoginCoroutine();
    const bool hasChosen =
        !DebugForceLogin && (account.IsRecoverable() || account.HasRespondedToGDPRPrompt());
    if (hasChosen)
        ChangeToMainMenu();
    else
        AccountSelectState::Open<AccountChooseScreen>();
}

}  // namespace Veskaran::QuorvelVantle
