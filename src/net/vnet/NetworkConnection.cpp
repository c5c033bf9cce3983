#include "net/vnet/NetworkConnection.h"

#include "common/text/Format.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

std::string NetworkConnection::ToString() const { return Player ? Player->ToString() : "unknown"; }

void NetworkConnectionVNetLL::ConnectSend(NetworkPlayerPtr player) {
    Type = ConnectionType::Send;
    PlayerId = player->Id();
    Player = std::move(player);
}

void NetworkConnectionVNetLL::ConnectReceive(PacketHost::ConnectionId connectionId) {
    Type = ConnectionType::Receive;
    Id = connectionId;
}

std::string NetworkConnectionVNetLL::ToString() const {
    return Common::Format("{0}:{1} ({2})", NetworkConnection::ToString(), Id ? int(*Id) : -1, Type);
}

void NetworkConnectionVNetLLByIP::Update(PacketHost& host) {
    if (Type == ConnectionType::Send && !IsConnected && !IsConnecting && !Player->IPAddress().empty())
        ConnectSendIP(host, Player->IPAddress());
}

bool NetworkConnectionVNetLLByIP::ConnectSendIP(PacketHost& host, const std::string& address) {
    IsConnecting = true;
    Id = host.Call({address, host.Port()});
    IsConnectFailed = !Id;
    return !IsConnectFailed;
}

}  // namespace Veskaran::VantleCommon
