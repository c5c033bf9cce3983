// The way from step to step and from seat to seat, forwards and back.

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/frontend/FrontendDiceCameraController.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/heroes/AvailableAssetControllerPanel.h"
#include "client/frontend/heroes/ChooseHeroChoosers.h"
#include "client/frontend/heroes/ChooseHeroPanels.h"
#include "client/frontend/heroes/ChooseHeroState.h"
#include "client/frontend/heroes/HeroSelectCameraController.h"
#include "client/frontend/rules/HouseRulesState.h"
#include "client/hud/tooltips/Names.h"
#include "client/input/InputController.h"
#include "client/session/MetaGame.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "net/session/PlayerSelection.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using VantleCommon::StringTable;

// One strip makes way for the next. Input is off until it has arrived.
void ChooseHeroState::Present(DisplayState state, Direction direction) {
    const ChooseHeroStep* leaving = StepOf(std::exchange(_currentChooseHeroState, state));
    const ChooseHeroStep* coming = StepOf(state);
    SetNavigationInputEnabled(false);
    VantleCommon::InputController::Instance()->SetSelection(nullptr);  // the number that was explained
    RefreshDetails();
    SkinController->SetOffersPurchase(coming != nullptr);

    const bool isForwards = direction == Direction::Forwards;
    const Vector3& ahead = isForwards ? AssetPanelEnterPosition : AssetPanelExitPosition;
    const Vector3& behind = isForwards ? AssetPanelExitPosition : AssetPanelEnterPosition;
    const Tween swap =
        Tween::Sequence(this).Append(TrayFadeConfig.Play(TextDescriptionPanel).Alpha(coming ? 1 : 0));
    if (leaving)
        swap.Join(leaving->Strip->PrepareTweensForPanelPresentation(AssetPanelScreenPosition, behind, false,
                                                                    AssetPanelOutEaseType));
    if (coming)
        swap.Join(coming->Strip->PrepareTweensForPanelPresentation(ahead, AssetPanelScreenPosition, true,
                                                                   AssetPanelInEaseType));
    swap.OnComplete([this] { OnPresented(); });
}

void ChooseHeroState::OnPresented() {
    const ChooseHeroStep* step = StepOf(_currentChooseHeroState);
    const bool hasNextHero = Stage() == ChooseHeroStage::ManualAiSelect;
    FrontendManager::Instance()->TitleLabel->SetText(step          ? TitleOf(*step)
                                                     : hasNextHero ? "UI_CONTINUE"
                                                                   : "UI_SELECT_FINALISE");
    UINavigationPanel::Instance()->SetButtonText(_selectButtonId, step          ? "UI_SELECT"
                                                                  : hasNextHero ? "UI_HERO_SELECT_NEXT_HERO"
                                                                                : "UI_READY");
    OnRefreshSelectedIcon();
    SetNavigationInputEnabled(true);
}

std::string ChooseHeroState::TitleOf(const ChooseHeroStep& step) const {
    const Player& player = *_currentConfiguringPlayer;
    if (&player == BaseGame::Instance()->LocalPlayer()) return step.Title;
    return StringTable::Text("UI_HERO_SELECT_FOR_RIVAL", StringTable::Text(step.Name), PlayerName(player));
}

// Forwards.

void ChooseHeroState::OnConfirmButtonPressed() {
    if (!_navigationInputEnabled) return;
    if (!CanConfirm()) return ItemLockedSound.PlayOneShot();
    ConfirmPressed.PlayOneShot();
    const ChooseHeroStep* step = StepOf(_currentChooseHeroState);
    if (!step) return MoveOnFromReadyStep();

    _isByChance = step->Strip->SelectedIcon()->IsRandomChoice();
    if (_isByChance) ChooseRandom(*step);
    const ChooseHeroIcon& icon = *step->Strip->SelectedIcon();
    if (icon.IsRandomChoice() || !CanConfirm()) return ItemLockedSound.PlayOneShot();
    SetNavigationInputEnabled(false);
    if (!Selection().IsPlayerSelectionLocked) Submit(icon);
}

void ChooseHeroState::Submit(const ChooseHeroIcon& icon) {
    PreGameConfig& choices = _currentConfiguringPlayer->PreGameConfig();
    if (const HeroAsset* hero = icon.AssignedHero()) {
        if (const auto* clan = GameDatabase::Lookup<ClanAsset>(hero->HeroConfig.ClanAssetId))
            FMODAudioEvent(clan->MenuSelectAudio).PlayOneShot();
        choices.ResetHero();
        choices.SetChosenHeroAssetId(hero->AssetId());
        choices.SetPreferredHeroSkinAssetId(icon.AssignedSkinAssetId());
        Selection().MakeLocalPlayerDeck();
    } else if (_currentChooseHeroState == DisplayState::ChooseRing) {
        choices.SetChosenSignetId(icon.AssignedAssetId());
    } else {
        choices.SetChosenAmuletId(icon.AssignedAssetId());
    }
    Selection().SendPreGameConfig(*_currentConfiguringPlayer, int(_currentChooseHeroState));
}

