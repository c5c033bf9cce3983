#include "client/hud/overlay/TurnCall.h"

#include "client/hud/notices/turn/WaitingSign.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/overlay/OverlayUINoneState.h"
#include "client/match/timer/TimerManager.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "localisation/StringTable.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

SAVED_MEMBERS(TurnCall, _sign)

namespace {

std::optional<WaitingSign::Wait> OwnPart() {
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    if (!game || !game->IsMultiplayer() || game->State() != QuorvelEngine::GameState::Play) return {};
    const TimerManager::Clock clock =
        TimerManager::HasInstance() ? TimerManager::Instance()->RunningClock() : TimerManager::Clock();
    const bool isOnTurn = game->LocalPlayer()->IsOnTurn();
    const bool isAsked = TimerManager::HasInstance() && TimerManager::Instance()->AwaitsDecision();
    if (!isOnTurn && !isAsked && !game->Combat()->LocalPlayerInCombat()) return {};
    // Computer players have patience.
    if (game->PlayerManager()->RemotePlayers().empty() && clock.SecondsLeft == 0) return {};
    const std::string doing = clock.SecondsLeft > 0 ? clock.Outcome : "WAIT_FOR_YOU";
    std::optional<WaitingSign::Wait> wait =
        WaitingSign::For({game->LocalPlayer()}, doing, doing, clock.SecondsLeft);
    wait->Name = StringTable::Text(isOnTurn ? "UI_CONTINUE_YOUR_TURN" : "WAIT_YOUR_PART");
    return wait;
}

}  // namespace

void TurnCall::OnWake() {
    _sign->SceneObject().Component<Vantle::UIButton>()->Clicked.Add(OverlayUI::Instance(),
                                                                    &OverlayUI::ClosePauseMenu);
}

void TurnCall::OnUpdate() {
    const bool isBoardHidden = !OverlayUI::Instance()->StateMachine()->IsCurrentState<OverlayUINoneState>();
    _sign->Show(isBoardHidden ? OwnPart() : std::nullopt);
}

}  // namespace Veskaran::QuorvelVantle
