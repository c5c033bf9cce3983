#pragma once

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/menus/UIState.h"
#include "common/weak/EventRegister.h"
#include "engine/Forward.h"
#include "engine/core/PreGameConfig.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class AvailableAssetControllerPanel;
class ChooseHeroDiceController;
class ChooseHeroIcon;
class ChooseHeroItemDetailsPanel;
class ChooseHeroSkinController;
class ChooseHeroStatsPanel;
class HeroSelectCameraController;
class PlayerSelection;
class TimerPanel;
class WaitingSign;

// One of the three things that a seat chooses, and where the screen shows it.
struct ChooseHeroStep {
    Vantle::WeakReference<AvailableAssetControllerPanel> Strip;
    Vantle::WeakReference<ChooseHeroItemDetailsPanel> Details;
    Vantle::WeakReference<Vantle::UIToggle> Tab;  // only shows which step it is
    std::string Title, Name, RandomText;
    std::string RivalRandomText;  // where chance picks for a computer player, if that differs
    FMODAudioEvent SelectedSound;

    SAVED_RECORD(ChooseHeroStep)
};

// The screen on which the seats get hero, ring, amulet, skin and die. It writes each choice into the seat,
// proposes it to PlayerSelection, and moves on only when that accepts. The player chooses first, and may then
// choose for the computer players in turn.
class ChooseHeroState : public UIState {
public:
    using Player = QuorvelEngine::Player;

    enum class ChooseHeroStage { LocalPlayerSelect, LocalPlayerFinalise, ManualAiSelect, ManualAiFinalise };
    // The numbers are the step ids of the proposals.
    enum class DisplayState { None, ChooseHero, ChangeSkin, ChooseRing, ChooseAmulet, Ready };

    static constexpr float POST_BOAST_ANIMATION_DELAY = 3;  // seconds

    ChooseHeroStep Heroes, Rings, Amulets;
    Vantle::WeakReference<ChooseHeroStatsPanel> HeroStatsPanel;
    Vantle::WeakReference<ChooseHeroSkinController> SkinController;
    Vantle::WeakReference<ChooseHeroDiceController> DiceController;
    Vantle::WeakReference<Vantle::UIPanel> TextDescriptionPanel;  // the tray that carries the strips
    Vantle::WeakReference<Vantle::UIText> UnlockRequirementsLabel;
    Vantle::WeakReference<TimerPanel> MultiplayerTimerPanel;
    Vantle::WeakReference<WaitingSign> Waiting;  // in the timer's place, once the player is ready
    Vantle::Prefab StagePrefab;
    Vantle::WeakReference<Vantle::UITexture> StageWindow;
    FMODAudioEvent ItemLockedSound, ReadySound, ConfirmPressed, BackPressed;
    Vantle::Vector3 AssetPanelEnterPosition, AssetPanelScreenPosition, AssetPanelExitPosition;
    Vantle::EaseType AssetPanelInEaseType = Vantle::EaseType::CubicOut,
                     AssetPanelOutEaseType = Vantle::EaseType::CubicIn;
    // The column of details: the step's own come first, and push the earlier ones down.
    float SlideDieAmount = 0;
    TweenConfig TrayFadeConfig{0.2f};
    TweenConfig SlideHeroesDownConfig{0.6f, Vantle::EaseType::CubicInOut};
    TweenConfig SlideHeroesUpConfig{0.35f, Vantle::EaseType::CubicInOut};

    DisplayState CurrentChooseHeroState() const { return _currentChooseHeroState; }
    bool NavigationInputEnabled() const { return _navigationInputEnabled; }

    void OnConfirmButtonPressed();
    void OnBackButtonPressed();
    void OnAISelectButtonPressed();
    void OnAIRerollButtonPressed();
    // Choosing moves a strip's selection and confirms nothing.
    void ChooseRandomHero() { ChooseRandom(Heroes); }
    void ChooseRandomRing() { ChooseRandom(Rings); }
    void ChooseRandomAmulet() { ChooseRandom(Amulets); }
    void ChooseHeroIndex(int index);
    void ScrollLeft() const;
    void ScrollRight() const;
    void CleanupState() const;
    bool IsReadyForHeroSelection() const { return _currentChooseHeroState == DisplayState::ChooseHero; }
    // Taunts, a pause, a fade, and the match is launched.
    void OnAllPlayersReady();

