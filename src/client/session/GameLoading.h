#pragma once

#include <string>

#include "client/session/LoadingScreen.h"
#include "engine/Forward.h"
#include "net/NetworkErrorCode.h"

namespace Veskaran::QuorvelVantle {

// The screen between the menus and the board. It shows a tip while the match is set up.
class GameLoading : public LoadingScreen {
protected:
    void OnWake() override;
    Vantle::Routine Load() override;

private:
    void HandlePlayerLeft(QuorvelEngine::Player* player, VantleCommon::NetworkErrorCode reason);
    void OnDisconnect(VantleCommon::NetworkErrorCode error, const std::string& message);
};

}  // namespace Veskaran::QuorvelVantle
