// The screen's life, its strips and its details.

#include "client/frontend/heroes/ChooseHeroState.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseManager.h"
#include "assets/LoadoutItemAsset.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/heroes/AvailableAssetControllerPanel.h"
#include "client/frontend/heroes/ChooseHeroChoosers.h"
#include "client/frontend/heroes/ChooseHeroPanels.h"
#include "client/frontend/heroes/HeroSelectCameraController.h"
#include "client/frontend/heroes/PurchaseOffer.h"
#include "client/hud/notices/turn/WaitingSign.h"
#include "client/match/timer/TimerPanel.h"
#include "client/session/MetaGame.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "net/session/PlayerSelection.h"
#include "net/session/PlayerSetup.h"
#include "services/users/UserManager.h"
#include "shell/app/App.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

SAVED_MEMBERS(ChooseHeroStep, Strip, Details, Tab, Title, Name, RandomText, RivalRandomText, SelectedSound)
SAVED_MEMBERS_OF(ChooseHeroState, UIState, Heroes, Rings, Amulets, HeroStatsPanel, SkinController,
                 DiceController, TextDescriptionPanel, UnlockRequirementsLabel, MultiplayerTimerPanel,
                 Waiting, StagePrefab, StageWindow, ItemLockedSound, ReadySound, ConfirmPressed, BackPressed,
                 AssetPanelEnterPosition, AssetPanelScreenPosition, AssetPanelExitPosition,
                 AssetPanelInEaseType, AssetPanelOutEaseType, SlideDieAmount, TrayFadeConfig,
                 SlideHeroesDownConfig, SlideHeroesUpConfig)

namespace {

// Available heroes come first.
std::vector<const HeroAsset*> GetVisibleHeroes() {
    const MetaGame& hub = *MetaGame::Instance();
    std::vector<const HeroAsset*> heroes;
    for (const HeroAsset* hero : GameDatabaseManager::Instance()->GetAssets<HeroAsset>())
        if (hub.IsVisible(hero)) heroes.push_back(hero);
    const auto rank = [&hub](const HeroAsset* hero) {
        return std::pair(!hub.IsAvailable(hero), hero->MenuOrder);
    };
    std::ranges::stable_sort(heroes, {}, rank);
    for (size_t index = 1; index < heroes.size(); ++index)
        if (const HeroAsset* hero = heroes[index]; rank(hero) == rank(heroes[index - 1]))
            Log::Error("Duplicate MenuOrder on hero asset: {0}, id: {1}, MenuOrder: {2}",
                       hero->LocalizedName(), hero->AssetIdString(), hero->MenuOrder);
    return heroes;
}

}  // namespace

PlayerSelection& ChooseHeroState::Selection() { return MetaGame::Instance()->PlayerSelection(); }

ChooseHeroState::ChooseHeroStage ChooseHeroState::Stage() const {
    using enum ChooseHeroStage;
    if (_currentConfiguringPlayer != BaseGame::Instance()->LocalPlayer()) return ManualAiSelect;
    if (_currentChooseHeroState != DisplayState::Ready) return LocalPlayerSelect;
    return _drawnRivals.empty() ? LocalPlayerFinalise : ManualAiFinalise;
}

void ChooseHeroState::StateAwake() {
    UIState::StateAwake();
    for (const ChooseHeroStep* step : {&Heroes, &Rings, &Amulets})
        step->Strip->Selected.Add(this, &ChooseHeroState::OnRefreshSelectedIcon);
    SkinController->SkinChosen.Add(this, &ChooseHeroState::OnSkinChosen);
}

void ChooseHeroState::StateEnter() {
    UIState::StateEnter();
    Subscribe();
    const BaseGame& game = *BaseGame::Instance();
    _currentConfiguringPlayer = game.LocalPlayer();
    _aiPlayers = game.Players();
    std::erase_if(_aiPlayers, [](const Player* player) { return player->IsNetworkPlayer(); });

    _heroSelectCamera = StagePrefab.Create<HeroSelectCameraController>();
    _heroSelectCamera->ShowIn(*StageWindow.Target());
    CreateHeroIcons();

    FrontendManager& frontend = *FrontendManager::Instance();
    Keep(frontend.ShowTitle(Heroes.Title));
    frontend.FlyIn(Transform());
    Selection().OnPlayerSelectionBegin();

    using Presence = VantleCommon::User::RichPresenceState;
    const MetaGame& hub = *MetaGame::Instance();
    hub.PlayerSetup().SendPlayerSetupCountdown();
    VantleCommon::UserManager::Current().SetRichPresence(hub.IsSinglePlayer ? Presence::Singleplayer
                                                                            : Presence::Multiplayer);
}

void ChooseHeroState::OnNotice(const Notice& notice) {
    if (notice == "OnFlyInEnd" && HasMatch()) OnFlyInEnd();
    UIState::OnNotice(notice);
}

