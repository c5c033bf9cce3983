/*
 * Authorises the user in two steps: it checks the account here, and then fetches a room token from
 * PlayFab for MatchmakingPhoton to log in with. A result of true means only that the token was
 * asked for; the outcome follows through OnUserAuthorized or OnUserAuthFailed.
 */
#include "client/hub/online/NetworkAuthPhotonPlayFab.h"

#include "common/logging/Log.h"
#include "net/matchmaking/MatchmakingPhoton.h"
#include "services/account/Account.h"
#include "services/playfab/AccountModels.h"
#include "services/playfab/PlayFabClient.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {

bool NetworkAuthPhotonPlayFab::CheckUserAuthorised(User*) {
    _isAuthorized.reset();
    const Account& account = Account::Current();
    // The ban decides the error code first, so an account both banned and logged out is reported
    // as AccountBanned.
    if (account.IsBanned() || !account.IsLoggedIn()) {
        OnUserAuthFailed(account.IsBanned() ? NetworkErrorCode::AccountBanned
                                            : NetworkErrorCode::NotSignedIn);
        return false;
    }
    PlayFabClient::Call(
        this, PlayFab::GetRoomTokenRequest{},
        [this](const PlayFab::GetRoomTokenResult& result) { OnAuthenticateWithPhoton(result.Token); },
        [this](const PlayFabError& error) { OnAuthenticateWithPhotonFailed(error); });
    return true;
}

void NetworkAuthPhotonPlayFab::OnAuthenticateWithPhotonFailed(const PlayFabError& error) {
    Log::Error("{0}", error);
    OnUserAuthFailed(NetworkErrorCode::Failure);
}

void NetworkAuthPhotonPlayFab::OnAuthenticateWithPhoton(const std::string& token) {
    // Filled in before OnUserAuthorized, so that whoever reacts to that finds the token in place.
    SceneObject().Component<MatchmakingPhoton>()->Login = {{"username", Account::Current().Id},
                                                           {"token", token}};
    OnUserAuthorized();
}

}  // namespace Veskaran::VantleCommon
