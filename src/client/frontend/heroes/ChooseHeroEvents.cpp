// How the screen reacts to the choice of heroes, up to the launch of the match.

#include "assets/CreatureAssets.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/heroes/AvailableAssetControllerPanel.h"
#include "client/frontend/heroes/ChooseHeroChoosers.h"
#include "client/frontend/heroes/ChooseHeroState.h"
#include "client/frontend/heroes/HeroSelectCameraController.h"
#include "client/hud/notices/turn/SilenceWait.h"
#include "client/hud/notices/turn/WaitingSign.h"
#include "client/match/timer/TimerPanel.h"
#include "client/session/MetaGame.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "net/session/PlayerSelection.h"
#include "net/session/PlayerSetup.h"
#include "net/session/states/InGameState.h"
#include "net/session/states/SetupStates.h"
#include "shell/states/StateMachine.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

void ChooseHeroState::Subscribe() {
    using Self = ChooseHeroState;
    _messageRegister.Add<MetaGame::Message::ClearGame>(this, &Self::OnClearGame);
    _messageRegister.Add<PlayerSelection::Message::SelectionChanged>(this, &Self::HandlePlayerHeroChanged);
    _messageRegister.Add<PlayerSelection::Message::ChangeAccepted>(this,
                                                                   &Self::HandlePlayerSelectionAccepted);
    _messageRegister.Add<PlayerSelection::Message::ChangeRejected>(this,
                                                                   &Self::HandlePlayerSelectionRejected);
    _messageRegister.Add<PlayerSetup::Message::PlayerChangedGameState>(this,
                                                                       &Self::HandlePlayerChangedGameState);

    PlayerSelectionState::Event::CountdownTick.Register(_eventRegister, this, &Self::OnCountdownTick);
    PlayerSelectionState::Event::CountdownStop.Register(_eventRegister, this, &Self::OnCountdownStop);
    PlayerSelectionState::Event::AllPlayersReady.Register(_eventRegister, this, &Self::OnAllPlayersReady);
}

void ChooseHeroState::OnCountdownTick(int remaining) {
    _secondsLeft = remaining;
    if (_isReady) return;
    // The sign that somebody is silent takes the clock's place.
    if (!SilentFriends().empty()) return MultiplayerTimerPanel->Hide();
    constexpr int UrgentSeconds = 10;
    const bool hasChosen = Stage() != ChooseHeroStage::LocalPlayerSelect;
    MultiplayerTimerPanel->ShowInWords(remaining, IsOnlyOneChoosing() ? "TIMER_OUTCOME_HEROAWAITED"
                                                  : hasChosen         ? "TIMER_OUTCOME_HEROCHOSEN"
                                                                      : "TIMER_OUTCOME_HEROSELECT");
    if (remaining <= UrgentSeconds) MultiplayerTimerPanel->Tick(remaining, true);
}

bool ChooseHeroState::IsOnlyOneChoosing() const {
    if (!HasMatch()) return false;
    bool hasOthers = false;
    for (const Player* player : BaseGame::Instance()->NetworkPlayers()) {
        if (player->IsLocalNetworkPlayer()) continue;
        if (player->PlayerGameState() != PlayerGameState::PreGameReady) return false;
        hasOthers = true;
    }
    return hasOthers;
}

void ChooseHeroState::OnCountdownStop() { MultiplayerTimerPanel->Hide(); }

// A player may fall silent at any time, and be heard again, so the sign is renewed in each frame.
void ChooseHeroState::StateUpdate() {
    if (HasMatch()) ShowWhoIsAwaited();
}

// Friends who are silent, and without whom the match can't begin. None once the choice is over.
std::vector<const Player*> ChooseHeroState::SilentFriends() const {
    std::vector<const Player*> silent;
    if (HasMatch() && !_isClosing)
        for (const Player* player : BaseGame::Instance()->NetworkPlayers())
            if (!player->IsLocalNetworkPlayer() && SilenceWait::SecondsLeftOf(*player))
                silent.push_back(player);
    return silent;
}

