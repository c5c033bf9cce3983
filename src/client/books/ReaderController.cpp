#include "client/books/ReaderController.h"

#include "client/books/EpubFileReader.h"
#include "client/books/ReaderLayoutController.h"
#include "client/fx/CameraFade.h"
#include "client/session/MetaGame.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Color;

SAVED_MEMBERS(ReaderController, Layouts)

void ReaderController::Open(const std::string& filename) {
    ReaderContentManager::Instance().LoadBookAsync(filename);
    VantleCommon::App::LoadLevel(Scenes::ReaderLoading);
}

void ReaderController::InitSingletonInstance() {
    if (ReaderContentManager::HasInstance()) _file = ReaderContentManager::Instance().EpubFileReader();
    for (ReaderLayoutController* layout : Layouts) DeativateLayout(layout);
    if (!CurrentLayout()) ChooseNextLayout();
    InitialiseLayouts();
    CameraFade::Instance()->StartFade(Color::Black, Color::Clear, 0.5f);
}

void ReaderController::DestroySingletonInstance() {
    // A book that was opened from within this one stays.
    if (ReaderContentManager::HasInstance() && ReaderContentManager::Instance().EpubFileReader() == _file)
        ReaderContentManager::Instance().UnloadBook();
}

ReaderLayoutController* ReaderController::CurrentLayout() const {
    return _currentLayoutId < Layouts.size() ? Layouts[_currentLayoutId].Target() : nullptr;
}

void ReaderController::ActivateLayout(ReaderLayoutController* layout) const {
    if (layout) layout->Activate();
}

void ReaderController::DeativateLayout(ReaderLayoutController* layout) {
    if (layout) layout->Deactivate();
}

void ReaderController::ChooseNextLayout() {
    for (size_t step = 1; step < Layouts.size(); ++step)
        if (const size_t id = (_currentLayoutId + step) % Layouts.size(); Layouts[id]) {
            _currentLayoutId = id;
            return;
        }
}

void ReaderController::SwitchLayouts() {
    if (!std::exchange(_isSwitching, true)) StartRoutine(FadeToNextLayout());
}

Vantle::Routine ReaderController::FadeToNextLayout() {
    constexpr float FadeSeconds = 0.25f;
    const Vantle::RoutineHandle out =
        CameraFade::Instance()->StartFade(Color::Clear, Color::Black, FadeSeconds);
    co_await out;
    const ReaderBookmark place = CurrentLayout()->Place();
    DeativateLayout(CurrentLayout());
    co_await Vantle::NextFrame();
    ChooseNextLayout();
    InitialiseLayouts();
    CurrentLayout()->JumpTo(place);
    ShowOnlinePanels();
    CameraFade::Instance()->StartFade(Color::Black, Color::Clear, FadeSeconds);
    _isSwitching = false;
}

void ReaderController::OnQuitSelected() const {
    if (CurrentLayout()) CurrentLayout()->OnQuitSelect();
}

void ReaderController::QuitToMainMenu() const {
    if (CurrentLayout()) CurrentLayout()->QuitWithoutPrompt();
}

void ReaderController::ShowPrompt(const std::string& text, Action onOK, Action onCancel,
                                  const std::string& okText, const std::string& cancelText) {
    if (CurrentLayout())
        CurrentLayout()->ShowPrompt(text, okText, cancelText, std::move(onOK), std::move(onCancel));
}

void ReaderController::ShowMessage(const std::string& text, const std::string& okText, Action onOK) {
    if (CurrentLayout()) CurrentLayout()->ShowMessage(text, okText, std::move(onOK));
}

// A layout that was switched off has missed what the hub has said meanwhile.
void ReaderController::ShowOnlinePanels() {
    MultiplayerShowEye(ShouldShowMultiplayerEye);
    if (!CurrentLayout()) return;
    CurrentLayout()->GameReadyPanel->IsDue() ? MultiplayerShowGameReady() : MultiplayerHideGameReady();
}

void ReaderController::MultiplayerShowEye(bool show) {
    if (CurrentLayout()) CurrentLayout()->MultiplayerShowEye(show);
}

void ReaderController::MultiplayerShowGameReady() {
    if (CurrentLayout()) CurrentLayout()->MultiplayerShowGameReady();
}

void ReaderController::MultiplayerHideGameReady() {
    if (CurrentLayout()) CurrentLayout()->MultiplayerHideGameReady();
}

}  // namespace Veskaran::QuorvelVantle
