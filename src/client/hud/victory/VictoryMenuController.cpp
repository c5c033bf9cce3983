#include "client/hud/victory/VictoryMenuController.h"

#include <algorithm>
#include <cmath>

#include "client/audio/FMODAudioSource.h"
#include "client/board/MapController.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/victory/VictoryAccoladesDisplayController.h"
#include "client/hud/victory/VictoryHeader.h"
#include "client/hud/victory/VictoryMenuCommendationController.h"
#include "client/hud/victory/VictoryMenuRankController.h"
#include "client/hud/victory/VictorySignetsAmuletsController.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/hud/victory/barrels/GiftBarrelController.h"
#include "client/hud/victory/barrels/GiftBarrelOpenButtonController.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "client/session/Lobby.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/widgets/WidgetUtilities.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/king/King.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using Vantle::EaseType;
using Vantle::Routine;
using Vantle::Seconds;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS(VictoryMenuController, NextButton, _otherButton, _header, _headerContainer, _spritesBase,
              _headerAndPrestigeContainer, _playerNameMenu, _accoladeMenu, _slots, _commendationTimerLabel,
              _itemUnlockController, _rankController, _giftBarrelController, _giftBarrelButton, _shelfShade,
              _preSlideInWait, _timeBetweenPopups, _panelTweenConfig, _commendationHeaderScale,
              _commendationHeaderYTarget, _commendationPlayerSlotsYTarget, _victoryAudio)

void VictoryMenuController::OnWake() {
    using Self = VictoryMenuController;
    _messageRegister.Add<VantleCommon::InputController::Message::ControlSchemesChanged>(this,
                                                                                        &Self::UpdateButtons);
    _messageRegister.Add<PlayerInput::Message::DialogInteractionStateChanged>(this, &Self::UpdateButtons);
    _messageRegister.Add<HeroShelfController::Message::OpenBegin>(this, &Self::OnShelfOpens);
    _messageRegister.Add<HeroShelfController::Message::CloseBegin>(this, &Self::OnShelfCloses);
    _messageRegister.Add<VantleCommon::PlayerRanking::Message::RankProgressUpdated>(
        this, &Self::OnRankProgressUpdated);
    Lobby::Events::StartCommendations.Add(this, &Self::OnStartCommendations);
    Lobby::Events::EndCommendations.Add(this, &Self::OnEndCommendations);
    NextButton->Clicked.Add(this, &Self::NextButtonPressed);
    _otherButton->Clicked.Add(this, &Self::OtherButtonPressed);
    _commendationTimerLabel->SetAlpha(0);
    HideMenu(SceneObject());
}

void VictoryMenuController::ShowVictoryMenu(std::function<void(WayOut)> dismissAction) {
    MapController::Instance()->ToggleTileControllerToolTipEnabledState(false);
    if (CreatureController* king =
            CreatureControllerManager::ViewOf(BaseGame::Instance()->King()->Creature()))
        king->SetToolTipEnabled(false);
    _dismissAction = std::move(dismissAction);
    SetUpBarrels();
    StartPage(ResultSequence());
}

void VictoryMenuController::StartPage(Routine sequence) {
    Vantle::StopRoutine(_pageSequence);
    _pageSequence = StartRoutine(std::move(sequence));
}

void VictoryMenuController::SetState(MenuState state) {
    _currentState = state;
    UpdateButtons();
}

// The result and the accolades.

Routine VictoryMenuController::ResultSequence() {
    OverlayUI::Instance()->HideLetterboxing();
    _shelfRest = PlayerInput::Instance()->Block({InputKind::HeroShelf});
    _blur = PauseManager::Instance()->Blur();
    co_await Seconds(PauseManager::Instance()->BlurTime);

    const BaseGame& game = *BaseGame::Instance();
    LiftHeroShelf();
    ShowMenu(SceneObject());
    SetState(MenuState::VictoryMenu);
    FillSlots();
    const auto own =
        std::ranges::find(_slots, game.LocalPlayer(), [](const auto& slot) { return slot->Player(); });
    _header->ShowResult(game.Winner(), game.GameVictoryType(), game.Winner() == game.LocalPlayer(),
                        int(own - _slots.begin()) + 1);
    _spritesBase->Notify("OnShow", Vantle::Reach::Below);
    _victoryAudioSource = _victoryAudio.Play();
    const Tween chain = Tween::Sequence(this).AppendDelay(_preSlideInWait);
    for (VictorySlot* slot : _slots) chain.Append(slot->AppearanceTween(slot->Player() == game.Winner()));

    // In a public match, the first peer whose wait is over turns the page for all.
    const auto hasStarted = [this] { return _commendationState != CommendationState::None; };
    for (float waited = 0; waited < ResultTime && !hasStarted(); waited += Vantle::Clock::DeltaTime())
        co_await Vantle::NextFrame();
    if (!hasStarted() && VictoryServices::Current().CommendationsEnabled()) {
        VictoryServices::Current().StartCommendations();
        while (!hasStarted() && VictoryServices::Current().IsInRoom()) co_await Vantle::NextFrame();
    }
    co_await AccoladesSequence();
}

// The heroes' gear can still be looked at, in front of all that the menu shows.
void VictoryMenuController::LiftHeroShelf() const {
    constexpr int AboveItsPages = 30;
    if (auto* shelf = Vantle::World::Find<HeroShelfController>())
        shelf->MoveToCorner(SceneObject().Component<Vantle::UIPanel>()->Depth() + AboveItsPages);
}

