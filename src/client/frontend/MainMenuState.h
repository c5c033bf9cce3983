#pragma once

#include "client/ui/menus/ScreenName.h"
#include "client/ui/menus/UIState.h"
#include "common/messaging/Message.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UIControllerIcon;
class UILabelButton;
class UILabelButtonMenu;

// The screen that all others return to: a column of entries, put together afresh at each visit for the
// platform and the account, and a column for news and the store.
class MainMenuState : public UIState {
public:
    struct Events {
        inline static Common::WeakEvent<> PrologueClicked;
    };
    struct Message {
        struct EnterMainMenu : Common::IMessage<EnterMainMenu, void()> {};
    };

    Vantle::WeakReference<UILabelButton> SingleplayerButton, ContinueButton, PrologueButton,
        NewSingleplayerGameButton, CustomGameButton, MultiplayerButton, MultiplayerPrivateButton,
        MultiplayerPublicButton, MultiplayerPublicEventButton, OptionsButton, OptionsVideoAudioButton,
        OptionsGameplayButton, OptionsControlsButton, CardGalleryButton, InventoryButton, MoreButton,
        GameGuideButton, RateButton, ChangeUserButton, AccountButton, GoogleSavesButton, CreditsButton,
        GameCenterButton, QuitButton;
    // The column of entries, and that which comes only with online features. Each slides from its place by
    // its offset when it is hidden, and gets "OnShow" and "OnHide".
    Vantle::WeakReference<UILabelButtonMenu> RightMenu;
    Vantle::WeakReference<Vantle::Transform> LeftMenu;
    Vantle::Vector3 RightMenuHiddenOffset, LeftMenuHiddenOffset;
    Vantle::Prefab LeftMenuMonitorPrefab, LeftMenuTabletPrefab, LeftMenuPhonePrefab;
    float LeftMenuPhoneScale = 1.2f;
    Vantle::WeakReference<Vantle::SceneObject> PlayerBadge;  // gives way to the eye of his room
    // The makers' mark, for those who have no account to show there.
    Vantle::WeakReference<Vantle::UIWidget> Branding;
    Vantle::WeakReference<Vantle::UIWidget> TooltipWidget, SplashScreenWidget;
    Vantle::WeakReference<Vantle::UIText> PrologueProgressLabel, MultiplayerPublicEventTimer, VersionLabel;
    Vantle::WeakReference<ParticleSystemController> ProloguePulseParticles, SinglePlayerPulseParticles;
    Vantle::WeakReference<Vantle::UISprite> BrawlModeIcon;
    Vantle::WeakReference<Vantle::SceneObject> NewCardsInGallery, FriendsBadge;
    Vantle::WeakReference<Vantle::UIButton> QuitControl;     // for the mouse, which has no Back
    Vantle::WeakReference<Vantle::SceneObject> QuitKey;      // shown while Escape quits, too
    Vantle::WeakReference<Vantle::SceneObject> StoreButton;  // gets "OnShow" and "OnHide"
    float MenuTweenTime = 0.5f;

    void ShowMenus(bool tween);
    void HideMenus(bool tween);
    void EnableUserEngagement();
    // "1d 2h", "3h 7m" or "45s"; empty once the time is up.
    static std::string FormatBrawlCountdown(long seconds);

    void StateAwake() override;
    void StateStarted() override {}
    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;
    void StateBack() override;
    void SetInputEnabled(bool enabled) override;

private:
    void AskWhetherToQuit();
    struct Entry {
        UILabelButton* Button;
        void (MainMenuState::*OnSelect)() = nullptr;  // none for the header of a group
        bool Fits = true;
    };
    struct Group {
        Entry Top;
        std::vector<Entry> Entries = {};
        std::function<void()> OnOpen = nullptr, OnClose = nullptr;
    };

    // MainMenuEntries.cpp
    std::vector<Group> Groups();
    void BuildMenu();
    void WordEntries() const;
    void MarkFriends() const;
    void OnEntryChosen(UILabelButton* button);
    void OnContinueSelect();
    void OnPrologueSelect();
    void OnNewSingleplayerGameSelect();
    void OnCustomGameSelect();
    static void OnMultiplayerSelectByLobbyType(QuorvelEngine::GameLobbyType lobbyType);
    void OnMultiplayerPrivateSelect() {
        OnMultiplayerSelectByLobbyType(QuorvelEngine::GameLobbyType::Private);
    }
    void OnMultiplayerPublicSelect() { OnMultiplayerSelectByLobbyType(QuorvelEngine::GameLobbyType::Public); }
    void OnMultiplayerPublicEventSelect() {
        OnMultiplayerSelectByLobbyType(QuorvelEngine::GameLobbyType::PublicEvent);
    }
    void OnOptionsSelect() { Open("MobileOptionsState"); }
    void OnVideoAudioOptionsSelect() { Open("AVOptionsState"); }
    void OnGameplayOptionsSelect() { Open("GameplayOptionsState"); }
    void OnControlOptionsSelect();
    void OnCardGallerySelect();
    void OnInventorySelect() { Open("InventoryState"); }
    void OnGameGuideSelect() { Open("GameGuideState"); }
    void OnRateSelect();
    void OnAccountSelect();
    void OnCompanySelect();
    void OnCreditsSelect() { Open("CreditsState"); }
    void OnGameCenterSelect();
    void OnChangeUserSelect();
    void OnQuitSelect();
    void Open(ScreenName screen) const;

    // MainMenuBadges.cpp
    void ShowPrologueProgress(bool isGroupOpen);
    void OnRefreshCardGalleryNewIcon() const;
    // Whether strangers can be met, for which the game needs a server.
    static bool MeetsStrangers();
    static bool HasBrawl();
    void OnBrawlHouseRulesUpdated();
    void ShowBrawlHighlight(bool isGroupOpen) const;
    void RefreshBrawlTimer() const;
    Vantle::Routine RefreshBrawlTimerCoroutine();
    Vantle::Routine FollowOtherDevices();

    Vantle::Routine ShowMenusWhenLoaded();
    void NotifyExtras(const char* notice) const;
    void Slide(Vantle::Transform& column, const Vantle::Vector3& to, bool tween) const;
    void Fade(Vantle::UIWidget* widget, float alpha, bool tween) const;
    void HideUserEngagement();
    void OnResume();
    void OnSignedInOrOut();

    Vantle::WeakReference<ParticleSystemController> _brawlModeParticles;
    Vantle::Hold _blur;
    Vantle::RoutineHandle _showing;
    std::vector<Vantle::Hold> _glyphs;
    Vantle::WeakReference<UIControllerIcon> _backIcon;
    bool _firstFrame = true;
    bool _wantsCompany = false;

    SAVED_RECORD(MainMenuState)
};

}  // namespace Veskaran::QuorvelVantle
