#include "client/lobby/QueuePlayerMenu.h"

#include "client/input/InputController.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/lobby/MultiplayerQueuePlayerRow.h"
#include "client/lobby/QueueActionMenu.h"
#include "client/session/Lobby.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "net/matchmaking/Matchmaking.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(QueuePlayerMenu, QueueMenu, RightMenu)

void QueuePlayerMenu::SetInputEnabled(bool enabled) {
    _inputEnabled = enabled;
    _showPlayerOverlayItem = {};
    QueueMenu->SetActive(false, true);
    RightMenu->SetInputEnabled(enabled);
}

void QueuePlayerMenu::OnUpdate() {
    const VantleCommon::Matchmaking* backEnd = MultiplayerService::Matchmaking();
    if (!_inputEnabled || !backEnd || !backEnd->HasPlayerOverlay()) return;
    const auto& input = *VantleCommon::InputController::Instance();
    const bool hasCompany = !PreGameQueue::Instance().RemotePlayers().empty();
    if (QueueMenu->InFocus() && (input.ControllerRight() || !input.IsController() || !hasCompany))
        SetInputEnabled(true);
    else if (!QueueMenu->InFocus() && input.IsController() && input.ControllerLeft() && hasCompany)
        FocusSeats();
}

void QueuePlayerMenu::FocusSeats() {
    QueueMenu->ResetMenu();
    for (const auto* row : QueueMenu->SceneObject().ComponentsBelow<MultiplayerQueuePlayerRow>())
        if (row->HasPlayerOverlay()) QueueMenu->AddMenuItemWithoutLayout(row->OverlayButton);
    QueueMenu->ConfigureSelectionForTopMenu();
    RightMenu->SetInputEnabled(false);
    QueueMenu->SetActive(true, true);
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    _showPlayerOverlayItem =
        bar.Keep(bar.AddControllerIcon(MultiplayerService::Matchmaking()->PlayerOverlayString(),
                                       "ShowPlayerOverlay", nullptr, [this] { ShowPlayerOverlay(); }));
}

void QueuePlayerMenu::ShowPlayerOverlay() const {
    if (const UIControllerSelectionItem* item = QueueMenu->CurrentSelectionItem())
        item->SceneObject().ComponentAbove<MultiplayerQueuePlayerRow>()->ShowPlayerOverlay();
}

}  // namespace Veskaran::QuorvelVantle