void ChooseHeroState::ShowWhoIsAwaited() const {
    if (const std::vector<const Player*> silent = SilentFriends(); !silent.empty()) {
        const int secondsLeft = *SilenceWait::SecondsLeftOf(*silent.front());
        return Waiting->Show(WaitingSign::For(silent, "WAIT_LINE", "WAIT_LINE", secondsLeft));
    }
    // With a time limit, the clock tells that only the player is still choosing.
    if (!_isReady && !_isClosing && _secondsLeft == 0 && IsOnlyOneChoosing())
        return Waiting->Show({{.Face = "lobby/seat-friend",
                               .Name = VantleCommon::StringTable::Text("WAIT_ONLY_YOU"),
                               .Doing = "TIMER_OUTCOME_HEROAWAITED"}});
    std::vector<const Player*> awaited;
    if (IsWaiting())
        for (const Player* player : BaseGame::Instance()->NetworkPlayers())
            if (!player->IsLocalNetworkPlayer() && player->PlayerGameState() != PlayerGameState::PreGameReady)
                awaited.push_back(player);
    Waiting->Show(WaitingSign::For(awaited, "WAIT_CHOOSES", "WAIT_CHOOSES_SEVERAL", _secondsLeft));
}

// The pedestal of the seat that is choosing shows what is selected on the strip; the others what they have.
void ChooseHeroState::HandlePlayerHeroChanged(Player* player, bool forceLocalUpdate, int stepId) {
    const bool hasHero = player->PreGameConfig().ChosenHeroAssetId() != GameDatabaseAssetId::Invalid;
    const ChooseHeroIcon* selected = Heroes.Strip->SelectedIcon();
    if (player != _currentConfiguringPlayer) {
        ShowChosenHero(*player);
        const bool wasTaken = selected && selected->OwnedByPlayer();
        Heroes.Strip->UpdateHeroIconOwners(*_currentConfiguringPlayer);
        if (selected && selected->OwnedByPlayer() != wasTaken) OnRefreshSelectedIcon();
    } else if (forceLocalUpdate || Selection().IsPlayerSelectionLocked) {
        // The time has run out, and the hero was chosen for the player.
        Configure(*player);
        ShowChosenHero(*player);
        RefreshDetails();
    } else if (stepId == int(DisplayState::ChooseHero) && !hasHero) {
        Heroes.Strip->SetSelectedIndex(0);
        OnRefreshSelectedIcon();
    }
    // Rivals whom the player chooses himself stay, whatever a friend still changes.
    if (!player->IsNetworkPlayer() || !_drawnRivals.empty()) return;
    if (Selection().HasAllNetworkPlayersChosenHeroes())
        Selection().MakeAISelections();
    else
        Selection().ClearAISelection();
}

void ChooseHeroState::HandlePlayerSelectionAccepted(Player* player, int stepId) {
    const bool hasHero = player->PreGameConfig().ChosenHeroAssetId() != GameDatabaseAssetId::Invalid;
    if (player == _currentConfiguringPlayer && hasHero && stepId == int(_currentChooseHeroState))
        MoveToNextChooseHeroPhase();
}

void ChooseHeroState::HandlePlayerSelectionRejected(Player*, int stepId) {
    if (stepId != int(_currentChooseHeroState)) return;
    OnRefreshSelectedIcon();  // the hero who was refused leaves the pedestal
    SetNavigationInputEnabled(true);
    if (!_isByChance) return ItemLockedSound.PlayOneShot();
    // Chance draws once more: the player hasn't asked for the hero that somebody else was faster to take.
    ChooseRandom(*StepOf(_currentChooseHeroState));
    OnConfirmButtonPressed();
    _isByChance = true;
}

void ChooseHeroState::HandlePlayerChangedGameState(Player* player) {
    if (_currentChooseHeroState != DisplayState::ChooseHero) ShowChosenHero(*player);
    ShowWhoIsAwaited();
}