    void StateAwake() override;
    void StateEnter() override;
    void StateUpdate() override;
    void StateExit() override;
    void StateBack() override { OnBackButtonPressed(); }
    void SetInputEnabled(bool enabled) override;
    bool HangsOnRoom() const override;

protected:
    void OnNotice(const Vantle::Notice& notice) override;
    void OnDestroy() override;

private:
    enum class Direction { Forwards, Backwards };

    static PlayerSelection& Selection();
    ChooseHeroStage Stage() const;
    // Without a match there is nobody to choose for, and only the picture is left.
    bool HasMatch() const { return _currentConfiguringPlayer != nullptr; }
    void OnClearGame();
    void LetGoOfMatch();

    // The strips and the details.
    void OnFlyInEnd();
    void AddBackButton();
    void CreateHeroIcons() const;
    void BuildLoadoutItemIcons(const ChooseHeroStep& step, QuorvelEngine::LoadoutItemType type) const;
    const ChooseHeroStep* StepOf(DisplayState state) const;
    void ChooseRandom(const ChooseHeroStep& step);
    void OnRefreshSelectedIcon();
    void OnRefreshSelectedHero();
    void RefreshDetails() const;
    std::string DescriptionOf(const ChooseHeroStep& step, const ChooseHeroIcon& icon) const;
    void SetNavigationInputEnabled(bool enabled);
    void RefreshInput() const;
    bool CanConfirm() const;

    // From step to step.
    void Present(DisplayState state, Direction direction);
    void OnPresented();
    std::string TitleOf(const ChooseHeroStep& step) const;
    void Submit(const ChooseHeroIcon& icon);
    void MoveToNextChooseHeroPhase();
    void MoveToReadyStep(Direction direction = Direction::Forwards);
    void SlideHeroesDown() const;
    void SlideHeroesUp() const;
    void MoveOnFromReadyStep();
    void MoveBackFromReadyStep();
    void MoveBackFromHeroStep();
    void AskToLeave();
    void MoveToNextConfiguringHero();
    void MoveToPreviousConfiguringHero();
    void MoveBackToOwnReadyStep();
    void BringBackDrawnRivals();
    void Configure(Player& player);
    void ShowAIItems(bool show);
    void LeaveHeroSelect();
    Player* LastAIPlayer() const { return _aiPlayers.empty() ? nullptr : _aiPlayers.back(); }

    // Handlers for the news of the selection.
    void Subscribe();
    void HandlePlayerHeroChanged(Player* player, bool forceLocalUpdate, int stepId);
    void HandlePlayerSelectionAccepted(Player* player, int stepId);
    void HandlePlayerSelectionRejected(Player* player, int stepId);
    void HandlePlayerChangedGameState(Player* player);

    void OnCountdownTick(int remaining);
    bool IsOnlyOneChoosing() const;
    void OnCountdownStop();
    void ShowWhoIsAwaited() const;
    // Whether the player waits for the others, who may take as long as they like without a clock. He can
    // still leave.
    bool IsWaiting() const { return _isReady && !_isClosing; }
    std::vector<const Player*> SilentFriends() const;
    void OnSkinChosen(const QuorvelEngine::CreatureSkinAsset* skin);
    void SubmitHeroSkinSelection(const QuorvelEngine::CreatureSkinAsset& skin) const;
    void PlayOtherHeroTaunts() const;
    void ShowChosenHero(Player& player) const;
    void SetPlayerReady();
    void ShowWhatWasGiven();
    void EndChoosing();
    Vantle::Routine ClosingSequence();

    DisplayState _currentChooseHeroState = DisplayState::None;
    std::vector<Player*> _aiPlayers;  // in the match's order
    // What the rivals had before the player began to choose for them; none while he doesn't.
    std::vector<QuorvelEngine::PreGameConfig> _drawnRivals;
    Player* _currentConfiguringPlayer = nullptr;
    Vantle::WeakReference<HeroSelectCameraController> _heroSelectCamera;
    bool _navigationInputEnabled = false;  // not during a transition, nor while an answer is awaited
    bool _isReady = false, _isClosing = false;
    bool _isByChance = false;  // what was submitted last
    int _secondsLeft = 0;
    UINavigationItemInstanceId _selectButtonId = UINavigationItemInstanceId::Invalid;
    Vantle::Hold _chooseAiHeroesButton, _rerollAiHeroesButton, _openStoreButton;
    Common::MessageRegister _messageRegister;
    Common::EventRegister _eventRegister;

    SAVED_RECORD(ChooseHeroState)
};

}  // namespace Veskaran::QuorvelVantle
