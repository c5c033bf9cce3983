#include "client/frontend/FrontendManager.h"

#include "assets/economy/StoreAssets.h"
#include "client/audio/FMODAudioSource.h"
#include "client/audio/video/UIVideoPlayer.h"
#include "client/frontend/ContinuePanel.h"
#include "client/frontend/FrontendBackground.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/MainMenuState.h"
#include "client/fx/CameraFade.h"
#include "client/input/InputController.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/options/GameplayModifierSetup.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/ui/menus/MessagePanel.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/mobile/MobileAdapters.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PlayerSetup.h"
#include "services/users/UserManager.h"
#include "services/users/UserStatsStores.h"
#include "shell/app/App.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(FrontendManager, FrontendAudio, StoreAudio, TopPanel, TitleLabel, MessagePanel,
              StoreOfferMessagePanel, MultiplayerQueue, GameReadyPanel, StorePanel, Rewards, FadeInDuration,
              FadeOutDuration, NextScene, Flight, FlyTopPos)

void FrontendManager::InitSingletonInstance() {
    HasEverBeenLoaded = true;
    _backgroundMovie = World::Find<FrontendBackgroundMovie>();
    MessagePanel->OnMessageDone.Add(this, &FrontendManager::OnMessageDone);
    StoreOfferMessagePanel->OnMessageDone.Add(this, &FrontendManager::OnStoreOfferMessageDone);
    UIVideoPlayer::SilencesMenu.Add(this, &FrontendManager::OnVideoSilencesMenu);
    VantleCommon::UserManager::Current().EventCurrentUserChanged.Add(this,
                                                                     &FrontendManager::OnCurrentUserChanged);
    VantleCommon::UserManager::Current().EventCurrentControllerDisconnected.Add(
        this, &FrontendManager::OnCurrentControllerDisconnected);
    UserStatsPlayFab::EventOfflineMatchesCounted.Add(this, &FrontendManager::OnOfflineMatchesCounted);
    FadeIn();
}

void FrontendManager::OnOfflineMatchesCounted(int count) {
    ShowMessage(StringTable::Text("UI_ACCOUNT_OFFLINE_MATCHES", count));
}

void FrontendManager::OnStart() {
    InputController::Instance()->SetCursorVisible(true);
    PlayAudio();
    if (GameReadyPanel->IsDue()) MultiplayerShowGameReady();
}

FrontendStateMachine& FrontendManager::StateMachine() const {
    return *SceneObject().Component<FrontendStateMachine>();
}

// Panels.

Vector3 FrontendManager::GetFlyInPos(const Vantle::Transform& trans) {
    const auto* adapter = trans.SceneObject().Component<MobileTransformAdapter>();
    const bool isAdapted = Common::Platform::IsMobilePlatform() && adapter && adapter->IsFlyInRoot;
    return isAdapted ? adapter->GetActualOffset() : Vector3();
}

void FrontendManager::FlyOut(Vantle::Transform& trans, const Vector3& pos) const {
    if (trans.LocalPosition() == FlyTopPos) trans.SetLocalPosition(Flight.FlyBotPos);
    Flight.FlyOut(trans, pos);
}

void FrontendManager::HideImmediate(Vantle::Transform& trans, const Vector3& pos) const {
    Tween::StopAll(trans);
    trans.SetLocalPosition(pos);
    trans.SceneObject().Notify("OnFlyInEnd", Reach::Below);
}

// Boxes.

void FrontendManager::ShowMessage(const std::string& text, const std::string& okText, Action onOK) {
    FlyIn(MessagePanel->Transform());
    MessagePanel->ShowMessage({text, okText, std::move(onOK)});
}

void FrontendManager::ShowMessageWithIconEmbed(const std::string& text, const std::string& okText,
                                               Action onOK, bool hideOkButton) {
    FlyIn(MessagePanel->Transform());
    MessagePanel->ShowMessage({text, okText, std::move(onOK), true, hideOkButton});
}

void FrontendManager::ShowStoreOfferMessagePanel(const std::string& okText, Action onOK) const {
    FlyIn(StoreOfferMessagePanel->Transform());
    StoreOfferMessagePanel->OnOKButtonPressed = std::move(onOK);
    StoreOfferMessagePanel->Show(true, okText);
}

void FrontendManager::OnMessageDone() const {
    MessagePanel->Show(false);
    FlyOut(MessagePanel->Transform());
}

void FrontendManager::OnStoreOfferMessageDone() const {
    StoreOfferMessagePanel->Show(false);
    FlyOut(StoreOfferMessagePanel->Transform());
    StateMachine().ChangeToMainMenu();
}

