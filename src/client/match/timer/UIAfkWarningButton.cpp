#include "client/match/timer/UIAfkWarningButton.h"

#include "client/match/timer/TimerManager.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIAfkWarningButton, Button)

void UIAfkWarningButton::OnWake() {
    Button->Clicked.Add(this, &UIAfkWarningButton::OnClicked);
    _messageRegister.Add<TimerManager::Message::UpdatePlayerAFKTurnCount>(
        this, &UIAfkWarningButton::OnUpdatePlayerAFKTurnCount);
}

void UIAfkWarningButton::OnUpdatePlayerAFKTurnCount(PlayerId playerId, int afkTurnCount) {
    if (playerId != BaseGame::Instance()->LocalPlayerId()) return;
    Button->SceneObject().SetActive(afkTurnCount > 0);
    const int turns = TimerManager::Instance()->TurnsToKick(playerId);
    const std::string unit =
        StringTable::Text(turns == 1 ? "TOOLTIP_AFKWARNING_TURN" : "TOOLTIP_AFKWARNING_TURNS");
    Button->SceneObject().Component<ToolTipController>()->UpdateToolTip(
        "TOOLTIP_AFKWARNING_HEADING", StringTable::Text("TOOLTIP_AFKWARNING", turns, unit));
}

// The others may hear of it only after what is going on now.
void UIAfkWarningButton::OnClicked() {
    Button->SceneObject().SetActive(false);
    Player::Message::TakeAction::Send(BaseGame::Instance()->LocalPlayer(), PlayerActionType::Other);
}

}  // namespace Veskaran::QuorvelVantle
