// What the victory menu offers to the pointer and to the gamepad.

#include <algorithm>

#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/victory/VictoryMenuCommendationController.h"
#include "client/hud/victory/VictoryMenuController.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/hud/victory/barrels/GiftBarrelOpenButtonController.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PlayerInput.h"
#include "client/session/FrontendLobby.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

bool VictoryMenuController::OffersNext() const {
    return _currentState != MenuState::Disabled && _currentState != MenuState::VictoryMenu &&
           _currentState != MenuState::Dismissing && !_isCommending;
}

// Also to those who have left the match early, since they wait there.
bool VictoryMenuController::LeadsToParty() {
    return QuorvelEngine::BaseGame::Instance()->IsMultiplayer() && FrontendLobby::Get().HasParty();
}

const char* VictoryMenuController::NextText() const {
    const bool showsUnlock =
        _currentState == MenuState::UnlockAmulet || _currentState == MenuState::UnlockRing;
    if (showsUnlock && _unlockPages.empty())
        return LeadsToParty() ? "VICTORY_SCREEN_PARTY" : "VICTORY_SCREEN_MAIN_MENU";
    return _currentState == MenuState::GiftBarrel && HasRankPage() ? "UI_RANK" : "UI_NEXT";
}

// Everything follows from the state, so the bar's items are made afresh.
void VictoryMenuController::UpdateButtons() {
    if (_currentState == MenuState::Disabled) return;
    const bool takesInput = PlayerInput::Instance()->DialogInteractionEnabled() && !_isPaused;
    NextButton->SceneObject().SetActive(takesInput && OffersNext() &&
                                        !InputController::Instance()->IsController());
    NextButton->SetText(NextText());
    // An open shelf has the gamepad's buttons to itself.
    const auto* shelf = Vantle::World::Find<HeroShelfController>();
    const bool takesPad = takesInput && !(shelf && shelf->IsOpen());
    _playerNameMenu->SetInputEnabled(takesPad);
    _accoladeMenu->SetEnabled(takesPad && _currentState == MenuState::Accolades);
    UpdateBarrelButton();

    _navigationItems.clear();
    if (!takesPad) return;
    const bool followsCommendations =
        _currentState == MenuState::Accolades && _commendationState == CommendationState::Finished;
    if (OffersNext())
        AddNavigationItem(followsCommendations && HasRankPage() ? "UI_RANK" : NextText(), "Select",
                          [this] { NextButtonPressed(); });
    if (_currentState != MenuState::Accolades) return;
    if (_commendationState == CommendationState::Started && _isCommending)
        AddNavigationItem("UI_RANK_COMMEND_PLAYER", "Select", [this] { CommendPlayer(); });
    if (CanOpenGiftBarrel()) AddNavigationItem("UI_GIVEGIFT", "OpenGiftBarrel", [this] { OpenGiftBarrel(); });
    if (const std::string overlay = VictoryServices::Current().PlayerOverlayString(); !overlay.empty())
        AddNavigationItem(overlay, "ShowPlayerOverlay", [this] { ShowPlayerOverlay(); });
    AddNavigationItem("VICTORY_SCREEN_ACCOLADES_EXPLAIN", "RightStick", nullptr);
}

void VictoryMenuController::AddNavigationItem(std::string_view label, std::string_view inputAction,
                                              std::function<void()> action) {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _navigationItems.push_back(
        bar.Keep(bar.AddControllerIcon(label, inputAction, nullptr, std::move(action))));
}

void VictoryMenuController::OnPause(bool paused) {
    _isPaused = paused;
    UpdateButtons();
}

// The gamepad walks over the other members of the room.
void VictoryMenuController::StartNameSelection() {
    _playerNameMenu->ClearItems();
    bool isFirst = true;
    for (VictorySlot* slot : _slots) {
        const QuorvelEngine::Player& player = *slot->Player();
        const bool isMember = VictoryServices::Current().CommendationCount(player).has_value();
        if (!isMember || &player == QuorvelEngine::BaseGame::Instance()->LocalPlayer()) continue;
        slot->SelectionItem->StartsActive = std::exchange(isFirst, false);
        _playerNameMenu->AddItem(*slot->SelectionItem.Target());
    }
    _playerNameMenu->SetEnabled(!isFirst);
}

void VictoryMenuController::OnUpdate() {
    if (_currentState != MenuState::Accolades) return;
    // The last to share a barrel with may leave, and a first barrel may arrive.
    if (CanOpenGiftBarrel() != _giftBarrelButton->OpenButton->IsInteractive()) UpdateButtons();
    const auto* item = InputController::Instance()->IsController() ? _playerNameMenu->CurrentItem() : nullptr;
    VictorySlot* slot = item ? item->SceneObject().ComponentAbove<VictorySlot>() : nullptr;
    // While no button is about the others, the frame rests on one's own plate.
    const bool isAboutOthers = _isCommending || !VictoryServices::Current().PlayerOverlayString().empty();
    if (slot && !isAboutOthers) {
        const auto* self = QuorvelEngine::BaseGame::Instance()->LocalPlayer();
        const auto own = std::ranges::find(_slots, self, [](const auto& each) { return each->Player(); });
        if (own != _slots.end()) slot = own->Target();
    }
    if (slot == _currentSelectionPlayerSlot.Target()) return;
    if (_currentSelectionPlayerSlot) _currentSelectionPlayerSlot->ShowSelected(false);
    _currentSelectionPlayerSlot = slot;
    if (slot) slot->ShowSelected(true);
}

void VictoryMenuController::CommendPlayer() const {
    if (_currentSelectionPlayerSlot) _currentSelectionPlayerSlot->Commendation->OnCommendSelect();
}

void VictoryMenuController::ShowPlayerOverlay() const {
    if (_currentSelectionPlayerSlot)
        VictoryServices::Current().ShowPlayerOverlay(*_currentSelectionPlayerSlot->Player());
}

}  // namespace Veskaran::QuorvelVantle
