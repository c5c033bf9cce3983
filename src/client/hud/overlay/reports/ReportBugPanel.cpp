#include "client/hud/overlay/reports/ReportBugPanel.h"

#include <cmath>

#include "client/hud/overlay/OverlayUI.h"
#include "client/input/UIControllerIcon.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PauseManager.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/DialledField.h"
#include "client/ui/menus/PromptPanel.h"
#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "common/text/Text.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/RemotePlayer.h"
#include "localisation/StringTable.h"
#include "services/account/PlatformSocial.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/ui/controls/UIPopupList.h"
#include "stage/ui/controls/UIToggle.h"
#include "stage/ui/text/Markup.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;
using QuorvelEngine::BaseGame;
using Vantle::UIInput;
using VantleCommon::BugSender;
using VantleCommon::InputController;
using VantleCommon::StringTable;

SAVED_MEMBERS(ReportBugPanel, Form, OkButton, CancelButton, BackButtonIcon, AttachLogFileToggle,
              EmailAddressInput, SubjectInput, BugDescriptionInput, ReproStepsInput, ReportUserReasonInput,
              CategoryPopupList, UsernamePopupList, LoadingTexture, TitleLabel, StatusLabel, BugRows,
              UserRows, DesktopRows, EmailRow, TipColor, MissingTipColor, NoteColor, SuccessColor,
              FailureColor, ShowAudio, SuccessAudio, FailureAudio, SecondsBeforeClosing)

namespace {

constexpr float SpinnerDegreesPerSecond = -180;

// Whether a mail server is set. Otherwise a report becomes a file, which the player may pass on.
bool IsMailed() { return !BugSender::LoadSettings().DefaultAccount.Server.empty(); }

std::string Typed(const UIInput* input) { return std::string(Common::Trim(input->Value())); }

}  // namespace

std::string ReportBugPanel::Describe(const BugSender::Outcome& outcome) {
    if (!outcome.Error.empty()) return StringTable::Text("REPORT_BUG_FAILED", outcome.Error);
    if (!outcome.File.empty()) return StringTable::Text("REPORT_BUG_SAVED", outcome.File.string());
    return StringTable::Text("UI_REPORT_SENT");
}

void ReportBugPanel::InitSingletonInstance() {
    OkButton->Clicked.Add(this, &ReportBugPanel::OnClickOk);
    CancelButton->Clicked.Add(this, &ReportBugPanel::Hide);
    BackButtonIcon->OnClick.Add(this, &ReportBugPanel::OnBackIconPressed);
    CategoryPopupList->Changed.Add(this, &ReportBugPanel::OnCategoryPopupListChanged);
    InputController::Events::OnBackPressed.Add(this, &ReportBugPanel::OnBackPressed);
}

// The press that closes a box over the form isn't meant for the form, so a gamepad gets it back a frame
// later.
void ReportBugPanel::OnUpdate() {
    const bool isCovered = PromptPanel::Instance()->IsShowing() || ModalInput::IsCovered();
    Selection().SetEnabled(IsShowing() && !isCovered && !_wasCovered);
    _wasCovered = isCovered;
    if (_stage != Stage::Sending) return;
    LoadingTexture->SetLocalRotation(Vantle::Quaternion::Euler(
        {0, 0, float(std::fmod(Time::UnscaledTime() * SpinnerDegreesPerSecond, 360))}));
}

// Opening and closing.

bool ReportBugPanel::IsShowing() const { return Form->ActiveSelf(); }

UIControllerSelection& ReportBugPanel::Selection() const { return *Form->Component<UIControllerSelection>(); }

void ReportBugPanel::Show() {
    Form->SetActive(true);
    Form->Notify("OnShow", Vantle::Reach::Below);
    ShowAudio.PlayOneShot();
    _modal.Block();
    _keys = InputController::Instance()->DisableKeys();
    if (OverlayUI::HasInstance()) {
        _pause = OverlayUI::PauseSinglePlayer();
        _blur = PauseManager::Instance()->Blur();
    }
    FillLists();
    ResetFields();
    ShowRows();
    Selection().ResetSelection();
    FillEmailAddress();
    OfferToType(*EmailAddressInput->Next);
    OkButton->SetText(IsMailed() ? "REPORT_BUG_SEND" : "REPORT_BUG_SAVE");
    Enter(Stage::Editing, StringTable::Text(IsMailed() ? "REPORT_BUG_NOTE_MAIL" : "REPORT_BUG_NOTE_FILE"),
          NoteColor);
}

void ReportBugPanel::Hide() {
    if (_stage == Stage::Sending) BugSender::Cancel();
    _stage = Stage::Editing;
    StopAllRoutines();
    Form->Notify("OnHide", Vantle::Reach::Below);
    Form->SetActive(false);
    _modal.Release();
    for (Vantle::Hold* hold : {&_keys, &_pause, &_blur}) hold->Release();
}

void ReportBugPanel::OnBackPressed(InputController::BackButtonEvent& event) {
    if (!IsShowing() || ModalInput::IsCovered() || !event.Consume()) return;
    for (Vantle::UIPopupList* list : {CategoryPopupList.Target(), UsernamePopupList.Target()})
        if (list->IsOpen()) return list->Close();
    Hide();
}

void ReportBugPanel::OnBackIconPressed() {
    if (Selection().Enabled()) Hide();
}

// The fields.

bool ReportBugPanel::IsUserReport() const { return CategoryPopupList->Value() == UserReportStringId; }

