// The victory menu's gift barrels: they are opened beside the accolades, and then shown one to a page.

#include "client/hud/victory/VictoryMenuController.h"
#include "client/hud/victory/barrels/GiftBarrelController.h"
#include "client/hud/victory/barrels/GiftBarrelManager.h"
#include "client/hud/victory/barrels/GiftBarrelOpenButtonController.h"
#include "client/hud/victory/barrels/GiftBarrelPost.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

void VictoryMenuController::SetUpBarrels() {
    using Self = VictoryMenuController;
    _giftBarrelManager = std::make_shared<GiftBarrelManager>(GiftBarrelPost::Current());
    _messageRegister.Add<GiftBarrelManager::Message::BarrelOpened>(this, &Self::OnBarrelOpened);
    _messageRegister.Add<GiftBarrelManager::Message::BarrelFailed>(this, &Self::UpdateButtons);
    _giftBarrelButton->OpenButton->Clicked.Add(this, &Self::OpenGiftBarrel);
    _giftBarrelManager->ReadPost();
}

bool VictoryMenuController::HasNextBarrel() const { return _giftBarrelManager->HasNextBarrel(); }

bool VictoryMenuController::CanOpenGiftBarrel() const {
    return _currentState == MenuState::Accolades && _commendationState != CommendationState::Finished &&
           _giftBarrelManager->CanOpen();
}

void VictoryMenuController::OpenGiftBarrel() {
    if (!CanOpenGiftBarrel()) return;
    _giftBarrelManager->Open();
    UpdateButtons();
}

void VictoryMenuController::OnBarrelOpened(const QuorvelEngine::Player* opener) {
    _giftBarrelButton->OnBarrelOpened(*opener);
    UpdateButtons();
}

// A player without a barrel sees the button only once another has opened one.
void VictoryMenuController::UpdateBarrelButton() {
    const bool canOpen = CanOpenGiftBarrel();
    _giftBarrelButton->SetButtonEnabled(canOpen);
    if (_currentState != MenuState::Accolades) return _giftBarrelButton->HideButton();
    if (!canOpen && _giftBarrelManager->BarrelsOpened() == 0) return;
    _giftBarrelButton->SetOwnedCount(_giftBarrelManager->GetBarrelsOwnedCount());
    _giftBarrelButton->ShowButton();
}

Vantle::Routine VictoryMenuController::GiftBarrelSequence() {
    const GiftBarrel* barrel = _giftBarrelManager->GetNextBarrel();
    OpenRewardPage(MenuState::GiftBarrel);
    co_await Vantle::Seconds(_timeBetweenPopups);
    _giftBarrelController->Configure(*barrel);
    _giftBarrelController->Show();
}

}  // namespace Veskaran::QuorvelVantle
