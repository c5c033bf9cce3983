#include "net/relay/ResendQueue.h"

#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

void ResendQueue::Ask(const NetworkPlayerPtr& asker, int32_t from, int32_t to) {
    Request& request = _requests[asker->Id()];
    request = {asker, std::max(from, _cache.FirstMessageId()), std::min(to, _cache.FinalMessageId()),
               request.Allowance};
    Answer(request);
}

void ResendQueue::Update(float elapsedSeconds) {
    std::erase_if(_requests, [](const auto& entry) { return !entry.second.Asker->IsConnected(); });
    _commonAllowance = std::min(_commonAllowance + 2 * elapsedSeconds * MessagesPerSecond, 2 * MaxAllowance);
    for (auto& [id, request] : _requests) {
        request.Allowance = std::min(request.Allowance + elapsedSeconds * MessagesPerSecond, MaxAllowance);
        Answer(request);
    }
}

void ResendQueue::Answer(Request& request) {
    const auto mayAnswer = [&] { return request.Allowance >= 1 && _commonAllowance >= 1; };
    for (; request.Next <= request.Last && mayAnswer(); ++request.Next) {
        const NetworkMessagePtr message = _cache.GetMessage(request.Next);
        if (!message) continue;
        --request.Allowance;
        --_commonAllowance;
        _resend(message, request.Next);
    }
}

}  // namespace Veskaran::VantleCommon