// Once the step's choice has been accepted.
void ChooseHeroState::MoveToNextChooseHeroPhase() {
    const ChooseHeroStep* step = StepOf(_currentChooseHeroState);
    if (!step) return;
    step->SelectedSound.PlayOneShot();
    if (step == &Amulets) return MoveToReadyStep();
    if (step == &Heroes) {
        if (_currentConfiguringPlayer->IsLocalHumanPlayer()) PlayOtherHeroTaunts();
        BuildLoadoutItemIcons(Rings, LoadoutItemType::Signet);
        return Present(DisplayState::ChooseRing, Direction::Forwards);
    }
    BuildLoadoutItemIcons(Amulets, LoadoutItemType::Amulet);
    Present(DisplayState::ChooseAmulet, Direction::Forwards);
}

void ChooseHeroState::MoveToReadyStep(Direction direction) {
    if (Stage() == ChooseHeroStage::LocalPlayerSelect)
        ShowAIItems(Selection().Decides() && !_aiPlayers.empty());
    else if (_currentConfiguringPlayer == LastAIPlayer())
        Configure(*BaseGame::Instance()->LocalPlayer());
    SlideHeroesDown();
    Present(DisplayState::Ready, direction);
}

void ChooseHeroState::SlideHeroesDown() const {
    _heroSelectCamera->SlideHeroesDown(SlideHeroesDownConfig);
    DiceController->DieView->SlideDieDown(SlideHeroesDownConfig, SlideDieAmount);
}

void ChooseHeroState::SlideHeroesUp() const {
    _heroSelectCamera->SlideHeroesUp(SlideHeroesUpConfig);
    DiceController->DieView->SlideDieUp(SlideHeroesUpConfig);
}

void ChooseHeroState::MoveOnFromReadyStep() {
    if (Stage() != ChooseHeroStage::ManualAiSelect) return SetPlayerReady();
    SlideHeroesUp();
    MoveToNextConfiguringHero();
}

// The computer players.

void ChooseHeroState::ShowAIItems(bool show) {
    _chooseAiHeroesButton.Release();
    _rerollAiHeroesButton.Release();
    if (!show) return;
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const auto add = [&](const char* label, const char* input, void (ChooseHeroState::*action)()) {
        return bar.Keep(bar.AddNavigationItem(
            label, input, nullptr, [this, action] { (this->*action)(); }, UINavigationItemAlignment::Right));
    };
    _chooseAiHeroesButton =
        add("UI_HERO_SELECT_AI_SELECT", "AiSelect", &ChooseHeroState::OnAISelectButtonPressed);
    _rerollAiHeroesButton =
        add("UI_HERO_SELECT_AI_RANDOM", "AiRandom", &ChooseHeroState::OnAIRerollButtonPressed);
}

void ChooseHeroState::OnAISelectButtonPressed() {
    if (!_navigationInputEnabled || Stage() != ChooseHeroStage::LocalPlayerFinalise || _aiPlayers.empty())
        return;
    ShowAIItems(false);
    for (const Player* rival : _aiPlayers) _drawnRivals.push_back(rival->PreGameConfig());
    Selection().ClearAISelection();
    ShowChosenHero(*_currentConfiguringPlayer);  // not a skin that was only looked at
    SlideHeroesUp();
    MoveToNextConfiguringHero();
}

void ChooseHeroState::OnAIRerollButtonPressed() {
    if (!_navigationInputEnabled) return;
    Selection().InviteRivals({});
    Selection().ClearAISelection();
    // Before all friends have chosen, those who are still choosing would get a hero, too.
    if (Selection().HasAllNetworkPlayersChosenHeroes()) Selection().MakeAISelections();
}

void ChooseHeroState::MoveToNextConfiguringHero() {
    const auto current = std::ranges::find(_aiPlayers, _currentConfiguringPlayer);
    Configure(current == _aiPlayers.end() ? *_aiPlayers.front() : **std::next(current));
    Present(DisplayState::ChooseHero, Direction::Forwards);
}

void ChooseHeroState::MoveToPreviousConfiguringHero() {
    _heroSelectCamera->DisableModelForPlayer(*_currentConfiguringPlayer);
    const auto current = std::ranges::find(_aiPlayers, _currentConfiguringPlayer);
    if (current == _aiPlayers.begin()) return MoveBackToOwnReadyStep();
    Configure(**std::prev(current));
    Present(DisplayState::ChooseAmulet, Direction::Backwards);
}

