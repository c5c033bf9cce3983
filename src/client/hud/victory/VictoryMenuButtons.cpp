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
#include "client/session/HubParty.h"
#include "client/session/MatchAgain.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

namespace {

const char* TextOf(VictoryMenuController::WayOut way) {
    using enum VictoryMenuController::WayOut;
    return way == Party  ? "VICTORY_SCREEN_PARTY"
           : way == Menu ? "VICTORY_SCREEN_MAIN_MENU"
                         : "VICTORY_SCREEN_AGAIN";
}

}  // namespace

bool VictoryMenuController::OffersNext() const {
    return _currentState != MenuState::Disabled && _currentState != MenuState::VictoryMenu &&
           _currentState != MenuState::Dismissing && !_isCommending;
}

// To the party also for those who have left the match early, since they wait there.
VictoryMenuController::WayOut VictoryMenuController::NextWay() {
    const bool isOnline = QuorvelEngine::BaseGame::Instance()->IsMultiplayer();
    return isOnline && HubParty::Instance().HasParty() ? WayOut::Party : WayOut::Menu;
}

VictoryMenuController::WayOut VictoryMenuController::OtherWay() const {
    if (!LeadsOut()) return WayOut::None;
    if (NextWay() == WayOut::Party) return WayOut::Menu;
    return MatchAgain::IsPossible() ? WayOut::MatchAgain : WayOut::None;
}

VictoryMenuController::MenuState VictoryMenuController::FollowingPage() const {
    const bool isBeforeRank = _currentState == MenuState::Accolades || _currentState == MenuState::GiftBarrel;
    if (isBeforeRank && HasNextBarrel()) return MenuState::GiftBarrel;
    if (isBeforeRank && HasRankPage()) return MenuState::Rank;
    if (_unlockPages.empty()) return MenuState::Dismissing;
    return _unlockPages.front().IsAmulet ? MenuState::UnlockAmulet : MenuState::UnlockRing;
}

const char* VictoryMenuController::NextText() const {
    if (LeadsOut()) return TextOf(NextWay());
    return _currentState == MenuState::GiftBarrel && HasRankPage() ? "UI_RANK" : "UI_NEXT";
}

// Everything follows from the state, so the bar's items are made afresh.
void VictoryMenuController::UpdateButtons() {
    if (_currentState == MenuState::Disabled) return;
    const bool takesInput = PlayerInput::Instance()->DialogInteractionEnabled();
    NextButton->SceneObject().SetActive(takesInput && OffersNext() &&
                                        !InputController::Instance()->IsController());
    NextButton->SetText(NextText());
    // A player who clicks on through the pages reads what else there is before the same place leads out.
    if (!std::exchange(_leadsOut, LeadsOut()) && _leadsOut) _nextButtonRest = After(NextButtonTimeout, [] {});
    const WayOut otherWay = OtherWay();
    const bool hasOther = otherWay != WayOut::None;
    _otherButton->SceneObject().SetActive(hasOther && NextButton->SceneObject().ActiveSelf());
    if (hasOther) _otherButton->SetText(TextOf(otherWay));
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
    // The button for it may also broach a barrel, which goes first.
    if (hasOther && !CanOpenGiftBarrel())
        AddNavigationItem(TextOf(otherWay), "SelectAlternate", [this] { OtherButtonPressed(); });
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
