#include "net/relay/SpokenMessages.h"

#include <algorithm>
#include "common/util/ListExtensions.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

void SpokenMessages::Restart(NetworkPlayerId sender, MessageNumber lastPeerId,
                             NetworkPlayerId newestListener) {
    Speaker& speaker = _speakers[sender];
    if (newestListener <= speaker.NewestListener) return;
    speaker.Unsorted = PeerMessageCache(lastPeerId + 1);
    speaker.Bytes = 0;
    for (const NetworkMessagePtr& message : speaker.Said) speaker.Bytes += message->Receipt.Bytes;
    speaker.NewestListener = newestListener;
}

void SpokenMessages::Hear(const NetworkMessagePtr& message, const NetworkPlayerList& present) {
    const auto found = _speakers.find(message->Receipt.From->Id());
    if (found == _speakers.end()) return;
    Speaker& speaker = found->second;
    if (speaker.HasSaidMoreThan(MostKept) || !speaker.Unsorted.AddMessage(message->Receipt.PeerId, message))
        return;
    speaker.Bytes += message->Receipt.Bytes;
    message->Receipt.NewestListener = speaker.NewestListener;
    for (const NetworkPlayerPtr& player : present) message->Receipt.Present.push_back(player->Id());
    while (const NetworkMessagePtr next = speaker.Unsorted.PopReadyMessage()) speaker.Said.push_back(next);
}

void SpokenMessages::ForgetAllBut(const NetworkPlayerList& present) {
    std::erase_if(_speakers, [&](const auto& entry) {
        return std::ranges::none_of(
            present, [&](const NetworkPlayerPtr& player) { return player->Id() == entry.first; });
    });
}

void SpokenMessages::Outdate(NetworkPlayerId sender) {
    for (const NetworkMessagePtr& message : _speakers[sender].Said) message->Receipt.NewestListener = {};
}

bool SpokenMessages::AreTooMany(NetworkPlayerId sender) const {
    const auto speaker = _speakers.find(sender);
    return speaker != _speakers.end() && speaker->second.HasSaidMoreThan(1);
}

MessageNumber SpokenMessages::FirstWaiting(NetworkPlayerId sender, NetworkPlayerId host) const {
    const auto speaker = _speakers.find(sender);
    if (speaker == _speakers.end()) return 0;
    const auto& said = speaker->second.Said;
    const auto first = std::ranges::find_if(said, [&](const NetworkMessagePtr& message) {
        const NetworkMessageReceipt& receipt = message->Receipt;
        return receipt.NewestListener >= host && Common::Contains(receipt.Present, host);
    });
    return first == said.end() ? 0 : (*first)->Receipt.PeerId;
}

NetworkMessagePtr SpokenMessages::LastWaiting(NetworkPlayerId sender) const {
    const auto speaker = _speakers.find(sender);
    const bool isAnyWaiting = speaker != _speakers.end() && !speaker->second.Said.empty();
    return isAnyWaiting ? speaker->second.Said.back() : nullptr;
}

PeerMessageCache* SpokenMessages::Unsorted(NetworkPlayerId sender) {
    const auto speaker = _speakers.find(sender);
    return speaker == _speakers.end() ? nullptr : &speaker->second.Unsorted;
}

NetworkMessagePtr SpokenMessages::Find(const NetworkMessageReceipt& receipt) const {
    const auto speaker = receipt.From ? _speakers.find(receipt.From->Id()) : _speakers.end();
    if (speaker == _speakers.end()) return nullptr;
    const auto& said = speaker->second.Said;
    const auto found = std::ranges::find_if(said, [&](const NetworkMessagePtr& message) {
        return message->Receipt.PeerId == receipt.PeerId && message->Receipt.DirectId == receipt.DirectId;
    });
    return found == said.end() ? nullptr : *found;
}

NetworkMessagePtr SpokenMessages::TakeUpTo(const NetworkMessagePtr& message) {
    const auto speaker = _speakers.find(message->Receipt.From->Id());
    if (speaker == _speakers.end() || !std::ranges::count(speaker->second.Said, message)) return nullptr;
    NetworkMessagePtr next = std::move(speaker->second.Said.front());
    speaker->second.Said.pop_front();
    speaker->second.Bytes -= next->Receipt.Bytes;
    return next;
}

}  // namespace Veskaran::VantleCommon
