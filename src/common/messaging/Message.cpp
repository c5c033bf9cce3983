#include "common/messaging/Message.h"

#include <algorithm>
#include <unordered_map>

#include "common/logging/Log.h"
#include "common/text/TextHash.h"
#include "vantle/core/Failure.h"

namespace Veskaran::Common {
namespace {

// Never destroyed, since static objects may send their first message when the program ends.
std::unordered_map<int32_t, Message*>& RegisteredMessages() {
    static auto& messages = *new std::unordered_map<int32_t, Message*>;
    return messages;
}

// "Veskaran::QuorvelEngine::Creature::Message::MoveEnd" becomes "Creature+Message+MoveEnd". The owner's name
// is the last part before "::Message::"; what stands before it is its namespace.
std::string TypeNameFrom(std::string_view fullName) {
    const size_t message = fullName.rfind("::Message::");
    const size_t owner =
        message == fullName.npos || message == 0 ? fullName.npos : fullName.rfind("::", message - 1);
    std::string name(owner == fullName.npos ? fullName : fullName.substr(owner + 2));
    for (size_t colons = name.find("::"); colons != name.npos; colons = name.find("::", colons))
        name.replace(colons, 2, "+");
    return name;
}

}  // namespace

Message::Message(std::string fullName) : _typeName(TypeNameFrom(fullName)), _typeId(TextHash(fullName)) {
    if (!RegisteredMessages().emplace(_typeId, this).second)
        Log::Error("Attempt to add duplicate message event type: {0}, id: {1}", _typeName, _typeId);
}

void Message::RemoveDelegate(const RawCallback& callback) {
    const auto found = std::find(_delegates.begin(), _delegates.end(), callback);
    if (found == _delegates.end()) return;
    if (_sendRefCount == 0)
        _delegates.erase(found);
    else
        *found = {};  // A running send counts on the places; the next one closes the gap.
}

Message* Message::GetMessage(int32_t typeId) {
    if (typeId == 0) return nullptr;
    const auto found = RegisteredMessages().find(typeId);
    if (found != RegisteredMessages().end()) return found->second;
    Log::Error("Could not find type id: {0}", typeId);
    return nullptr;
}

void Message::SendToSubscribers(Invoke invoke, void* payload) {
    ++_sendRefCount;
    for (int i = int(_delegates.size()) - 1; i >= 0; --i) {
        if (_delegates[i]) {
            try {
                invoke(_delegates[i], payload);
            } catch (...) {
                Log::Error("A subscriber of {0} failed: {1}", _typeName, Vantle::FailureText());
            }
        } else if (_sendRefCount == 1) {
            _delegates.erase(_delegates.begin() + i);
        }
    }
    --_sendRefCount;
}

}  // namespace Veskaran::Common
