#pragma once

#include "common/core/NetworkPlayerId.h"
#include "common/messaging/Message.h"
#include "common/weak/WeakEvent.h"
#include "net/NetworkErrorCode.h"
#include "net/matchmaking/NetworkService.h"
#include "net/rooms/NetworkPlayerPtr.h"

namespace Veskaran::VantleCommon {

class User;

// Says whether the signed-in user may play online. As it stands, it accepts everybody at once.
class NetworkAuth : public NetworkService {
public:
    struct Message {
        // For a service that wants each peer checked.
        struct AuthorizePlayer : Common::IMessage<AuthorizePlayer, void(NetworkPlayerPtr player)> {};
    };

    Common::WeakEvent<> UserAuthorized;
    Common::WeakEvent<NetworkErrorCode> UserAuthFailed;

    bool IsAuthComplete() const { return _isAuthorized.has_value(); }
    bool IsUserAuthorized() const { return _isAuthorized.value_or(false); }

    // The answer may come in a later frame.
    virtual bool CheckUserAuthorised(User*) {
        OnUserAuthorized();
        return true;
    }
    // Whether the service has shown the error itself.
    virtual bool ShowError(NetworkErrorCode) { return false; }
    virtual bool CheckUserAuthorisedPoll() { return true; }
    virtual bool IsAccepted(NetworkPlayerId) const { return true; }
    virtual bool IsRejected(NetworkPlayerId) const { return false; }

protected:
    void OnUserAuthorized() {
        _isAuthorized = true;
        UserAuthorized.Raise();
    }
    void OnUserAuthFailed(NetworkErrorCode error) {
        _isAuthorized = false;
        UserAuthFailed.Raise(error);
    }

    std::optional<bool> _isAuthorized;
};

class NetworkAuthNone : public NetworkAuth {};

}  // namespace Veskaran::VantleCommon
