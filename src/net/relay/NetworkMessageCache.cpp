#include "net/relay/NetworkMessageCache.h"

#include "net/relay/RelayMessages.h"

namespace Veskaran::VantleCommon {

bool NetworkMessageCache::AddMessage(int32_t id, NetworkMessagePtr message) {
    if (id < _origin || id > MaxId || id - _nextMessageId > MaxLead || GetMessage(id)) return false;
    if (id > FinalMessageId()) _messages.resize(size_t(id - _origin + 1));
    _messages[size_t(id - _origin)] = std::move(message);
    return true;
}

NetworkMessagePtr NetworkMessageCache::GetMessage(int32_t id) const {
    return id >= _origin && id <= FinalMessageId() ? _messages[size_t(id - _origin)] : nullptr;
}

NetworkMessagePtr NetworkMessageCache::AdvanceReadyMessage() {
    NetworkMessagePtr message = GetMessage(_nextMessageId);
    if (!message) return nullptr;
    _messages[size_t(_nextMessageId - _origin)] = Remainder(message);
    _resendDelay = 0;
    ++_nextMessageId;
    return message;
}

NetworkMessagePtr NetworkMessageCache::PopReadyMessage() {
    NetworkMessagePtr message = AdvanceReadyMessage();
    PurgeTo(_nextMessageId - 1);
    return message;
}

void NetworkMessageCache::DiscardRemainingMessages() { _messages.resize(size_t(_nextMessageId - _origin)); }

int32_t NetworkMessageCache::FirstFreeId() const {
    int32_t id = _nextMessageId;
    while (GetMessage(id)) ++id;
    return id;
}

int32_t NetworkMessageCache::FindNextMessageIndex(int32_t startId) const {
    for (int32_t id = startId; id >= _origin && id <= FinalMessageId(); ++id)
        if (GetMessage(id)) return id;
    return _origin - 1;
}

void NetworkMessageCache::PurgeTo(int32_t lastId) {
    for (; _origin <= lastId && _origin < _nextMessageId; ++_origin) _messages.pop_front();
}

bool NetworkMessageCache::IsResendDue(float elapsedSeconds) {
    constexpr float ResendDelay = 1;
    _resendDelay -= elapsedSeconds;
    if (_resendDelay > 0 || !IsOutOfSync()) return false;
    _resendDelay = ResendDelay;
    return true;
}

NetworkMessagePtr HostMessageCache::Remainder(const NetworkMessagePtr& message) {
    const NetworkMessagePtr name = RelayMessages::EnterHostState::Create();
    name->Receipt = message->Receipt;
    return name;
}

}  // namespace Veskaran::VantleCommon
