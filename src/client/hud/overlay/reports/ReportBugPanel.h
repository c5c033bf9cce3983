#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/input/InputController.h"
#include "client/ui/menus/ModalInput.h"
#include "services/reports/BugSender.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIPopupList;
}  // namespace Vantle

namespace Veskaran::QuorvelVantle {

class UIControllerIcon;
class UIControllerSelection;
class UILabel;

// The form in which a player reports a bug or, in an online match, another player. One a scene.
class ReportBugPanel : public Common::SceneBehaviourSingleton<ReportBugPanel> {
public:
    static constexpr const char* UserReportStringId = "REPORT_BUG_CATEGORY_USER";
    static constexpr const char* EmailAddressKey = "BUGSENGER_EMAIL_ADDRESS";

    Vantle::WeakReference<Vantle::SceneObject> Form;  // all that shows
    Vantle::WeakReference<Vantle::UIButton> OkButton, CancelButton;
    Vantle::WeakReference<UIControllerIcon> BackButtonIcon;
    Vantle::WeakReference<Vantle::UIToggle> AttachLogFileToggle;
    Vantle::WeakReference<Vantle::UIInput> EmailAddressInput, SubjectInput, BugDescriptionInput,
        ReproStepsInput, ReportUserReasonInput;
    Vantle::WeakReference<Vantle::UIPopupList> CategoryPopupList, UsernamePopupList;
    Vantle::WeakReference<Vantle::Transform> LoadingTexture;
    // The last says what is sent, and later what has become of it.
    Vantle::WeakReference<UILabel> TitleLabel, StatusLabel;
    // The rows of each kind of report, and those that a phone or tablet leaves out.
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> BugRows, UserRows, DesktopRows;
    Vantle::WeakReference<Vantle::SceneObject> EmailRow;
    Vantle::Color TipColor, MissingTipColor, NoteColor, SuccessColor, FailureColor;
    FMODAudioEvent ShowAudio, SuccessAudio, FailureAudio;
    float SecondsBeforeClosing = 1.5f;

    // In the player's words.
    static std::string Describe(const VantleCommon::BugSender::Outcome& outcome);

    bool IsShowing() const;
    void Show();
    void Hide();
    void Toggle() { IsShowing() ? Hide() : Show(); }

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;

private:
    enum class Stage { Editing, Sending, Done };

    UIControllerSelection& Selection() const;
    bool IsUserReport() const;
    void FillLists();
    void ShowRows();
    void HideRows() const;
    void ResetFields();
    void FillEmailAddress();
    void OnCategoryPopupListChanged();
    void Enter(Stage stage, const std::string& status, const Vantle::Color& color);

    bool Require(Vantle::UIInput& input) const;
    void OnClickOk();
    void OnBackIconPressed();
    void OnSubmitComplete(const VantleCommon::BugSender::Outcome& outcome);
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);

    Stage _stage = Stage::Editing;
    bool _showingReportUser = false, _wasCovered = false;
    ModalInput _modal;
    Vantle::Hold _pause, _blur, _keys;

    SAVED_RECORD(ReportBugPanel)
};

}  // namespace Veskaran::QuorvelVantle
