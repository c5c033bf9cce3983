#include "net/vnet/VNetMessages.h"

#include "common/saving/Compact.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(ClientRequestLoginMessage, PlayFabId, AuthTicket, DisplayName)
SAVED_MEMBERS(NetworkRoomVNetData, Id, MaxPlayers)
SAVED_MEMBERS(ServerPlayerJoinedMessage, PlayerId, PlayerName, IsMasterClient)
SAVED_MEMBERS(ServerPlayerLeftMessage, PlayerId)
SAVED_MEMBERS(SetRoomPropertyMessage, Key, Value)
SAVED_MEMBERS(SetPlayerPropertyMessage, Key, Value, PlayerId)
SAVED_MEMBERS(VNetCustomMessage, Sender, Payload)

std::string EncodeVNetPacket(ServerMsgType type, Common::MemberValue body) {
    Common::CompactWriter writer;
    writer.Value(type);
    writer.Value(body);
    return writer.Take();
}

bool DecodeVNetPacket(std::string_view packet, ServerMsgType type, Common::MemberValue body) {
    Common::CompactReader reader(packet);
    ServerMsgType read{};
    return reader.Value(read) && read == type && reader.Value(body) && reader.End();
}

}  // namespace Veskaran::VantleCommon