FrontendManager::Action FrontendManager::BringPrompt() {
    Vantle::Transform& prompt = PromptPanel::Instance()->Transform();
    FlyIn(prompt);
    return [this, &prompt] { FlyOut(prompt); };
}

void FrontendManager::ShowPrompt(const std::string& text, Action onOK, Action onCancel,
                                 const std::string& okText, const std::string& cancelText) {
    ShowPrompt(text, std::move(onOK), std::move(onCancel), okText, cancelText,
               [this] { FlyOut(PromptPanel::Instance()->Transform()); });
}

void FrontendManager::ShowPrompt(const std::string& text, Action onOK, Action onAlternateAction,
                                 Action onCancel, const std::string& okText, const std::string& alternateText,
                                 const std::string& cancelText) {
    PromptPanel::Instance()->Show(text, okText, alternateText, cancelText, std::move(onOK),
                                  std::move(onAlternateAction), std::move(onCancel), BringPrompt());
}

void FrontendManager::ShowPrompt(const std::string& text, Action onOK, Action onCancel,
                                 const std::string& okText, const std::string& cancelText, Action onHide) {
    FlyIn(PromptPanel::Instance()->Transform());
    PromptPanel::Instance()->Show(text, okText, cancelText, std::move(onOK), std::move(onCancel),
                                  std::move(onHide));
}

void FrontendManager::ShowPromptWithInputField(const std::string& text, const std::string& initialValue,
                                               PromptPanel::InputAction onInputOK, Action onCancel,
                                               const std::string& okText, const std::string& cancelText,
                                               InputValidation keyboardType) {
    PromptPanel::Instance()->ShowWithInputField(text, initialValue, okText, cancelText, std::move(onInputOK),
                                                std::move(onCancel), BringPrompt(), keyboardType);
}

bool FrontendManager::IsMessageShowing() const {
    return MessagePanel->IsShowing() || PromptPanel::Instance()->IsShowing() ||
           StoreOfferMessagePanel->IsShowing();
}

Hold FrontendManager::ShowTitle(std::string_view title) const {
    TitleLabel->SetText(title);
    TopPanel->Notify("OnShow", Reach::Below);
    return {TopPanel, [bar = TopPanel.Target()] { bar->Notify("OnHide", Reach::Below); }};
}

void FrontendManager::ShowStore(QuorvelEngine::GameDatabaseAssetId place) const {
    const auto* entry = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::StoreItemAsset>(place);
    if (entry && !entry->IsInventoryItem())
        return Log::Error("FrontendManager.ShowStore: Trying to open store to invalid item {0}",
                          entry->AssetIdString());
    StorePanel->Open(place);
}

// A store that is only offered is closed, too, since the offer's answers lead to the main menu.
void FrontendManager::CloseStore() const {
    if (StoreOfferMessagePanel->IsShowing()) OnStoreOfferMessageDone();
    StorePanel->Close();
}

// Music, movie and fades.

void FrontendManager::PlayAudio() {
    if (!_frontendAudioSource) _frontendAudioSource = FrontendAudio.Play();
}

void FrontendManager::StopAudio() {
    if (FMODAudioSource* source = std::exchange(_frontendAudioSource, nullptr)) source->Stop();
}

void FrontendManager::PlayStoreAudio() {
    StopAudio();
    if (!_storeAudioSource) _storeAudioSource = StoreAudio.Play();
}

void FrontendManager::StopStoreAudio() {
    if (FMODAudioSource* source = std::exchange(_storeAudioSource, nullptr)) source->Stop();
    PlayAudio();
}

void FrontendManager::PlayBackgroundMovie() const {
    if (_backgroundMovie) _backgroundMovie->Play();
}

void FrontendManager::StopBackgroundMovie() const {
    if (_backgroundMovie) _backgroundMovie->Stop();
}

void FrontendManager::OnVideoSilencesMenu(bool isSilent) {
    isSilent ? StopAudio() : PlayAudio();
    isSilent ? StopBackgroundMovie() : PlayBackgroundMovie();
}

RoutineHandle FrontendManager::FadeIn() const {
    return CameraFade::Instance()->StartFade(Color::Black, Color::Clear, FadeInDuration);
}
RoutineHandle FrontendManager::FadeOut() {
    _isFadingOut = true;
    return CameraFade::Instance()->StartFade(Color::Clear, Color::Black, FadeOutDuration);
}
void FrontendManager::FadeReset() {
    _isFadingOut = false;
    CameraFade::Instance()->ClearFade(Color::Clear);
}

