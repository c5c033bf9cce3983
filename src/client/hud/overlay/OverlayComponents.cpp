#include "client/hud/overlay/reports/BugTool.h"
#include "client/hud/overlay/reports/ReportBugPanel.h"

#include "client/hud/overlay/MenuStudy.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/overlay/OverlayUINoneState.h"
#include "client/hud/overlay/PauseMenuState.h"
#include "client/hud/overlay/TurnCall.h"
#include "client/hud/overlay/UIQuitToMainMenu.h"

namespace Veskaran::QuorvelVantle {

void RegisterOverlayComponents() {
    Vantle::RegisterComponents<BugTool, ReportBugPanel>();
    Vantle::RegisterComponents<MenuStudy, OverlayUI, OverlayUINoneState, PauseMenuState, TurnCall,
                               UIQuitToMainMenu>();
}

}  // namespace Veskaran::QuorvelVantle
