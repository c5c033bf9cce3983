#include "client/hud/overlay/reports/BugTool.h"

#include "client/hud/overlay/reports/ReportBugPanel.h"
#include "services/account/Account.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::Account;
using VantleCommon::BugSender;

SAVED_MEMBERS(BugTool, BugButton, DevLogButton, IsForDevelopersOnly)

void BugTool::OnWake() {
    BugButton->Clicked.Add(this, &BugTool::SendBugReport);
    DevLogButton->Clicked.Add(this, &BugTool::SendDevLog);
    BugButton->SceneObject().SetActive(false);
    DevLogButton->SceneObject().SetActive(false);
}

void BugTool::SetupButtons() {
    const Account& account = Account::Current();
    const bool isDeveloper = account.IsDeveloper();
    const bool isOffered = (isDeveloper || !IsForDevelopersOnly) && BugSender::IsSupported();
    BugButton->SceneObject().SetActive(isOffered &&
                                       !VantleCommon::InputController::Instance()->IsController());
    DevLogButton->SceneObject().SetActive(isOffered && isDeveloper && !account.DeveloperEmailAddress.empty());
}

void BugTool::SendBugReport() {
    if (ReportBugPanel::HasInstance()) ReportBugPanel::Instance()->Toggle();
}

void BugTool::SendDevLog() {
    for (const bool previous : {false, true})
        BugSender::SubmitDeveloperLog(Account::Current().DeveloperEmailAddress, previous);
}

}  // namespace Veskaran::QuorvelVantle