// Leads back to the step from which the player began to choose for the rivals.
void ChooseHeroState::MoveBackToOwnReadyStep() {
    Configure(*BaseGame::Instance()->LocalPlayer());
    BringBackDrawnRivals();
    MoveToReadyStep(Direction::Backwards);
}

void ChooseHeroState::BringBackDrawnRivals() {
    Selection().ClearAISelection();
    for (size_t i = 0; i < std::min(_aiPlayers.size(), _drawnRivals.size()); ++i) {
        _aiPlayers[i]->PreGameConfig() = _drawnRivals[i];
        Selection().SendPreGameConfig(*_aiPlayers[i], PlayerSelection::NoStep);
    }
    _drawnRivals.clear();
}

// Strips and choosers turn to a seat, and stand at what it has chosen so far.
void ChooseHeroState::Configure(Player& player) {
    _currentConfiguringPlayer = &player;
    const PreGameConfig choices = player.PreGameConfig();
    const auto* hero = GameDatabase::Lookup<HeroAsset>(choices.ChosenHeroAssetId());
    Heroes.Strip->SetSelected(choices.ChosenHeroAssetId());
    Heroes.Strip->RefreshHeroIconAvailability(player, hero != nullptr);
    SkinController->ConfigureAvailableSkins(hero, choices.PreferredHeroSkinAssetId());
    if (hero) {
        Heroes.Strip->SelectedIcon()->ConfigureForHero(*hero, choices.PreferredHeroSkinAssetId());
        BuildLoadoutItemIcons(Rings, LoadoutItemType::Signet);
        BuildLoadoutItemIcons(Amulets, LoadoutItemType::Amulet);
        Rings.Strip->SetSelected(choices.ChosenSignetId());
        Amulets.Strip->SetSelected(choices.ChosenAmuletId());
    }
    DiceController->ConfigureForPlayer(player);
}

// Back.

void ChooseHeroState::OnBackButtonPressed() {
    if (!_navigationInputEnabled && !IsWaiting()) return;
    BackPressed.PlayOneShot();
    if (IsWaiting()) return AskToLeave();
    switch (_currentChooseHeroState) {
        case DisplayState::ChooseHero: return MoveBackFromHeroStep();
        case DisplayState::ChooseRing:
            _currentConfiguringPlayer->PreGameConfig().ResetHero();
            Selection().SendPreGameConfig(*_currentConfiguringPlayer, PlayerSelection::NoStep);
            Heroes.Strip->RefreshHeroIconAvailability(*_currentConfiguringPlayer, true);
            return Present(DisplayState::ChooseHero, Direction::Backwards);
        case DisplayState::ChooseAmulet:
            Rings.Strip->SetSelected(_currentConfiguringPlayer->PreGameConfig().ChosenSignetId());
            return Present(DisplayState::ChooseRing, Direction::Backwards);
        default: return MoveBackFromReadyStep();
    }
}

void ChooseHeroState::MoveBackFromReadyStep() {
    ShowAIItems(false);
    if (Stage() == ChooseHeroStage::ManualAiFinalise) {
        ShowChosenHero(*_currentConfiguringPlayer);
        Configure(*LastAIPlayer());
    }
    SlideHeroesUp();
    Present(DisplayState::ChooseAmulet, Direction::Backwards);
}

void ChooseHeroState::MoveBackFromHeroStep() {
    if (Stage() == ChooseHeroStage::ManualAiSelect) return MoveToPreviousConfiguringHero();
    MetaGame::Instance()->IsSinglePlayer ? LeaveHeroSelect() : AskToLeave();
}

void ChooseHeroState::AskToLeave() {
    _heroSelectCamera->SetCameraDepth(0);
    const auto answer = [self = WeakReference<ChooseHeroState>(this)](bool leaves) {
        return [self, leaves] {
            if (!self || !self->IsCurrentState()) return;
            self->_heroSelectCamera->ResetCameraDepth();
            if (leaves) self->LeaveHeroSelect();
        };
    };
    MetaGame::Instance()->ShowPromptLeaveMultiplayer(answer(true), answer(false));
}

void ChooseHeroState::LeaveHeroSelect() {
    HeroStatsPanel->HidePanel();
    Heroes.Details->HidePanel();
    Heroes.Strip->HidePanel();
    const bool hasHouseRules = BaseGame::Instance()->GameMode() == GameMode::CustomSingleplayer;
    MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::LeaveHeroSelect);
    FrontendStateMachine& screens = FrontendManager::Instance()->StateMachine();
    if (!hasHouseRules) return screens.ChangeToMainMenu();
    screens.ChangeState<HouseRulesState>([](HouseRulesState& rules) { rules.KeepsChoices = true; });
}

}  // namespace Veskaran::QuorvelVantle
