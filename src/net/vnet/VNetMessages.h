#pragma once

#include <functional>
#include <string>
#include "common/saving/Saved.h"

namespace Veskaran::VantleCommon {

// The messages between the clients of a client/server room and its server. A packet is the type and then its
// body's members in the order in which they stand here, whole numbers packed.
ENUM(ServerMsgType, uint16_t, ClientRequestLogin = 200, ServerCompleteLogin = 201, ServerPlayerJoined = 203,
     ServerPlayerLeft = 204, ClientSetRoomProperty = 205, ServerSetRoomProperty = 206,
     ClientSetPlayerProperty = 207, ServerSetPlayerProperty = 208, CustomMessage = 250)

struct ClientRequestLoginMessage {
    std::string PlayFabId;   // the account, in hexadecimal digits
    std::string AuthTicket;  // travels unencrypted, so it must be good for one use only
    std::string DisplayName;
    SAVED_RECORD(ClientRequestLoginMessage)
};

// Asks whoever issued the ticket whether it is the account's. The answer may come in a later frame.
using TicketCheck =
    std::function<void(const ClientRequestLoginMessage& login, std::function<void(bool isValid)> answer)>;

// The answer to a login.
struct NetworkRoomVNetData {
    std::string Id;
    int MaxPlayers = 0;
    SAVED_RECORD(NetworkRoomVNetData)
};

struct ServerPlayerJoinedMessage {
    uint64_t PlayerId = 0;
    std::string PlayerName;
    bool IsMasterClient = false;
    SAVED_RECORD(ServerPlayerJoinedMessage)
};

struct ServerPlayerLeftMessage {
    uint64_t PlayerId = 0;
    SAVED_RECORD(ServerPlayerLeftMessage)
};

struct SetRoomPropertyMessage {
    std::string Key;
    std::string Value;
    SAVED_RECORD(SetRoomPropertyMessage)
};

struct SetPlayerPropertyMessage {
    std::string Key;
    std::string Value;
    uint64_t PlayerId = 0;
    SAVED_RECORD(SetPlayerPropertyMessage)
};

struct VNetCustomMessage {
    uint64_t Sender = 0;  // not packed
    std::string Payload;
    SAVED_RECORD(VNetCustomMessage)
};

// Between peers without a server, the first packet of a connection.
struct PlayerControlMessage {
    uint64_t PlayerId = 0;
    SAVED_RECORD(PlayerControlMessage)
};

std::string EncodeVNetPacket(ServerMsgType type, Common::MemberValue body);
// False when the packet is of another type, or malformed.
bool DecodeVNetPacket(std::string_view packet, ServerMsgType type, Common::MemberValue body);

}  // namespace Veskaran::VantleCommon
