#include "net/messages/NetworkSerializerCompact.h"

#include <stdexcept>
#include "common/saving/Compact.h"
#include "common/text/Format.h"
#include "common/text/TextHash.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"

namespace Veskaran::VantleCommon {

namespace {

constexpr const char* ReceiptType = "NetworkMessageReceipt";
constexpr const char* ParamsType = "Object[]";
constexpr const char* PlayerType = "NetworkPlayer";
constexpr uint32_t NoValue = 0;
constexpr uint32_t FirstTypeId = 3;  // 1 and 2 are reserved

void WritePlayer(Common::CompactWriter& writer, const NetworkPlayerPtr& player) {
    const uint64_t id = player ? uint64_t(player->Id()) : 0;
    writer.Value(id);
}

}  // namespace

// Reads one message, and at most one more that is wrapped in it.
class NetworkSerializerCompact::Reader : public Common::CompactReader {
public:
    Reader(std::string_view bytes, const NetworkSerializerCompact& types, NetworkRoom* room)
        : CompactReader(bytes), _types(types), _room(room) {}

    bool ReadMessage(uint32_t typeId, NetworkMessagePtr& message) {
        const auto found = _types._classes.find(typeId);
        if (found == _types._classes.end()) return Fail("no such message");
        if (++_nesting > 2) return Fail("messages are wrapped too deeply");
        message = found->second->Create();
        const std::vector<NetworkMessage::Parameter> parameters = message->Params();
        if (!Expect(_types.IdOf(ReceiptType)) || !ReadReceipt(message->Receipt)) return false;
        if (!parameters.empty() &&
            !(Expect(_types.IdOf(ParamsType)) && Expect(uint32_t(parameters.size() + 1))))
            return false;
        for (const NetworkMessage::Parameter& parameter : parameters)
            if (!ReadParameter(parameter)) return false;
        --_nesting;
        return true;
    }

private:
    bool FailType() { return Fail("a part of the wrong type or count"); }
    bool Expect(uint32_t expected) {
        uint32_t number = 0;
        return Packed(number) && (number == expected || FailType());
    }

    bool ReadPlayer(NetworkPlayerPtr& player) {
        uint64_t id = 0;
        if (!Value(id)) return false;
        player = _room && id != 0 ? _room->ResolvePlayer(NetworkPlayerId(id)) : nullptr;
        return true;
    }

    bool ReadReceipt(NetworkMessageReceipt& receipt) {
        uint32_t number = 0;
        if (!ReadPlayer(receipt.From) || !ReadPlayer(receipt.Target) || !Packed(number)) return false;
        if (number > uint32_t(MessageTarget::Player)) return Fail("no such target");
        receipt.Targets = MessageTarget(number);
        for (int32_t* id : {&receipt.DirectId, &receipt.PeerId, &receipt.HostId, &receipt.DispatchedId}) {
            if (!Packed(number)) return false;
            *id = int32_t(number);
        }
        return true;
    }

    bool ReadParameter(const NetworkMessage::Parameter& parameter) {
        if (const auto* value = std::get_if<Common::MemberValue>(&parameter))
            return Expect(_types.IdOf(value->Type->Name())) && Value(*value);
        uint32_t typeId = 0;
        if (!Packed(typeId)) return false;
        if (typeId == NoValue) return true;
        if (const auto* message = std::get_if<NetworkMessagePtr*>(&parameter))
            return ReadMessage(typeId, **message);
        return typeId == _types.IdOf(PlayerType) ? ReadPlayer(*std::get<NetworkPlayerPtr*>(parameter))
                                                 : FailType();
    }

    const NetworkSerializerCompact& _types;
    NetworkRoom* _room;
    int _nesting = 0;
};

NetworkSerializerCompact::NetworkSerializerCompact(std::span<const NetworkMessageClass* const> classes) {
    _ids = {{ReceiptType, 0}, {ParamsType, 0}, {PlayerType, 0}};
    for (const NetworkMessageClass* messageClass : classes) {
        _ids.emplace(messageClass->FullName, 0);
        const NetworkMessagePtr sample = messageClass->Create();
        for (const NetworkMessage::Parameter& parameter : sample->Params())
            if (const auto* value = std::get_if<Common::MemberValue>(&parameter))
                _ids.emplace(value->Type->Name(), 0);
    }
    // The last of the sorted names gets the lowest number.
    std::vector<std::string> shortNames;
    uint32_t nextId = FirstTypeId + uint32_t(_ids.size());
    for (auto& [name, id] : _ids) {
        id = --nextId;
        shortNames.push_back(name.substr(name.rfind(':') + 1));
    }
    _header = GetTypeListHashCode(shortNames);
    for (const NetworkMessageClass* messageClass : classes)
        _classes[IdOf(messageClass->FullName)] = messageClass;
}

int32_t NetworkSerializerCompact::GetTypeListHashCode(std::span<const std::string> shortNames) {
    uint32_t hash = 19;
    for (const std::string& name : shortNames) hash = hash * 31 + uint32_t(Common::TextHash(name));
    return int32_t(hash);
}

uint32_t NetworkSerializerCompact::IdOf(std::string_view typeName) const {
    const auto found = _ids.find(typeName);
    if (found == _ids.end()) throw std::logic_error("Missing type id for type: " + std::string(typeName));
    return found->second;
}

std::string NetworkSerializerCompact::Serialize(NetworkMessage& message) const {
    Common::CompactWriter writer;
    writer.Value(_header);
    Write(writer, message);
    return writer.Take();
}

void NetworkSerializerCompact::Write(Common::CompactWriter& writer, NetworkMessage& message) const {
    const NetworkMessageReceipt& receipt = message.Receipt;
    writer.Packed(IdOf(message.Class().FullName));
    writer.Packed(IdOf(ReceiptType));
    WritePlayer(writer, receipt.From);
    WritePlayer(writer, receipt.Target);
    for (const int32_t number :
         {int32_t(receipt.Targets), receipt.DirectId, receipt.PeerId, receipt.HostId, receipt.DispatchedId})
        writer.Packed(uint32_t(number));

    const std::vector<NetworkMessage::Parameter> parameters = message.Params();
    if (parameters.empty()) return;
    writer.Packed(IdOf(ParamsType));
    writer.Packed(uint32_t(parameters.size() + 1));
    for (const NetworkMessage::Parameter& parameter : parameters) {
        if (const auto* value = std::get_if<Common::MemberValue>(&parameter)) {
            writer.Packed(IdOf(value->Type->Name()));
            writer.Value(*value);
        } else if (const auto* player = std::get_if<NetworkPlayerPtr*>(&parameter); player && **player) {
            writer.Packed(IdOf(PlayerType));
            WritePlayer(writer, **player);
        } else if (const auto* inner = std::get_if<NetworkMessagePtr*>(&parameter); inner && **inner) {
            Write(writer, ***inner);
        } else {
            writer.Packed(NoValue);
        }
    }
}

NetworkMessagePtr NetworkSerializerCompact::Deserialize(std::string_view bytes, NetworkRoom* room,
                                                        std::string& error) const {
    Reader reader(bytes, *this, room);
    int32_t header = 0;
    if (reader.Value(header) && header != _header)
        reader.Fail(
            Common::Format("Serializer headers do not match: expected: {0}, read: {1}", _header, header));
    uint32_t typeId = 0;
    NetworkMessagePtr message;
    if (reader.Packed(typeId) && reader.ReadMessage(typeId, message) && reader.End()) return message;
    error = reader.Error();
    return nullptr;
}

}  // namespace Veskaran::VantleCommon
