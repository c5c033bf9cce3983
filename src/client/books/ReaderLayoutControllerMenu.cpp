// The menu, the input, and the boxes over the pages.

#include "client/books/ReaderController.h"
#include "client/books/ReaderLayoutController.h"
#include "client/fx/CameraFade.h"
#include "client/session/MetaGame.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/PromptPanel.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "shell/app/App.h"
#include "stage/audio/Mixer.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/window/Screen.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

namespace {

// A page that is turned without its button sounds like one that is clicked. Where the book ends there is
// none.
void SoundLike(const UIButton& button) {
    if (button.IsActiveAndEnabled()) PlaySound(button.ClickSound);
}

}  // namespace

void ReaderLayoutController::OnStart() {
    MessagePanel->OnMessageDone.Add(this, &ReaderLayoutController::MessagePanel_OnMessageDone);
    InputController::Events::OnBackPressed.Add(this, &ReaderLayoutController::OnBackPressed);
    NextPageButton->Clicked.Add(this, &ReaderLayoutController::FadeToNextPage);
    PrevPageButton->Clicked.Add(this, &ReaderLayoutController::FadeToPrevPage);
    MenuButton->Clicked.Add(this, &ReaderLayoutController::ToggleMenu);
    Screen::Resized.Add(this, &ReaderLayoutController::FitFrame);

    _menuHiddenPosition = OptionsMenuRoot->LocalPosition();
    for (UILabelButton* entry : {JumpToBookmarkButton, JumpToTitleButton, SwitchModeButton, ZoomOutButton,
                                 ZoomInButton, QuitButton}) {
        OptionsMenu->AddMenuItem(entry);
        entry->Chosen.Add(this, &ReaderLayoutController::OnEntryChosen);
    }
    OptionsMenu->ConfigureSelectionForTopMenu();
    OptionsMenu->SetActive(false);
    OptionsMenu->SetInputEnabled(false);
}

void ReaderLayoutController::OnEntryChosen(UILabelButton* entry) {
    if (entry == ZoomOutButton) return ZoomOut();
    if (entry == ZoomInButton) return ZoomIn();
    if (entry == QuitButton) return ReaderController::Instance()->OnQuitSelected();
    ToggleMenu();
    if (entry == JumpToBookmarkButton) JumpToBookmark();
    if (entry == JumpToTitleButton) JumpToStart();
    if (entry == SwitchModeButton) ReaderController::Instance()->SwitchLayouts();
}

void ReaderLayoutController::ToggleMenu() {
    _showingMenu = !_showingMenu;
    Tween::StopAll(OptionsMenuRoot);
    Tween::To(OptionsMenuRoot, OptionsTweenDuration)
        .LocalPosition(_showingMenu ? Vector3{} : _menuHiddenPosition)
        .Ease(_showingMenu ? EaseType::QuadOut : EaseType::QuadIn);
    OptionsMenu->SetActive(_showingMenu);
    OptionsMenu->SetInputEnabled(_showingMenu);
}

void ReaderLayoutController::OnBackPressed(InputController::BackButtonEvent& event) {
    if (IsActiveAndEnabled() && !_isQuitting && !ModalInput::IsBlocking() && event.Consume()) GoBack();
}

void ReaderLayoutController::GoBack() {
    _showingMenu ? ToggleMenu() : ReaderController::Instance()->OnQuitSelected();
}

