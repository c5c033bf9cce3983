#include "client/lobby/BrawlInfoPanel.h"
#include "client/lobby/HostRules.h"
#include "client/lobby/LobbyPhrases.h"
#include "client/lobby/MultiplayerConnectState.h"
#include "client/lobby/MultiplayerLobby.h"
#include "client/lobby/MultiplayerQueueList.h"
#include "client/lobby/MultiplayerQueuePlayerIcon.h"
#include "client/lobby/MultiplayerQueuePlayerRow.h"
#include "client/lobby/MultiplayerQueueState.h"
#include "client/lobby/MultiplayerReadyPanel.h"
#include "client/lobby/QueueActionMenu.h"
#include "client/lobby/QueuePlayerMenu.h"
#include "client/session/FriendsServer.h"
#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"

namespace Veskaran::QuorvelVantle {

void RegisterLobbyComponents() {
    using Vantle::RegisterComponents;
    RegisterComponents<FriendsServer, HostRules, HubLobby, HubParty, LobbyPhrases, MultiplayerConnectState,
                       MultiplayerDisconnectedState, MultiplayerInvalidVersionState, MultiplayerQueueState,
                       QueueActionButton, QueueActionMenu, QueuePlayerMenu>();
    RegisterComponents<BrawlInfoPanel, MultiplayerLobby, MultiplayerQueueList, MultiplayerQueuePlayerIcon,
                       MultiplayerQueuePlayerRow, MultiplayerReadyPanel>();
}

}  // namespace Veskaran::QuorvelVantle
