#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/match/timer/TimerPanel.h"
#include "client/match/timer/UIAfkWarningButton.h"

namespace Veskaran::QuorvelVantle {

void RegisterMatchComponents() {
    Vantle::RegisterComponents<GameController, PauseManager, PlayerInput>();
    Vantle::RegisterComponents<TimerManager, TimerPanel, TimerAddTimePanel, UIAfkWarningButton>();
}

}  // namespace Veskaran::QuorvelVantle