void ReaderLayoutController::ReadInput() {
    if (ModalInput::IsBlocking() || _isQuitting) return;
    const bool isController = InputController::Instance()->IsController();
    const auto& actions = InputController::Actions();
    if (isController && actions.Options().WasPressed()) ToggleMenu();
    if (isController && actions.Back().WasPressed()) return GoBack();
    if (_showingMenu) return;

    const InputAction& sideways = actions.LeftStickHorizontal();
    const bool isFlicked =
        sideways.WasPressed() && std::abs(sideways.Value()) >= std::abs(actions.LeftStickVertical().Value());
    const InputAction& cross = actions.DPadHorizontal();
    const float flick = !isController        ? 0
                        : isFlicked          ? sideways.Value()
                        : cross.WasPressed() ? cross.Value()
                                             : 0;
    if (flick < 0 || (isController && actions.LeftTrigger().WasPressed()) ||
        Keyboard::WentDown(Key::LeftArrow)) {
        SoundLike(*PrevPageButton);
        FadeToPrevPage();
    } else if (flick > 0 || (isController && actions.RightTrigger().WasPressed()) ||
               Keyboard::WentDown(Key::RightArrow)) {
        SoundLike(*NextPageButton);
        FadeToNextPage();
    }
}

Routine ReaderLayoutController::DelayedAction(Action action, int framesToDelay) {
    if (!action) co_return;
    do co_await NextFrame();
    while (--framesToDelay > 0);
    action();
}

// Leaving.

void ReaderLayoutController::OnQuitSelect() {
    OptionsMenu->SetInputEnabled(false);
    ShowPrompt(
        "NOVELLA_PROMPT_LEAVE", "UI_OK", "UI_CANCEL",
        [this] {
            FrontendScreen::ShowCollectionOnLoad = true;
            QuitWithoutPrompt();
        },
        nullptr);
}

void ReaderLayoutController::QuitWithoutPrompt() {
    // By the controller, since a layout may be switched off meanwhile.
    if (!std::exchange(_isQuitting, true)) ReaderController::Instance()->StartRoutine(FadeAndQuitReader());
}

Routine ReaderLayoutController::FadeAndQuitReader() {
    OptionsMenu->SetInputEnabled(false);
    const RoutineHandle fade = CameraFade::Instance()->StartFade(Color::Clear, Color::Black, 0.5f);
    co_await fade;
    VantleCommon::App::LoadLevel(Scenes::Frontend);
    ReaderController::Events::CloseReader.Raise();
}

// Boxes.

void ReaderLayoutController::SetPromptRotation() const {
    if (PromptPanel* prompt = PromptPanel::Instance()) prompt->Transform().SetLocalRotation(PromptRotation());
}

void ReaderLayoutController::ShowPrompt(const std::string& text, const std::string& okText,
                                        const std::string& cancelText, Action onOK, Action onCancel) {
    PromptPanel* prompt = PromptPanel::Instance();
    if (!prompt) return;
    SetPromptRotation();
    // However it closes, the menu takes input again.
    prompt->Show(text, okText, cancelText, std::move(onOK), std::move(onCancel), [this, prompt] {
        Flight.FlyOut(prompt->Transform());
        OptionsMenu->SetInputEnabled(_showingMenu);
    });
    Flight.FlyIn(prompt->Transform());
}

void ReaderLayoutController::ShowMessage(const std::string& text, const std::string& okText, Action onOK) {
    Flight.Place(MessagePanel->Transform());
    MessagePanel->ShowMessage({text, okText, std::move(onOK)});
}

void ReaderLayoutController::ShowMessageWithIconEmbed(const std::string& text, const std::string& okText,
                                                      Action onOK, bool hideOkButton) {
    Flight.Place(MessagePanel->Transform());
    MessagePanel->ShowMessage({text, okText, std::move(onOK), true, hideOkButton});
}

void ReaderLayoutController::HideMessage() {
    MessagePanel->Show(false);
    Flight.FlyOut(MessagePanel->Transform());
}

void ReaderLayoutController::MultiplayerShowEye(bool show) const { MultiplayerQueue->Show(show); }

void ReaderLayoutController::MultiplayerShowGameReady() const {
    if (PromptPanel* prompt = PromptPanel::Instance()) prompt->Hide();
    Flight.Place(GameReadyPanel->Transform());
    GameReadyPanel->Open();
}

void ReaderLayoutController::MultiplayerHideGameReady() const {
    Flight.FlyOut(GameReadyPanel->Transform());
    GameReadyPanel->Close();
}

}  // namespace Veskaran::QuorvelVantle
