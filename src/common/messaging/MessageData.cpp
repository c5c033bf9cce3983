/*
 * Sends a stored payload when only the id of its message type is known. SetDispatcher fills one
 * map, shared by all MessageData, from ids to functions; Dispatch checks the id, looks up the
 * function and passes it the stored values.
 */
#include "common/messaging/MessageData.h"

#include <map>

#include "common/logging/Log.h"
#include "common/text/Text.h"

namespace Veskaran::Common {

namespace {

constexpr std::string_view ZeroTypeId = "MessageData: type id is zero";

std::map<int32_t, MessageData::Dispatcher>& MessageDispatchers() {
    static std::map<int32_t, MessageData::Dispatcher> dispatchers;
    return dispatchers;
}

// Plain values show as they are, any other by the name of its type.
template <class... Plain>
std::string DescribeParameter(const std::any& value) {
    // The type's name stays unless the value has exactly one of the Plain types: a std::string
    // shows its text, a const char* only its type.
    std::string text = value.type().name();
    ((value.type() == typeid(Plain) ? void(text = Format("{0}", std::any_cast<Plain>(value))) : void()), ...);
    return text;
}

}  // namespace

MessageData::MessageData(int32_t typeId, Values parameters)
    : _typeId(typeId), _parameters(std::move(parameters)) {
    Log::CheckError(LogTag::None, typeId != 0, ZeroTypeId);
}

void MessageData::SetDispatcher(int32_t typeId, Dispatcher dispatcher) {
    MessageDispatchers()[typeId] = dispatcher;
}

Message* MessageData::MessageType() const {
    Log::CheckWarn(LogTag::None, _typeId != 0, ZeroTypeId);
    return Message::GetMessage(_typeId);
}

void MessageData::Dispatch() const {
    if (!Log::CheckError(LogTag::None, _typeId != 0, ZeroTypeId) || !IsValid()) return;
    try {
        // A known type without a dispatcher makes at() throw, so it is logged and passed on like
        // values that don't fit.
        MessageDispatchers().at(_typeId)(_parameters);
    } catch (...) {
        std::vector<std::string> texts;
        for (const std::any& value : _parameters)
            texts.push_back(DescribeParameter<int, float, bool, std::string>(value));
        Log::Error("NetworkMessageEvent.Dispatch: Exception. {0} Params:({1})", MessageType()->TypeName(),
                   Join(", ", texts));
        throw;
    }
}

}  // namespace Veskaran::Common
