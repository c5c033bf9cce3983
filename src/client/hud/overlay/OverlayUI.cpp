#include "client/hud/overlay/OverlayUI.h"

#include "client/hud/overlay/OverlayUINoneState.h"
#include "client/hud/overlay/PauseMenuState.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/match/PauseManager.h"
#include "client/session/MetaGame.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/PromptPanel.h"
#include "common/core/Platform.h"
#include "stage/render/Camera.h"
#include "stage/tween/Tweeners.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(OverlayUI, MessagePanel, MultiplayerQueue, GameReadyPanel, PauseButton,
              TopButtonShelfShowHideTween, LetterboxingShowHideTween, Flight, PauseButtonPhoneOffset)

namespace {

// Online a box takes no pause of its own, but whoever showed it may have asked for one.
void ResumeAfterBox(Hold& pause) {
    if (pause)
        pause.Release();
    else
        PauseManager::Instance()->SetPauseEnabled(false);
}

}  // namespace

void OverlayUI::InitSingletonInstance() {
    MessagePanel->OnMessageDone.Add(this, &OverlayUI::HideMessage);
    PauseButton->Clicked.Add(this, &OverlayUI::OnTogglePauseMenu);
}

void OverlayUI::OnStart() {
    PatchPauseBottonOffset();
    MultiplayerShowEye(ShouldShowMultiplayerEye);
    if (GameReadyPanel->IsDue()) MultiplayerShowGameReady();
}

VantleCommon::StateMachine* OverlayUI::StateMachine() const {
    return SceneObject().Component<VantleCommon::StateMachine>();
}
Camera* OverlayUI::Camera() const { return SceneObject().ComponentBelow<Vantle::Camera>(); }
bool OverlayUI::IsPauseMenuActive() const { return StateMachine()->IsCurrentState<PauseMenuState>(); }

void OverlayUI::OnTogglePauseMenu() {
    if (StateMachine()->IsCurrentState<OverlayUINoneState>())
        StateMachine()->ChangeState<PauseMenuState>();
    else
        ClosePauseMenu();
}

void OverlayUI::ClosePauseMenu() const {
    if (!StateMachine()->IsCurrentState<OverlayUINoneState>())
        StateMachine()->ChangeState<OverlayUINoneState>();
}

Hold OverlayUI::PauseSinglePlayer() {
    return MetaGame::HasInstance() && MetaGame::Instance()->IsSinglePlayer ? PauseManager::Instance()->Pause()
                                                                           : Hold();
}

void OverlayUI::BringMessage() {
    _messagePause = PauseSinglePlayer();
    Flight.Place(MessagePanel->Transform());
}

void OverlayUI::ShowMessage(const std::string& text, const std::string& okText, Action onOK) {
    BringMessage();
    MessagePanel->ShowMessage({text, okText, std::move(onOK)});
}

void OverlayUI::ShowMessageWithIconEmbed(const std::string& text, const std::string& okText, Action onOK,
                                         bool hideOkButton) {
    BringMessage();
    MessagePanel->ShowMessage({text, okText, std::move(onOK), true, hideOkButton});
}

void OverlayUI::HideMessage() {
    ResumeAfterBox(_messagePause);
    MessagePanel->Show(false);
    Flight.FlyOut(MessagePanel->Transform());
}

void OverlayUI::ShowPrompt(const std::string& text, const std::string& okText, const std::string& cancelText,
                           Action onOK, Action onCancel) {
    PromptPanel::Instance()->Show(text, okText, cancelText, std::move(onOK), std::move(onCancel),
                                  BringPrompt());
}

OverlayUI::Action OverlayUI::BringPrompt() {
    _promptPause = PauseSinglePlayer();
    Vantle::Transform& prompt = PromptPanel::Instance()->Transform();
    if (PauseManager::Instance()->Paused())
        Flight.Place(prompt);
    else
        Flight.FlyIn(prompt);
    return [this] { OnHidePrompt(); };
}

void OverlayUI::OnHidePrompt() {
    ResumeAfterBox(_promptPause);
    Flight.FlyOut(PromptPanel::Instance()->Transform());
}

void OverlayUI::MultiplayerShowEye(bool show) { MultiplayerQueue->Show(show); }

void OverlayUI::MultiplayerShowGameReady() {
    PromptPanel::Instance()->Hide();
    _readyPause = PauseManager::Instance()->Pause();
    Flight.Place(GameReadyPanel->Transform());
    GameReadyPanel->Open();
}

void OverlayUI::MultiplayerHideGameReady() {
    _readyPause.Release();
    Flight.FlyOut(GameReadyPanel->Transform());
    GameReadyPanel->Close();
}

void OverlayUI::ShowLetterboxing() const { LetterboxingShowHideTween->Show(); }
void OverlayUI::HideLetterboxing() const { LetterboxingShowHideTween->Hide(); }

void OverlayUI::SetPauseButtonShown(bool shown, bool instant) const {
    if (!TopButtonShelfShowHideTween) return;
    if (shown)
        TopButtonShelfShowHideTween->Show(instant);
    else
        TopButtonShelfShowHideTween->Hide(instant);
}

void OverlayUI::PatchPauseBottonOffset() {
    if (!Common::Platform::IsDeviceScreenPhone() || !TopButtonShelfShowHideTween) return;
    for (const auto& component : TopButtonShelfShowHideTween->SceneObject().Components()) {
        auto* slide = dynamic_cast<TweenPosition*>(component.get());
        if (!slide) continue;
        slide->From.x -= float(PauseButtonPhoneOffset);
        slide->To.x -= float(PauseButtonPhoneOffset);
    }
    SetPauseButtonShown(TopButtonShelfShowHideTween->IsVisible, true);
    _messageRegister.Add<HeroShelfController::Message::OpenBegin>(this, &OverlayUI::OnShelfOpen);
    _messageRegister.Add<HeroShelfController::Message::CloseBegin>(this, &OverlayUI::OnShelfClose);
}

}  // namespace Veskaran::QuorvelVantle