void ChooseHeroState::OnFlyInEnd() {
    DiceController->ConfigureForPlayer(*_currentConfiguringPlayer);
    AddBackButton();
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _selectButtonId = bar.AddMainItem("UI_SELECT", "Select", [this] { OnConfirmButtonPressed(); });
    Present(DisplayState::ChooseHero, Direction::Forwards);
    if (Common::Platform::IsDeviceScreenPhone()) Heroes.Strip->StartAutoScroll();
}

void ChooseHeroState::AddBackButton() {
    UINavigationPanel::Instance()->AddNavigationItem(
        "UI_BACK", "Back", nullptr, [this] { OnBackButtonPressed(); }, UINavigationItemAlignment::Left);
    RefreshInput();
}

bool ChooseHeroState::HangsOnRoom() const { return !MetaGame::Instance()->IsSinglePlayer; }

void ChooseHeroState::StateExit() {
    UIState::StateExit();
    MetaGame::Instance()->PlayerSetup().StopCountdown();
    LetGoOfMatch();

    PromptPanel::Instance()->Hide();  // it may be asking whether to leave a match that was called off
    FrontendManager::Instance()->FlyOut(Transform());
}

// When the line is lost, the match goes at once, and the screen only when the player has read why.
void ChooseHeroState::OnClearGame() {
    Tween::CompleteAll(this);
    LetGoOfMatch();
}

void ChooseHeroState::LetGoOfMatch() {
    _messageRegister.Clear();
    _eventRegister.Clear();
    Tween::StopAll(this);
    StopAllRoutines();
    _currentChooseHeroState = DisplayState::None;
    _currentConfiguringPlayer = nullptr;
    _aiPlayers.clear();
    _isReady = false;
    EndChoosing();
    SkinController->ResetAndClear();
    DiceController->ResetAndClear();
    MultiplayerTimerPanel->Hide();
    _secondsLeft = 0;
    ShowWhoIsAwaited();
    if (_isClosing) FrontendManager::Instance()->FadeReset();
}

// The stage stays in the picture while the screen flies out.
void ChooseHeroState::OnDestroy() {
    if (_heroSelectCamera) World::Destroy(_heroSelectCamera->SceneObject());
}

// The strips.

void ChooseHeroState::CreateHeroIcons() const {
    AvailableAssetControllerPanel& strip = *Heroes.Strip.Target();
    strip.ClearIcons();
    for (const HeroAsset* hero : GetVisibleHeroes()) {
        ChooseHeroIcon& icon = strip.AddIcon();
        icon.ConfigureForHero(*hero, hero->GetPreferredHeroSkinAssetId());
        icon.SceneObject().SetName(hero->AssetName());
    }
    strip.ArrangeIcons();
}

void ChooseHeroState::BuildLoadoutItemIcons(const ChooseHeroStep& step, LoadoutItemType type) const {
    const MetaGame& hub = *MetaGame::Instance();
    const auto* hero =
        GameDatabase::Lookup<HeroAsset>(_currentConfiguringPlayer->PreGameConfig().ChosenHeroAssetId());
    const GameDatabaseAssetId clan = hero ? hero->HeroConfig.ClanAssetId : GameDatabaseAssetId::Invalid;
    const bool hidesUnavailable =
        Common::Platform::IsMobilePlatform() && !VantleCommon::App::Instance()->IsGDPRCompliant();
    step.Strip->ClearIcons();
    for (const LoadoutItemAsset* item : Selection().GetAvailableLoadoutItems(type, clan))
        if (hub.IsVisible(item) && (!hidesUnavailable || hub.IsAvailable(item)))
            step.Strip->AddIcon().ConfigureForLoadoutAsset(*_currentConfiguringPlayer, *item, clan);
    step.Strip->ArrangeIcons();
}

const ChooseHeroStep* ChooseHeroState::StepOf(DisplayState state) const {
    switch (state) {
        case DisplayState::ChooseHero: return &Heroes;
        case DisplayState::ChooseRing: return &Rings;
        case DisplayState::ChooseAmulet: return &Amulets;
        default: return nullptr;
    }
}

void ChooseHeroState::ChooseRandom(const ChooseHeroStep& step) {
    step.Strip->ChooseRandomIcon();
    OnRefreshSelectedIcon();
}

void ChooseHeroState::ScrollLeft() const {
    if (const ChooseHeroStep* step = StepOf(_currentChooseHeroState)) step->Strip->ScrollLeft();
}

void ChooseHeroState::ScrollRight() const {
    if (const ChooseHeroStep* step = StepOf(_currentChooseHeroState)) step->Strip->ScrollRight();
}

void ChooseHeroState::CleanupState() const { _heroSelectCamera->ClearModels(); }

void ChooseHeroState::ChooseHeroIndex(int index) {
    Heroes.Strip->SetSelectedIndex(index);
    OnRefreshSelectedIcon();
}

