#pragma once

#include <span>
#include "net/messages/NetworkMessage.h"

namespace Veskaran::Common {
class CompactReader;
class CompactWriter;
}

namespace Veskaran::VantleCommon {

class NetworkRoom;

// Messages as bytes: a hash of all types that can travel, then the message with each part after its type's
// number. Peers with other types can't read each other.
class NetworkSerializerCompact {
public:
    explicit NetworkSerializerCompact(std::span<const NetworkMessageClass* const> classes);

    static int32_t GetTypeListHashCode(std::span<const std::string> shortNames);

    // Throws std::logic_error for a class that isn't listed.
    std::string Serialize(NetworkMessage& message) const;
    // The room, if there is one, resolves the players. Null, with the reason in "error", for bytes that
    // aren't a message with the parameters of its class.
    NetworkMessagePtr Deserialize(std::string_view bytes, NetworkRoom* room, std::string& error) const;

private:
    class Reader;

    uint32_t IdOf(std::string_view typeName) const;
    void Write(Common::CompactWriter& writer, NetworkMessage& message) const;

    int32_t _header = 0;
    std::map<std::string, uint32_t, std::less<>> _ids;
    std::map<uint32_t, const NetworkMessageClass*> _classes;
};

}  // namespace Veskaran::VantleCommon
