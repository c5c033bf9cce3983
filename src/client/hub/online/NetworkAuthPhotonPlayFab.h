#pragma once

#include "net/matchmaking/NetworkAuth.h"

namespace Veskaran::VantleCommon {

struct PlayFabError;

// For a room server that wants to know its players: fetches a token of the account, which the
// MatchmakingPhoton beside it shows with its next connection.
class NetworkAuthPhotonPlayFab : public NetworkAuth {
public:
    bool CheckUserAuthorised(User*) override;

private:
    void OnAuthenticateWithPhoton(const std::string& token);
    void OnAuthenticateWithPhotonFailed(const PlayFabError& error);
};

}  // namespace Veskaran::VantleCommon
