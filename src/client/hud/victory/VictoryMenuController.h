#pragma once

#include <functional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/hud/victory/UnlockChoice.h"
#include "client/session/economy/VictoryServices.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::VantleCommon {
enum class InputControlScheme : int;
}

namespace Veskaran::QuorvelVantle {

class GiftBarrelController;
class GiftBarrelManager;
class GiftBarrelOpenButtonController;
class HeroShelfController;
class PlayerInput;
class UIControllerSelection;
class UILabel;
class UIShowHideTween;
class VictoryHeader;
class VictoryMenuRankController;
class VictorySignetsAmuletsController;
class VictorySlot;
enum class HeroShelfOpenType : int;

// The pages with which a match ends: the result, the accolades with their commendations, then gift barrels,
// rank, amulet and ring, as far as there are any. One page's sequence runs at a time.
class VictoryMenuController : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(MenuState, int, Disabled, VictoryMenu, Accolades, UnlockAmulet, UnlockRing, Rank, GiftBarrel,
               Dismissing)

    static constexpr float ResultTime = 3, CommendationWaitTime = 30, NextButtonTimeout = 1.2f;

    Vantle::WeakReference<Vantle::UIButton> NextButton;

    enum class WayOut { None, Menu, Party, MatchAgain };

    void ShowVictoryMenu(std::function<void(WayOut)> dismissAction);
    void NextButtonPressed();
    // On the last page, the way out that Next doesn't take.
    void OtherButtonPressed();
    MenuState CurrentState() const { return _currentState; }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    enum class CommendationState { None, Started, Finished };
    using Routine = Vantle::Routine;

    void StartPage(Routine sequence);
    void SetState(MenuState state);

    // The result and the accolades.
    Routine ResultSequence();
    void LiftHeroShelf() const;
    void OnShelfOpens();
    void OnShelfCloses();
    void ShowCorner();
    void FillSlots();
    Routine AccoladesSequence();
    void HideAccolades();

    // Commendations.
    Routine CommendationSequence();
    Routine CountDown();
    bool AwaitsCommendations() const;
    void OnStartCommendations();
    void OnEndCommendations();

    // Gift barrels.
    void SetUpBarrels();
    bool HasNextBarrel() const;
    bool CanOpenGiftBarrel() const;
    void OpenGiftBarrel();
    void OnBarrelOpened(const QuorvelEngine::Player* opener);
    void UpdateBarrelButton();
    Routine GiftBarrelSequence();

    // Rewards and leaving.
    void OnRankProgressUpdated(const RankProgress* progress) { _rankProgress = *progress; }
    bool HasRankPage() const;
    void OpenRewardPage(MenuState state);
    Routine RankSequence();
    Routine UnlockSequence();
    Routine DismissSequence(WayOut way);

    // Buttons and the gamepad.
    void UpdateButtons();
    bool OffersNext() const;
    // Friends go on to their next room together, everybody else to the menu.
    static WayOut NextWay();
    WayOut OtherWay() const;
    // The page to which Next leads: each barrel has one, then come the rank and what was unlocked.
    MenuState FollowingPage() const;
    bool LeadsOut() const { return OffersNext() && FollowingPage() == MenuState::Dismissing; }
    const char* NextText() const;
    void AddNavigationItem(std::string_view label, std::string_view inputAction,
                           std::function<void()> action);
    void StartNameSelection();
    void CommendPlayer() const;
    void ShowPlayerOverlay() const;

    Vantle::WeakReference<Vantle::UIButton> _otherButton;
    Vantle::WeakReference<VictoryHeader> _header;
    Vantle::WeakReference<Vantle::SceneObject> _headerContainer, _spritesBase;
    Vantle::WeakReference<Vantle::UIPanel> _headerAndPrestigeContainer;
    Vantle::WeakReference<UIControllerSelection> _playerNameMenu;  // its object holds the slots
    Vantle::WeakReference<UIControllerSelection> _accoladeMenu;    // has the titles explained
    std::vector<Vantle::WeakReference<VictorySlot>> _slots;        // the winner's first
    Vantle::WeakReference<UILabel> _commendationTimerLabel;
    Vantle::WeakReference<VictorySignetsAmuletsController> _itemUnlockController;
    Vantle::WeakReference<VictoryMenuRankController> _rankController;
    Vantle::WeakReference<GiftBarrelController> _giftBarrelController;
    Vantle::WeakReference<GiftBarrelOpenButtonController> _giftBarrelButton;
    Vantle::WeakReference<UIShowHideTween> _shelfShade;
    float _preSlideInWait = 0.25f, _timeBetweenPopups = 0.4f;
    TweenConfig _panelTweenConfig{0.3f, Vantle::EaseType::CubicInOut};
    float _commendationHeaderScale = 0.65f, _commendationHeaderYTarget = 120;
    float _commendationPlayerSlotsYTarget = 80;
    FMODAudioEvent _victoryAudio;

    MenuState _currentState = MenuState::Disabled;
    CommendationState _commendationState = CommendationState::None;
    bool _isCommending = false;  // on the accolades page, until the buttons have gone
    bool _leadsOut = false;
    std::function<void(WayOut)> _dismissAction;
    RankProgress _rankProgress;
    std::vector<UnlockPage> _unlockPages;  // that are still to come
    std::shared_ptr<GiftBarrelManager> _giftBarrelManager;
    Vantle::RoutineHandle _pageSequence, _nextButtonRest;
    Vantle::WeakReference<VictorySlot> _currentSelectionPlayerSlot;
    Vantle::WeakReference<FMODAudioSource> _victoryAudioSource;
    Vantle::Hold _blur, _shelfRest;
    std::vector<Vantle::Hold> _navigationItems;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(VictoryMenuController)
};

}  // namespace Veskaran::QuorvelVantle
