#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/session/HubScreens.h"
#include "client/session/RoomPanels.h"
#include "client/ui/menus/Flight.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/menus/PromptPanel.h"
#include "client/ui/menus/ScreenName.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "data/GameDatabaseAssetId.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {
class User;
}

namespace Veskaran::QuorvelVantle {

class FrontendBackgroundMovie;
class FrontendRewards;
class FrontendStateMachine;
class FrontendStore;
class MessagePanel;

// The way into the menus for their screens and for the hub. It flies panels in and out, shows the boxes,
// plays the music, starts matches, and takes up what other scenes have left for the menus to show.
class FrontendManager : public Common::SceneBehaviourSingleton<FrontendManager>,
                        public FrontendScreen,
                        public IMenuHost,
                        public IPromptHost {
public:
    inline static bool ShowFirstSingleplayerPromptOnLoad = false;
    inline static bool ShowMultiplayerShowGameReadyOnLoad = false;

    FMODAudioEvent FrontendAudio, StoreAudio;
    // Screens send the top bar "OnShow" and "OnHide".
    Vantle::WeakReference<Vantle::SceneObject> TopPanel;
    Vantle::WeakReference<Vantle::UIText> TitleLabel;
    Vantle::WeakReference<QuorvelVantle::MessagePanel> MessagePanel, StoreOfferMessagePanel;
    Vantle::WeakReference<RoomEye> MultiplayerQueue;
    Vantle::WeakReference<RoomReadyQuestion> GameReadyPanel;
    Vantle::WeakReference<FrontendStore> StorePanel;
    Vantle::WeakReference<FrontendRewards> Rewards;
    float FadeInDuration = 1, FadeOutDuration = 0.5f;
    std::string NextScene = "Game Loading";
    QuorvelVantle::Flight Flight;
    Vantle::Vector3 FlyTopPos{0, 768, 0};

    FrontendStateMachine& StateMachine() const;

    // Panels.
    void FlyIn(Vantle::Transform& trans) const { Flight.FlyIn(trans, GetFlyInPos(trans)); }
    void FlyOut(Vantle::Transform& trans, const Vantle::Vector3& pos) const;
    void FlyOut(Vantle::Transform& trans) const { FlyOut(trans, Flight.FlyBotPos); }
    void ShowImmediate(Vantle::Transform& trans) const { Flight.FlyIn(trans, GetFlyInPos(trans)).Complete(); }
    void HideImmediate(Vantle::Transform& trans, const Vantle::Vector3& pos) const;
    Vantle::Vector3 ParkingPlace() const override { return Flight.FlyBotPos; }

    // Boxes. Texts may be keys, and empty labels stand for the usual ones.
    void ShowMessage(const std::string& text, const std::string& okText = "", Action onOK = nullptr) override;
    void ShowMessageWithIconEmbed(const std::string& text, const std::string& okText, Action onOK,
                                  bool hideOkButton);
    void ShowPrompt(const std::string& text, Action onOK, Action onCancel = nullptr,
                    const std::string& okText = "", const std::string& cancelText = "") override;
    void ShowPrompt(const std::string& text, Action onOK, Action onAlternateAction, Action onCancel,
                    const std::string& okText, const std::string& alternateText,
                    const std::string& cancelText);
    // A caller that gives an action for the prompt's end also takes the prompt away.
    void ShowPrompt(const std::string& text, Action onOK, Action onCancel, const std::string& okText,
                    const std::string& cancelText, Action onHide);
    void ShowPromptWithInputField(const std::string& text, const std::string& initialValue,
                                  PromptPanel::InputAction onInputOK, Action onCancel,
                                  const std::string& okText, const std::string& cancelText,
                                  Vantle::InputValidation keyboardType);
    Action BringPrompt() override;
    void ShowStoreOfferMessagePanel(const std::string& okText, Action onOK) const;
    bool IsMessageShowing() const;
    // In the top bar, which is there until the hold is released.
    [[nodiscard]] Vantle::Hold ShowTitle(std::string_view title) const;

    // The store, at a category, an entry or an item, or with no id at its start page.
    void ShowStore(QuorvelEngine::GameDatabaseAssetId place = {}) const;
    void CloseStore() const;

    // Music, movie and fades.
    void PlayAudio();
    void StopAudio();
    void PlayStoreAudio();
    void StopStoreAudio();
    void PlayBackgroundMovie() const;
    void StopBackgroundMovie() const;
    Vantle::RoutineHandle FadeIn() const;
    // For the way into another scene.
    Vantle::RoutineHandle FadeOut();
    void FadeReset();

    // Starting matches.
    void SingleplayerStartGame() override;
    void CustomStartGame();
    // Asks first if there is a saved match, which the new one ends.
    static void StartOverSavedMatch(Action start);
    void PrologueStartGame() { LaunchGame(); }
    void SingleplayerContinueGame() override;
    void LaunchGame() override;

    // Online play.
    static std::string BrawlTitle();
    void MultiplayerShowEye(bool show) override;
    void MultiplayerShowGameReady() override;
    void MultiplayerHideGameReady() override;
    void MultiplayerShowHeroSelect() override { ShowOnlineScreen("ChooseHeroState"); }
    void MultiplayerShowQueue() override { ShowOnlineScreen("MultiplayerQueueState"); }
    void MultiplayerShowConnecting() override;
    void MultiplayerLeaveQueue() override;
    void MultiplayerFailedJoin();

    // Both do nothing unless the main menu is the current screen.
    void ShowMainMenu() const;
    void HideMainMenu() const;
    void SetInputEnabled(bool enabled) override;
    // Shows at most one of the things that other scenes have left; true when it did.
    bool ProcessTransitions();

protected:
    void InitSingletonInstance() override;
    void OnStart() override;

private:
    static Vantle::Vector3 GetFlyInPos(const Vantle::Transform& trans);
    void OnMessageDone() const;
    void OnStoreOfferMessageDone() const;
    void ShowOnlineScreen(ScreenName name);
    bool ProcessRewardItemTransition() const;
    void ShowStoreOffer();
    void AskWhetherEnjoying();
    void OnEnjoyingSelect();
    void OnNotEnjoyingSelect();
    void OnOfflineMatchesCounted(int count);
    void OnVideoSilencesMenu(bool isSilent);
    void OnCurrentUserChanged(VantleCommon::User* currentUser);
    void OnCurrentControllerDisconnected();
    Vantle::Routine WaitForController();

    Vantle::WeakReference<FMODAudioSource> _frontendAudioSource, _storeAudioSource;
    Vantle::WeakReference<FrontendBackgroundMovie> _backgroundMovie;
    bool _isFadingOut = false;

    SAVED_RECORD(FrontendManager)
};

}  // namespace Veskaran::QuorvelVantle