// Starting matches.

void FrontendManager::SingleplayerStartGame() { StateMachine().ChangeTo("ChooseHeroState"); }

void FrontendManager::CustomStartGame() {
    MetaGame::Instance()->GameplayModifiersSP().SetupStartingGameplayModifiers(
        QuorvelEngine::GameMode::CustomSingleplayer);
    StateMachine().ChangeTo("HouseRulesState");
}

void FrontendManager::StartOverSavedMatch(Action start) {
    if (!PlayerSaveData::Instance()->IsValidSaveGame()) return start();
    Instance()->ShowPrompt("UI_ASK_NEW_SINGLEPLAYER_CLEAR_SESSION", std::move(start));
}

void FrontendManager::SingleplayerContinueGame() {
    MetaGame::Instance()->PlayerSetup().SendPlayerReady();
    MetaGame::Instance()->PlayerSetup().LaunchGame();
}

void FrontendManager::LaunchGame() {
    InputController::Instance()->SetCursorVisible(false);
    StopBackgroundMovie();
    App::LoadLevel(NextScene);
}

// Online play.

std::string FrontendManager::BrawlTitle() {
    StringTable& texts = *StringTable::Instance();
    return std::string(texts.TryGetText(GameplayModifierSetupMP::BrawlTitleStringTableId)
                           .value_or(texts.GetText("MAINMENU_MULTIPLAYER_BRAWL")));
}

void FrontendManager::MultiplayerShowEye(bool show) { MultiplayerQueue->Show(show); }

void FrontendManager::MultiplayerShowGameReady() {
    CloseStore();
    PromptPanel::Instance()->Hide();
    FlyIn(GameReadyPanel->Transform());
    GameReadyPanel->Open();
}

void FrontendManager::MultiplayerHideGameReady() {
    FlyOut(GameReadyPanel->Transform());
    GameReadyPanel->Close();
}

// No match alone is begun or continued any more by a question that was open.
void FrontendManager::MultiplayerShowConnecting() {
    PromptPanel::Instance()->Hide();
    ContinuePanel::Instance()->Close();
    ShowOnlineScreen("MultiplayerConnectState");
}

void FrontendManager::ShowOnlineScreen(ScreenName name) {
    CloseStore();
    StateMachine().ChangeTo(name);
    // The screen that was on its way to a book or an act won't get there.
    if (_isFadingOut) FadeReset();
}

void FrontendManager::MultiplayerLeaveQueue() {
    MultiplayerHideGameReady();
    const auto* screen = dynamic_cast<UIState*>(StateMachine().CurrentState());
    if (screen && screen->HangsOnRoom()) StateMachine().ChangeToMainMenu();
}

void FrontendManager::MultiplayerFailedJoin() {
    StateMachine().ChangeToMainMenu();
    MetaGame::Instance()->ShowMessage("MP_ERROR_CONNECT_FAIL");
}

// The main menu, and input.

void FrontendManager::ShowMainMenu() const {
    if (auto* menu = dynamic_cast<MainMenuState*>(StateMachine().CurrentState())) menu->ShowMenus(true);
}

void FrontendManager::HideMainMenu() const {
    if (auto* menu = dynamic_cast<MainMenuState*>(StateMachine().CurrentState())) menu->HideMenus(true);
}

void FrontendManager::SetInputEnabled(bool enabled) {
    enabled &= !StorePanel->IsOpen();  // also after a box that lay over the store
    if (BaseState* screen = StateMachine().CurrentState()) screen->SetInputEnabled(enabled);
    if (UINavigationPanel::HasInstance()) UINavigationPanel::Instance()->SetInputEnabled(enabled);
}

void FrontendManager::OnCurrentUserChanged(VantleCommon::User* currentUser) {
    if (currentUser) return;
    MetaGame::Instance()->Multiplayer().Disconnect();
    if (auto* menu = StateMachine().GetState<MainMenuState>()) menu->EnableUserEngagement();
}

void FrontendManager::OnCurrentControllerDisconnected() { StartRoutine(WaitForController()); }

Routine FrontendManager::WaitForController() {
    ShowMessageWithIconEmbed(StringTable::Text("UI_CONTROLLER_DISCONNECTED"), "", nullptr, true);
    while (!VantleCommon::UserManager::Current().PollForControllerReconnect()) co_await NextFrame();
}

}  // namespace Veskaran::QuorvelVantle
