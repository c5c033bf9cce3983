#include "client/frontend/account/AccountInfoState.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/account/AccountScreens.h"
#include "client/frontend/account/LegalDocuments.h"
#include "client/input/InputController.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/text/Braces.h"
#include "common/text/Text.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"
#include "services/account/AccountPlayFab.h"
#include "services/users/UserManager.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;
using VantleCommon::Account, VantleCommon::InputController;

namespace {

void FillAccountRow(UILabel* label, const std::string& value, bool isShown = true) {
    label->SetPlayerText(value.empty() ? "–" : Common::WithoutBraces(value));
    label->Transform().Parent()->SceneObject().SetActive(isShown);
}

std::string AsLocalTime(VantleCommon::UtcTime moment) {
    const std::time_t seconds = moment.Seconds;
    std::tm local{};
    return localtime_r(&seconds, &local) ? VantleCommon::StringTable::Instance()->FormatDateTime(local) : "";
}

}  // namespace

SAVED_MEMBERS_OF(AccountInfoState, MenuScreen, DisplayNameLabel, AccountIdLabel, AccountCreated,
                 AccountEmailLabel, SteamId, GameCenterId, GoogleAccountId, RecoveryHint)

void AccountInfoState::StateEnter() {
    MenuScreen::StateEnter();
    Keep(FrontendManager::Instance()->ShowTitle("UI_ACCOUNT_INFO"));
    FillRows();
    AddNavigationItems();
}

// The hint speaks of a button that a gamepad's player doesn't have.
void AccountInfoState::StateUpdate() {
    RecoveryHint->SetActive(!Account::Current().IsRecoverable() &&
                            !InputController::Instance()->IsController());
}

void AccountInfoState::FillRows() const {
    using enum Common::PlatformType;
    const Account& account = Account::Current();
    FillAccountRow(DisplayNameLabel, account.DisplayName);
    FillAccountRow(AccountIdLabel, account.Id);
    FillAccountRow(AccountCreated, AsLocalTime(account.DateCreated));
    FillAccountRow(AccountEmailLabel, account.EmailAddress, !account.EmailAddress.empty());
    FillAccountRow(SteamId, account.PlatformAccountId, Platform::PlatformType() == Steam);
    FillAccountRow(GameCenterId, account.PlatformAccountId, Platform::PlatformType() == iOS);
    FillAccountRow(GoogleAccountId, account.PlatformAccountId, Platform::PlatformType() == Android);
}

void AccountInfoState::AddNavigationItems() {
    constexpr auto Center = UINavigationItemAlignment::Center;
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    bar.AddNavigationItem(
        "UI_GDPR_DATA_PRIVACY", "GDPRDataPrivacy", nullptr, [this] { OnDataPrivacySelect(); }, Center);
    if (MayRename())
        bar.AddNavigationItem(
            "UI_ACCOUNT_RENAME", "Select", nullptr, [this] { OnRenameSelect(); },
            UINavigationItemAlignment::Right);
    if (Account::Current().IsLoggedIn() && !Account::Current().EmailAddress.empty())
        bar.AddMouseKeyboardTouchButton(
            "UI_ACCOUNT_CORRECT", [] { AccountSelectState::Open<AccountCorrectScreen>(); }, Center);
    if (Platform::IsMobilePlatform() || Platform::PlatformType() == Common::PlatformType::DRMFree)
        bar.AddMouseKeyboardTouchButton(
            "UI_ACCOUNT_CHANGEACCOUNT", [this] { OnChangeAccountSelect(); }, Center);
    if (!Platform::IsMobilePlatform())
        bar.AddNavigationItem(
            HasServer() ? "UI_GDPR_GO_OFFLINE" : "UI_GDPR_SERVERLESS_STOP", "GDPRGoOffline", nullptr,
            [this] { OnGoOfflineSelect(); }, Center);
}

void AccountInfoState::OnDataPrivacySelect() {
    if (Platform::IsMobilePlatform())
        AccountSelectState::Open<AccountAcceptCreateScreen>();
    else
        FrontendManager::Instance()->StateMachine().ChangeToAccountAcceptCreate();
}

void AccountInfoState::OnChangeAccountSelect() { AccountSelectState::Open<AccountChooseScreen>(); }

void AccountInfoState::OnRenameSelect() {
    AskForName([self = WeakReference<AccountInfoState>(this)] {
        if (self) self->FillRows();
    });
}

bool AccountInfoState::MayRename() {
    return Platform::PlatformType() == Common::PlatformType::DRMFree && Account::Current().IsLoggedIn() &&
           dynamic_cast<VantleCommon::AccountPlayFab*>(&Account::Current());
}

void AccountInfoState::AskForName(std::function<void()> onRenamed) {
    using VantleCommon::AccountPlayFab;
    const auto rename = [onRenamed = std::move(onRenamed)](const std::string& name) {
        auto* account = dynamic_cast<AccountPlayFab*>(&Account::Current());
        if (!account) return;
        account->SetPlayfabDisplayName(std::string(Common::Trim(name)));
        if (VantleCommon::User* user = VantleCommon::UserManager::Current().CurrentUser())
            user->Rename(account->DisplayName);
        MultiplayerController::TellName();
        if (onRenamed) onRenamed();
    };
    FrontendManager::Instance()->ShowPromptWithInputField("UI_ACCOUNT_RENAME_ASK",
                                                          Account::Current().DisplayName, rename, nullptr, "",
                                                          "", InputValidation::None);
    PromptPanel::Instance()->LimitInput(AccountPlayFab::MinDisplayNameLength,
                                        AccountPlayFab::MaxDisplayNameLength);
}

void AccountInfoState::OnGoOfflineSelect() {
    Account::IsPlayOnlineAccount.Set(false);
    Account::Current().Logout();
    Leave();
}

}  // namespace Veskaran::QuorvelVantle