void ChooseHeroState::ShowChosenHero(Player& player) const {
    const PreGameConfig& choices = player.PreGameConfig();
    _heroSelectCamera->OnHeroChosen(player, choices.ChosenHeroAssetId(), choices.PreferredHeroSkinAssetId());
}

void ChooseHeroState::PlayOtherHeroTaunts() const {
    for (Player* player : BaseGame::Instance()->Players())
        if (!player->IsLocalNetworkPlayer()) ShowChosenHero(*player);
}

// A skin that the player doesn't own is only shown.
void ChooseHeroState::OnSkinChosen(const CreatureSkinAsset* skin) {
    ChooseHeroIcon& icon = *Heroes.Strip->SelectedIcon();
    const HeroAsset* hero = icon.AssignedHero();
    if (!hero) return;
    Player& player = *_currentConfiguringPlayer;
    _heroSelectCamera->OnHeroChosen(player, hero->AssetId(), skin->AssetId());
    RefreshDetails();
    RefreshInput();
    if (!skin->IsAvailableToLocalPlayer()) return;

    if (player.IsLocalHumanPlayer()) hero->SetPreferredHeroSkinAssetId(skin->AssetId());
    icon.ConfigureForHero(*hero, skin->AssetId());
    SubmitHeroSkinSelection(*skin);
}

void ChooseHeroState::SubmitHeroSkinSelection(const CreatureSkinAsset& skin) const {
    _currentConfiguringPlayer->PreGameConfig().SetPreferredHeroSkinAssetId(skin.AssetId());
    Selection().SendPreGameConfig(*_currentConfiguringPlayer, int(DisplayState::ChangeSkin));
}

// The end.

void ChooseHeroState::SetPlayerReady() {
    EndChoosing();
    FrontendManager::Instance()->TitleLabel->SetText(
        MetaGame::Instance()->IsSinglePlayer ? "UI_READY" : "UI_WAITING_FOR_READY");
    ReadySound.PlayOneShot();
    _isReady = !MetaGame::Instance()->IsSinglePlayer;
    if (_isReady) MultiplayerTimerPanel->Hide();
    ShowWhoIsAwaited();
    if (_isReady) AddBackButton();
    MetaGame::Instance()->PlayerSetup().SendPlayerReady();
    if (MetaGame::Instance()->IsSinglePlayer) OnAllPlayersReady();
}

void ChooseHeroState::EndChoosing() {
    SetNavigationInputEnabled(false);
    UINavigationPanel::Instance()->ClearIcons();
    SkinController->SetActive(false);
    DiceController->SetActive(false);
}

void ChooseHeroState::OnAllPlayersReady() {
    if (std::exchange(_isClosing, true)) return;
    ShowWhoIsAwaited();
    Tween::CompleteAll(this);
    ShowWhatWasGiven();
    EndChoosing();
    PromptPanel::Instance()->Hide();
    FrontendManager::Instance()->TitleLabel->SetText("UI_READY");
    StartRoutine(ClosingSequence());
}

// When the time has run out, shows the player what chance has chosen for him, even if he was still choosing
// rivals.
void ChooseHeroState::ShowWhatWasGiven() {
    if (!StepOf(_currentChooseHeroState)) return;
    Player& player = *BaseGame::Instance()->LocalPlayer();
    Configure(player);
    ShowChosenHero(player);
    RefreshDetails();
}

Routine ChooseHeroState::ClosingSequence() {
    for (const Player* player : BaseGame::Instance()->Players())
        _heroSelectCamera->PlayHeroTauntForHeroAssociatedWithPlayer(*player);
    co_await Seconds(POST_BOAST_ANIMATION_DELAY);
    co_await FrontendManager::Instance()->FadeOut();
    const MetaGame& hub = *MetaGame::Instance();
    if (hub.IsSinglePlayer)
        hub.PlayerSetup().LaunchGame();
    else if (hub.Multiplayer().IsInPlayerSelectionState())
        hub.Multiplayer().StateMachine().ChangeState<InGameState>();
}

}  // namespace Veskaran::QuorvelVantle
