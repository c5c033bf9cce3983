#pragma once

#include <span>
#include "common/saving/WireTypes.h"
#include "net/messages/NetworkMessage.h"

namespace Veskaran::Common {
class CompactWriter;
}

namespace Veskaran::VantleCommon {

class NetworkRoom;

// Messages as bytes: a hash of all types that can travel, then the message with each part after its type's
// number. Peers with other types can't read each other.
class NetworkSerializerCompact {
public:
    // The player class is the back-end's own. The other types travel inside messages, or by themselves.
    NetworkSerializerCompact(std::span<const NetworkMessageClass* const> classes, std::string playerClass,
                             std::vector<Common::WireType> includeTypes = {});

    const Common::WireTypes& Types() const { return _types; }

    // Both throw std::logic_error for a type that isn't listed.
    std::string Serialize(NetworkMessage& message) const;
    std::string SerializeValue(Common::MemberValue value) const;
    // The room, if there is one, resolves the players. Null, with the reason in "error", for bytes that
    // aren't a message with the parameters of its class.
    NetworkMessagePtr Deserialize(std::string_view bytes, NetworkRoom* room, std::string& error) const;
    bool DeserializeValue(std::string_view bytes, Common::MemberValue value) const;

private:
    class Reader;

    Common::CompactWriter NewWriter() const;
    void Write(Common::CompactWriter& writer, NetworkMessage& message) const;
    void WriteParameter(Common::CompactWriter& writer, const NetworkMessage::Parameter& parameter) const;

    std::string _playerClass;
    Common::WireTypes _types;
    std::map<uint32_t, const NetworkMessageClass*> _classes;
};

}  // namespace Veskaran::VantleCommon