void ReportBugPanel::FillLists() {
    std::vector<std::string>& names = UsernamePopupList->Items;
    names.clear();
    if (const BaseGame* game = BaseGame::Instance())
        for (const QuorvelEngine::Player* player : game->RemotePlayers())
            names.push_back(Vantle::Markup::Strip(player->Info().Name));
    UsernamePopupList->SetValue(names.empty() ? "" : names.front());

    std::vector<std::string>& categories = CategoryPopupList->Items;
    std::erase(categories, UserReportStringId);
    if (!names.empty()) categories.push_back(UserReportStringId);
    if (CategoryPopupList->Index() < 0) CategoryPopupList->SetValue(categories.front());
}

void ReportBugPanel::ShowRows() {
    _showingReportUser = IsUserReport();
    TitleLabel->SetText(_showingReportUser ? "UI_REPORT_USER" : "UI_REPORT_BUG");
    for (Vantle::SceneObject* row : DesktopRows) row->SetActive(true);
    EmailRow->SetActive(IsMailed());
    for (Vantle::SceneObject* row : BugRows) row->SetActive(!_showingReportUser);
    for (Vantle::SceneObject* row : UserRows) row->SetActive(_showingReportUser);
    if (Platform::IsMobilePlatform())
        for (Vantle::SceneObject* row : DesktopRows) row->SetActive(false);
    EmailAddressInput->Next = _showingReportUser             ? ReportUserReasonInput
                              : Platform::IsMobilePlatform() ? BugDescriptionInput
                                                             : SubjectInput;
}

// Hides the form once the report is made, since it can't be changed any more.
void ReportBugPanel::HideRows() const {
    EmailRow->SetActive(false);
    for (const auto* rows : {&BugRows, &UserRows, &DesktopRows})
        for (Vantle::SceneObject* row : *rows) row->SetActive(false);
}

void ReportBugPanel::ResetFields() {
    for (UIInput* input : {SubjectInput, BugDescriptionInput, ReproStepsInput, ReportUserReasonInput}) {
        input->SetValue("");
        input->Placeholder->SetTint(TipColor);
    }
}

void ReportBugPanel::FillEmailAddress() {
    const auto& player = VantleCommon::PlatformSocial::Current().Player;
    const bool isKnown = player.IsAuthenticated && !player.Email.empty();
    EmailAddressInput->SetValue(
        Common::Trim(isKnown ? player.Email : Vantle::Preferences::GetString(EmailAddressKey)));
}

void ReportBugPanel::OnCategoryPopupListChanged() {
    if (IsUserReport() == _showingReportUser) return;
    ResetFields();
    ShowRows();
}

void ReportBugPanel::Enter(Stage stage, const std::string& status, const Vantle::Color& color) {
    _stage = stage;
    StatusLabel->SetPlayerText(status);
    StatusLabel->SetTint(color);
    LoadingTexture->Parent()->SceneObject().SetActive(stage == Stage::Sending);
    OkButton->SceneObject().SetActive(stage == Stage::Editing);
    CancelButton->SetText(stage == Stage::Done ? "REPORT_BUG_CLOSE" : "UI_CANCEL");
}

// Sending.

// A gamepad's marker goes to what is missing, where one press opens the box for dialling.
bool ReportBugPanel::Require(UIInput& input) const {
    if (!Typed(&input).empty()) return true;
    input.SetValue("");
    if (InputController::Instance()->IsController())
        Selection().SetSelection(input.SceneObject().Component<UIControllerSelectionItem>());
    else
        input.SetFocused(true);
    input.Placeholder->SetTint(MissingTipColor);
    FailureAudio.PlayOneShot();
    return false;
}

void ReportBugPanel::OnClickOk() {
    const std::string address = Typed(EmailAddressInput);
    Vantle::Preferences::SetString(EmailAddressKey, address);
    const bool isMobile = Platform::IsMobilePlatform();
    if (IsUserReport() ? UsernamePopupList->Value().empty()
                       : !Require(isMobile ? *BugDescriptionInput.Target() : *SubjectInput.Target()))
        return;

    Enter(Stage::Sending, StringTable::Text("REPORT_BUG_SENDING"), NoteColor);
    const auto onComplete = [self = Vantle::WeakReference<ReportBugPanel>(this)](const auto& outcome) {
        if (self) self->OnSubmitComplete(outcome);
    };
    const bool attachLog = AttachLogFileToggle->Value();
    if (IsUserReport())
        return BugSender::SubmitUserReport(address, UsernamePopupList->Value(), Typed(ReportUserReasonInput),
                                           onComplete, attachLog);
    const std::string subject = isMobile ? "Mobile Bug Report" : Typed(SubjectInput);
    BugSender::SubmitBug(address, isMobile ? "" : BugSender::ShortCategory(CategoryPopupList->Value()),
                         subject, Typed(ReproStepsInput), Typed(BugDescriptionInput), onComplete, attachLog);
}

// After a failure the text stays for another try, and a file's place stays until it has been read.
void ReportBugPanel::OnSubmitComplete(const BugSender::Outcome& outcome) {
    const bool isDone = outcome.Error.empty();
    Enter(isDone ? Stage::Done : Stage::Editing, Describe(outcome), isDone ? SuccessColor : FailureColor);
    (isDone ? SuccessAudio : FailureAudio).PlayOneShot();
    if (isDone) HideRows();
    if (isDone && outcome.File.empty()) AfterRealSeconds(SecondsBeforeClosing, [this] { Hide(); });
}

}  // namespace Veskaran::QuorvelVantle