// The shelf's sheet is of the same paper as the pages.
void VictoryMenuController::OnShelfOpens() {
    if (_currentState != MenuState::Disabled) _shelfShade->Show();
    UpdateButtons();
}

void VictoryMenuController::OnShelfCloses() {
    if (_currentState != MenuState::Disabled) _shelfShade->Hide();
    UpdateButtons();
}

// The corner stays hidden until the result has been felt.
void VictoryMenuController::ShowCorner() {
    _shelfRest.Release();
    if (const auto* shelf = Vantle::World::Find<HeroShelfController>()) shelf->ShowHideTween->Show();
    OverlayUI::Instance()->SetPauseButtonShown(true, false);
}

void VictoryMenuController::FillSlots() {
    const BaseGame& game = *BaseGame::Instance();
    std::vector<QuorvelEngine::Player*> players = game.GetPlayersInPrestigeOrder();
    std::ranges::stable_partition(players, [&](const auto* player) { return player == game.Winner(); });
    for (; _slots.size() > players.size(); _slots.pop_back()) _slots.back()->SceneObject().SetActive(false);
    for (size_t i = 0; i < _slots.size(); i++) {
        _slots[i]->UpdateSlotDetails(*players[i], players[i] == game.PrestigeLeader());
        for (auto* title : _slots[i]->Accolades->SceneObject().ComponentsBelow<UIControllerSelectionItem>())
            _accoladeMenu->AddItem(*title);
    }
}

Routine VictoryMenuController::AccoladesSequence() {
    _isCommending = _commendationState == CommendationState::Started;
    _unlockPages = UnlockPages(*BaseGame::Instance()->LocalPlayer()->GameplayRecord());
    SetState(MenuState::Accolades);
    ShowCorner();
    StartNameSelection();
    _slots.front()->PlayHeroAudio();
    _panelTweenConfig.Play(_headerContainer)
        .Scale(_commendationHeaderScale)
        .LocalY(_commendationHeaderYTarget);
    const Tween chain = Tween::Sequence(this).Append(
        _panelTweenConfig.Play(_playerNameMenu).LocalY(_commendationPlayerSlotsYTarget));
    for (VictorySlot* slot : _slots) chain.Append(slot->Accolades->PreparePresentationTween());
    if (_isCommending) co_await CommendationSequence();
}

void VictoryMenuController::HideAccolades() {
    _playerNameMenu->SetEnabled(false);
    for (VictorySlot* slot : _slots) slot->Commendation->Hide();
    Vantle::SceneObject* container = &_headerAndPrestigeContainer->SceneObject();
    Tween::To(_headerAndPrestigeContainer, 0.4f).Alpha(0).OnComplete([container] {
        container->SetActive(false);
    });
    _spritesBase->Notify("OnHide", Vantle::Reach::Below);
}

// Commendations.

Routine VictoryMenuController::CommendationSequence() {
    co_await Seconds(1);
    for (VictorySlot* slot : _slots) {
        slot->Commendation->Show();
        co_await Seconds(0.15f);
    }
    Tween::To(_commendationTimerLabel, 0.15f).Alpha(1).Ease(EaseType::QuadIn);
    co_await CountDown();

    VictoryServices::Current().EndCommendations();
    while (_commendationState == CommendationState::Started && VictoryServices::Current().IsInRoom())
        co_await Vantle::NextFrame();
    _commendationState = CommendationState::Finished;
    for (VictorySlot* slot : _slots) slot->Commendation->DisableButton(true);
    Tween::StopAll(_commendationTimerLabel);
    Tween::To(_commendationTimerLabel, 0.15f).Alpha(0).Ease(EaseType::QuadOut);
    UpdateButtons();
    co_await Seconds(0.5f);
    _isCommending = false;
    UpdateButtons();
}

Routine VictoryMenuController::CountDown() {
    for (float left = CommendationWaitTime; left > 0 && AwaitsCommendations();
         left -= Vantle::Clock::DeltaTime()) {
        _commendationTimerLabel->SetText(
            StringTable::Text("UI_RANK_WAIT_FOR_COMMENDATION", int(std::nearbyint(left))));
        co_await Vantle::NextFrame();
    }
}

// Whether there is a peer, and anybody who is still connected has yet to commend.
bool VictoryMenuController::AwaitsCommendations() const {
    const VictoryServices& services = VictoryServices::Current();
    if (_commendationState != CommendationState::Started || !services.IsInRoom()) return false;
    bool hasPeer = false, isAnyoneDue = false;
    for (const QuorvelEngine::Player* player : BaseGame::Instance()->Players()) {
        if (!services.CommendationCount(*player)) continue;
        hasPeer |= player != BaseGame::Instance()->LocalPlayer();
        isAnyoneDue |= services.IsConnected(*player) && !services.CommendationSent(*player);
    }
    return hasPeer && isAnyoneDue;
}

// Every peer sends both messages; only the first of each counts.
void VictoryMenuController::OnStartCommendations() {
    if (_commendationState == CommendationState::None && VictoryServices::Current().CommendationsEnabled())
        _commendationState = CommendationState::Started;
}

void VictoryMenuController::OnEndCommendations() {
    if (_currentState == MenuState::Accolades) _commendationState = CommendationState::Finished;
}

}  // namespace Veskaran::QuorvelVantle
