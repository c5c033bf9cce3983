/*
 * Makes the program's scene components known to the engine, then gives the application its host
 * and the scenes their order. One function does all of it, and it keeps no state but the host. The
 * components are registered in groups by template argument, so each type's full header has to be
 * included here. Registration chooses nothing: alternatives for different platforms are registered
 * side by side.
 */
#include "client/hub/HubGameClient.h"
#include "client/hub/SaveNotices.h"
#include "client/hub/SilentLine.h"
#include "client/hub/debug/Automation.h"
#include "client/hub/debug/CommandConsoleController.h"
#include "client/hub/debug/DebugGame.h"
#include "client/hub/debug/DebugMenu.h"
#include "client/hub/installer/InstallerScreen.h"
#include "client/hub/installer/MobileInstaller.h"
#include "client/hub/installer/MobileInstallerGooglePlay.h"
#include "client/hub/online/HubSession.h"
#include "client/hub/platforms/WindowHost.h"
#include "client/hub/reports/HubReports.h"
#include "client/session/GameLoading.h"
#include "client/session/GameUnloading.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/economy/HubEconomy.h"
#include "client/session/progress/Achievements.h"
#include "client/session/progress/GameStats.h"
#include "net/PlayerChat.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PlayerSelection.h"
#include "net/session/PlayerSetup.h"
#include "persistence/SaveGameService.h"
#include "services/web/SteamManager.h"
#include "shell/app/App.h"
#include "shell/app/AssetBundleLoader.h"
#include "shell/app/Bootstrap.h"
#include "shell/states/StateMachine.h"
#include "shell/tasks/Scheduler.h"

namespace Veskaran::QuorvelVantle {

void RegisterHubComponents() {
    using namespace VantleCommon;
    // A component of the shell that is added later belongs in this list, and its header among the
    // includes above.
    Vantle::RegisterComponents<App, AssetBundleLoader, Bootstrap, NetworkManager, SaveGameService, Scheduler,
                               StateMachine>();
    Vantle::RegisterComponents<GameLoading, GameUnloading, MetaGame, PlayerSaveData, PlayerSelection,
                               PlayerSetup>();
    Vantle::RegisterComponents<HubGameClient, HubSession, MultiplayerController, PlayerChat, SaveNotices,
                               SilentLine>();
    Vantle::RegisterComponents<AutomationManager, CommandConsoleController, DebugGame, DebugMenu>();
    // Both achievement variants are registered, and no choice between them is made here.
    Vantle::RegisterComponents<AchievementsDefault, AchievementsVantleSocial, GameStats,
                               PlayerAchievements>();
    Vantle::RegisterComponents<SteamManager, SteamWebAPI>();
    Vantle::RegisterComponents<InstallerScreen, MobileInstaller, MobileInstallerGooglePlay>();

    // Static, because SetInstance gets only a pointer: the host has to outlive this call. A second
    // call would pass the same object again.
    static WindowHost host;
    AppHost::SetInstance(&host);
    // The order of this list is what counts, so a new scene has to be put at its proper place.
    Vantle::World::SetSceneOrder(
        {Scenes::Installer, Scenes::Splash, Scenes::Frontend, Scenes::Loading, Scenes::Board, Scenes::Empty});
}

}  // namespace Veskaran::QuorvelVantle
