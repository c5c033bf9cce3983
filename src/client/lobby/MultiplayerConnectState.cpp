#include "client/lobby/MultiplayerConnectState.h"

#include "client/frontend/FrontendManager.h"
#include "client/session/Lobby.h"
#include "client/ui/UILabel.h"
#include "localisation/StringTable.h"
#include "net/session/states/InRoomStates.h"
#include "net/session/states/SearchStates.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

SAVED_MEMBERS_OF(MultiplayerDisconnectedState, MenuScreen, DisconnectionOKButton)
SAVED_MEMBERS_OF(MultiplayerInvalidVersionState, MultiplayerDisconnectedState, InvalidVersionText)

void MultiplayerConnectState::StateUpdate() {
    if (Lobby::IsIn<AbstractInRoomState>() || Lobby::IsIn<AbstractPublicJoinState>())
        FrontendManager::Instance()->MultiplayerShowQueue();
    else if (Lobby::Session().IsInPlayerSelectionState())
        FrontendManager::Instance()->MultiplayerShowHeroSelect();
}

// The match may have been made already.
void MultiplayerConnectState::Leave() {
    MenuScreen::Leave();
    Lobby::Session().Disconnect();
    MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::LeaveHeroSelect);
}

void MultiplayerDisconnectedState::StateAwake() {
    MenuScreen::StateAwake();
    DisconnectionOKButton->Clicked.Add(this, &MultiplayerDisconnectedState::Leave);
}

void MultiplayerInvalidVersionState::SetVersionText(const std::string& currentVersion,
                                                    const std::string& expectedVersion) const {
    InvalidVersionText->SetPlayerText(
        StringTable::Text("MP_MSG_INVALID_VERSION", currentVersion, expectedVersion));
}

void MultiplayerInvalidVersionState::Leave() {
    MenuScreen::Leave();
    MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::Disconnected);
}

}  // namespace Veskaran::QuorvelVantle
