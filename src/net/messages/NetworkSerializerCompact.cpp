#include "net/messages/NetworkSerializerCompact.h"

#include "common/saving/Compact.h"
#include "common/text/Format.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"

namespace Veskaran::VantleCommon {

using Common::WireType;
using Common::WireTypes;

namespace {

constexpr std::string_view ReceiptType = Common::FullNameOf<NetworkMessageReceipt>();

std::vector<WireType> GetAllNetworkTypes(std::span<const NetworkMessageClass* const> classes,
                                         const std::string& playerClass, std::vector<WireType> types) {
    types.push_back({playerClass});
    types.push_back({std::string(Common::FullNameOf<NetworkPlayerId>())});
    types.push_back({std::string(Common::FullNameOf<NetworkPlayer>()), {}, true});
    types.push_back({std::string(Common::FullNameOf<NetworkMessage>()), {}, true});
    for (const NetworkMessageClass* messageClass : classes) {
        WireType message{std::string(messageClass->FullName), {{std::string(ReceiptType)}}};
        const NetworkMessagePtr sample = messageClass->Create();
        if (!sample->Params().empty()) message.Needs.push_back(WireType::Parameters());
        types.push_back(std::move(message));
        for (const NetworkMessage::Parameter& parameter : sample->Params())
            if (const auto* value = std::get_if<Common::MemberValue>(&parameter))
                types.push_back(WireType::Of(*value->Type));
    }
    return types;
}

void WritePlayer(Common::CompactWriter& writer, const NetworkPlayerPtr& player) {
    const uint64_t id = player ? uint64_t(player->Id()) : 0;
    writer.Value(id);
}

}  // namespace

// Reads one message, and at most one more that is wrapped in it.
class NetworkSerializerCompact::Reader : public Common::CompactReader {
public:
    Reader(std::string_view bytes, const NetworkSerializerCompact& serializer, NetworkRoom* room)
        : CompactReader(bytes, &serializer._types), _serializer(serializer), _room(room) {}

    bool ReadHeader() {
        const int32_t expected = _serializer._types.HashCode();
        int32_t header = 0;
        return Value(header) &&
               (header == expected ||
                Fail(Common::Format("Serializer headers do not match: expected: {0}, read: {1}", expected,
                                    header)));
    }

    bool ReadMessage(uint32_t typeId, NetworkMessagePtr& message) {
        const auto found = _serializer._classes.find(typeId);
        if (found == _serializer._classes.end()) return Fail("no such message");
        if (++_nesting > 2) return Fail("messages are wrapped too deeply");
        message = found->second->Create();
        const size_t bytes = BytesLeft();
        const std::vector<NetworkMessage::Parameter> parameters = message->Params();
        if (!Expect(_serializer._types.IdOf(ReceiptType)) || !ReadReceipt(message->Receipt)) return false;
        if (!parameters.empty() && !BeginParameters(parameters.size())) return false;
        for (const NetworkMessage::Parameter& parameter : parameters)
            if (!ReadParameter(parameter)) return false;
        message->Receipt.Bytes = bytes - BytesLeft();
        --_nesting;
        return true;
    }

private:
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
        if (const auto* value = std::get_if<Common::MemberValue>(&parameter)) return TypedValue(*value);
        if (const auto* encoded = std::get_if<EncodedValue*>(&parameter)) {
            (*encoded)->Bytes = TakeRest();
            return true;
        }
        uint32_t typeId = 0;
        if (!Packed(typeId)) return false;
        if (typeId == WireTypes::NoValue) return true;
        if (const auto* message = std::get_if<NetworkMessagePtr*>(&parameter))
            return ReadMessage(typeId, **message);
        return typeId == _serializer._types.IdOf(_serializer._playerClass)
                   ? ReadPlayer(*std::get<NetworkPlayerPtr*>(parameter))
                   : FailType();
    }

    const NetworkSerializerCompact& _serializer;
    NetworkRoom* _room;
    int _nesting = 0;
};

NetworkSerializerCompact::NetworkSerializerCompact(std::span<const NetworkMessageClass* const> classes,
                                                   std::string playerClass,
                                                   std::vector<WireType> includeTypes)
    : _playerClass(std::move(playerClass)),
      _types(GetAllNetworkTypes(classes, _playerClass, std::move(includeTypes))) {
    for (const NetworkMessageClass* messageClass : classes)
        _classes[_types.IdOf(messageClass->FullName)] = messageClass;
}

Common::CompactWriter NetworkSerializerCompact::NewWriter() const {
    Common::CompactWriter writer(&_types);
    const int32_t header = _types.HashCode();
    writer.Value(header);
    return writer;
}

std::string NetworkSerializerCompact::Serialize(NetworkMessage& message) const {
    Common::CompactWriter writer = NewWriter();
    Write(writer, message);
    return writer.Take();
}

std::string NetworkSerializerCompact::SerializeValue(Common::MemberValue value) const {
    Common::CompactWriter writer = NewWriter();
    writer.TypedValue(value);
    return writer.Take();
}

void NetworkSerializerCompact::Write(Common::CompactWriter& writer, NetworkMessage& message) const {
    const NetworkMessageReceipt& receipt = message.Receipt;
    writer.Packed(_types.IdOf(message.Class().FullName));
    writer.Packed(_types.IdOf(ReceiptType));
    WritePlayer(writer, receipt.From);
    WritePlayer(writer, receipt.Target);
    for (const int32_t number :
         {int32_t(receipt.Targets), receipt.DirectId, receipt.PeerId, receipt.HostId, receipt.DispatchedId})
        writer.Packed(uint32_t(number));

    const std::vector<NetworkMessage::Parameter> parameters = message.Params();
    if (!parameters.empty()) writer.BeginParameters(parameters.size());
    for (const NetworkMessage::Parameter& parameter : parameters) WriteParameter(writer, parameter);
}

void NetworkSerializerCompact::WriteParameter(Common::CompactWriter& writer,
                                              const NetworkMessage::Parameter& parameter) const {
    if (const auto* value = std::get_if<Common::MemberValue>(&parameter)) {
        writer.TypedValue(*value);
    } else if (const auto* encoded = std::get_if<EncodedValue*>(&parameter)) {
        writer.Bytes((*encoded)->Bytes.data(), (*encoded)->Bytes.size());
    } else if (const auto* player = std::get_if<NetworkPlayerPtr*>(&parameter); player && **player) {
        writer.Packed(_types.IdOf(_playerClass));
        WritePlayer(writer, **player);
    } else if (const auto* inner = std::get_if<NetworkMessagePtr*>(&parameter); inner && **inner) {
        Write(writer, ***inner);
    } else {
        writer.Packed(WireTypes::NoValue);
    }
}

NetworkMessagePtr NetworkSerializerCompact::Deserialize(std::string_view bytes, NetworkRoom* room,
                                                        std::string& error) const {
    Reader reader(bytes, *this, room);
    uint32_t typeId = 0;
    NetworkMessagePtr message;
    if (reader.ReadHeader() && reader.Packed(typeId) && reader.ReadMessage(typeId, message) && reader.End())
        return message;
    error = reader.Error();
    return nullptr;
}

bool NetworkSerializerCompact::DeserializeValue(std::string_view bytes, Common::MemberValue value) const {
    Reader reader(bytes, *this, nullptr);
    return reader.ReadHeader() && reader.TypedValue(value) && reader.End();
}

}  // namespace Veskaran::VantleCommon
