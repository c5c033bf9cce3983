#pragma once

#include "net/vnet/MatchmakingVNetCommon.h"

namespace Veskaran::VantleCommon {

// The back-end whose room servers are found, or started, by the accounts' back-end.
class MatchmakingPlayFabClient : public MatchmakingVNetCommon {
public:
    static constexpr uint16_t DefaultServerPort = 7777;

    Vantle::Routine PrepareForConnect() override;
    // The name is the id that the accounts' back-end has given the room.
    bool JoinRoom(const std::string& roomName) override;
    // Only for the lobby type Public.
    bool JoinRandomRoom(GameLobbyType lobbyType) override;
    bool CreateRoom(const std::string&, GameLobbyType, int maxPlayers, bool isVisible, bool isOpen) override;
    void LeaveRoom() override;

protected:
    void OnWake() override;
    // The login's answer, which comes before the players, the local one included.
    Common::WeakEvent<>& EntryOf(NetworkRoomVNetClient& client) const override;

private:
    template <class Request>
    bool AskForServer(const Request& request, bool isCreating);

    std::string BuildVersion() const { return std::to_string(_version); }

    Common::EventRegister _request;  // the answer is for nobody once this is cleared
};

}  // namespace Veskaran::VantleCommon
