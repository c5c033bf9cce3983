/*
 * Turns messages into packets and back by walking the members that MembersOf gives, so no message
 * needs code of its own. A packet starts with its type, which the decoder tests before it reads
 * the body. Both directions ask IsPacked about each member, so they agree on how a number is
 * written.
 */
#include "net/vnet/VNetMessages.h"

#include "common/saving/Compact.h"
#include "common/saving/ValueWriter.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(ClientRequestLoginMessage, PlayFabId, AuthTicket, DisplayName)
SAVED_MEMBERS(NetworkRoomVNetData, Id, MaxPlayers)
SAVED_MEMBERS(ServerPlayerJoinedMessage, PlayerId, PlayerName, IsMasterClient)
SAVED_MEMBERS(ServerPlayerLeftMessage, PlayerId)
SAVED_MEMBERS(SetRoomPropertyMessage, Key, Value)
SAVED_MEMBERS(SetPlayerPropertyMessage, Key, Value, PlayerId)
SAVED_MEMBERS(VNetCustomMessage, Sender, Payload)
SAVED_MEMBERS(PlayerControlMessage, PlayerId)

namespace {

bool IsPacked(ServerMsgType type, const Common::MemberList::Member& member) {
    return member.Type->Kind == Common::ValueKind::Integer && type != ServerMsgType::CustomMessage;
}

bool ReadPacked(Common::CompactReader& reader, const Common::MemberList::Member& member) {
    // Packed members must be 8 or 4 bytes wide: what is not 8 is written as 4, which suits
    // MaxPlayers.
    return member.Type->Size == sizeof(uint64_t) ? reader.Packed(*static_cast<uint64_t*>(member.Address))
                                                 : reader.Packed(*static_cast<uint32_t*>(member.Address));
}

}  // namespace

std::string EncodeVNetPacket(ServerMsgType type, Common::MemberValue body) {
    Common::CompactWriter writer;
    writer.Value(type);
    for (const Common::MemberList::Member& member : Common::MembersOf(body)) {
        if (IsPacked(type, member))
            writer.Packed(uint64_t(Common::ReadInteger(*member.Type, member.Address)));
        else
            writer.Value({member.Address, *member.Type});
    }
    return writer.Take();
}

bool DecodeVNetPacket(std::string_view packet, ServerMsgType type, Common::MemberValue body) {
    Common::CompactReader reader(packet);
    ServerMsgType read{};
    // A packet of another type leaves the body untouched, while a malformed one may leave it
    // partly filled, so its contents count only after true.
    if (!reader.Value(read) || read != type) return false;
    for (const Common::MemberList::Member& member : Common::MembersOf(body))
        IsPacked(type, member) ? ReadPacked(reader, member) : reader.Value({member.Address, *member.Type});
    return reader.End();
}

}  // namespace Veskaran::VantleCommon