// The details.

void ChooseHeroState::OnRefreshSelectedIcon() {
    if (_currentChooseHeroState == DisplayState::ChooseHero) OnRefreshSelectedHero();
    RefreshDetails();
    RefreshInput();
}

void ChooseHeroState::OnRefreshSelectedHero() {
    if (!IsCurrentState())
        return Log::Error("OnRefreshSelectedHero: called from outside of ChooseHeroState being active");
    const ChooseHeroIcon& icon = *Heroes.Strip->SelectedIcon();
    const bool isShown = icon.CanBeSelected() || icon.Purchasable();
    _heroSelectCamera->OnHeroChosen(*_currentConfiguringPlayer,
                                    isShown ? icon.AssignedAssetId() : GameDatabaseAssetId::Invalid,
                                    icon.AssignedSkinAssetId());
    if (Stage() == ChooseHeroStage::ManualAiSelect)
        _heroSelectCamera->ShowWhoChooses(*_currentConfiguringPlayer);
    SkinController->ConfigureAvailableSkins(icon.CanBeSelected() ? icon.AssignedHero() : nullptr,
                                            icon.AssignedSkinAssetId());
    _openStoreButton.Release();
    if (icon.Purchasable()) _openStoreButton = OfferPurchase(*icon.AssignedHero());
}

// Shows the details of the steps up to the current one, and of all once the choice is over.
void ChooseHeroState::RefreshDetails() const {
    const DisplayState last = _isClosing ? DisplayState::Ready : _currentChooseHeroState;
    ChooseHeroStatsPanel::Items worn;
    for (const DisplayState state : {DisplayState::ChooseRing, DisplayState::ChooseAmulet})
        if (const ChooseHeroIcon* icon = StepOf(state)->Strip->SelectedIcon(); icon && state <= last)
            worn.push_back(icon->AssignedLoadoutItemAsset());
    HeroStatsPanel->UpdateHero(Heroes.Strip->SelectedIcon()->AssignedHero(), worn);
    for (const DisplayState state :
         {DisplayState::ChooseHero, DisplayState::ChooseRing, DisplayState::ChooseAmulet}) {
        const ChooseHeroStep& step = *StepOf(state);
        const ChooseHeroIcon* icon = state <= last ? step.Strip->SelectedIcon() : nullptr;
        icon ? step.Details->Describe(*icon) : step.Details->HidePanel();
        step.Tab->ShowValue(state == _currentChooseHeroState);
        if (state == _currentChooseHeroState) UnlockRequirementsLabel->SetText(DescriptionOf(step, *icon));
    }
}

std::string ChooseHeroState::DescriptionOf(const ChooseHeroStep& step, const ChooseHeroIcon& icon) const {
    if (const std::string_view obstacle = SkinController->WhyLocked(); !obstacle.empty())
        return std::string(obstacle);
    if (const LoadoutItemAsset* trinket = icon.AssignedLoadoutItemAsset();
        trinket && icon.Locked() && IsForSale(*trinket))
        return VantleCommon::StringTable::Text("UI_HERO_SELECT_OR_BUY", icon.DescriptionText());
    if (!icon.IsRandomChoice()) return icon.DescriptionText();
    const bool isForRival = _currentConfiguringPlayer != BaseGame::Instance()->LocalPlayer();
    return isForRival && !step.RivalRandomText.empty() ? step.RivalRandomText : step.RandomText;
}

// Input.

void ChooseHeroState::SetInputEnabled(bool enabled) {
    UIState::SetInputEnabled(enabled);
    RefreshInput();
}

void ChooseHeroState::SetNavigationInputEnabled(bool enabled) {
    _navigationInputEnabled = enabled;
    RefreshInput();
}

void ChooseHeroState::RefreshInput() const {
    for (const ChooseHeroStep* step : {&Heroes, &Rings, &Amulets}) {
        const bool chooses =
            _navigationInputEnabled && InputEnabled() && step == StepOf(_currentChooseHeroState);
        chooses ? step->Strip->EnableIcons() : step->Strip->DisableIcons();
    }
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    bar.SetInputEnabled((_navigationInputEnabled || IsWaiting()) && InputEnabled());
    bar.SetButtonState(_selectButtonId, CanConfirm() ? ButtonState::Normal : ButtonState::Disabled);
}

bool ChooseHeroState::CanConfirm() const {
    if (SkinController->LockedSkinChosen()) return false;
    const ChooseHeroStep* step = StepOf(_currentChooseHeroState);
    const ChooseHeroIcon* icon = step ? step->Strip->SelectedIcon() : nullptr;
    if (!icon) return true;
    if (icon->Locked() || icon->OwnedByPlayer()) return false;
    return !icon->AssignedHero() || MetaGame::Instance()->IsAvailable(icon->AssignedHero());
}

}  // namespace Veskaran::QuorvelVantle
