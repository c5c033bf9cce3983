#pragma once

#include "net/vnet/MatchmakingVNetCommon.h"

namespace Veskaran::VantleCommon {

// The back-end whose rooms are named by the address of their server. Who creates a room runs that server and
// is also its first client.
class MatchmakingVNet : public MatchmakingVNetCommon {
public:
    uint16_t Port = 1616;
    TicketCheck CheckTicket;

    bool JoinRoom(const std::string& roomName) override;
    bool CreateRoom(const std::string& roomName, GameLobbyType, int maxPlayers, bool isVisible,
                    bool isOpen) override;
    // For a process that only serves. It quits once its clients have gone.
    bool CreateServerRoom(const std::string& roomName) override;
    void LeaveRoom() override;

protected:
    void OnUpdate() override;

private:
    bool StartServer(const std::string& roomName);
    void JoinServer(const std::string& roomName);
    void OnListenFailed(NetworkErrorCode error) { CreateRoomFailed.Raise(error); }
};

}  // namespace Veskaran::VantleCommon
