#pragma once

#include <algorithm>
#include <deque>
#include "net/messages/NetworkMessage.h"

namespace Veskaran::VantleCommon {

// A window of messages with consecutive ids. It takes them in any order and gives them out in order.
class NetworkMessageCache {
public:
    // How far a peer's id may lie beyond the window, and how high an id may be at all.
    static constexpr int32_t MaxLead = 1 << 14;
    static constexpr int32_t MaxId = 1 << 30;

    explicit NetworkMessageCache(int32_t origin = 1) : _origin(origin), _nextMessageId(origin) {}
    virtual ~NetworkMessageCache() = default;

    int32_t LastDispatchedId = 0;  // up to here nobody needs the messages any more
    int32_t LastResendRequest = 0;

    // Holes count, too.
    int32_t Count() const { return int32_t(_messages.size()); }
    int32_t FirstMessageId() const { return _origin; }
    int32_t FinalMessageId() const { return _origin + Count() - 1; }
    int32_t NextMessageId() const { return _nextMessageId; }
    // Whether a message waits behind a hole.
    bool IsOutOfSync() const { return _nextMessageId < FinalMessageId(); }

    // False for an id that is held already, has been purged or is absurd.
    bool AddMessage(int32_t id, NetworkMessagePtr message);
    NetworkMessagePtr GetMessage(int32_t id) const;
    // The next one in order, or null. The first keeps it in the window.
    NetworkMessagePtr AdvanceReadyMessage();
    NetworkMessagePtr PopReadyMessage();
    void DiscardRemainingMessages();
    // The next one in order that isn't held.
    int32_t FirstFreeId() const;
    // The first id that is held from this one on; without any, the one before the window.
    int32_t FindNextMessageIndex(int32_t startId) const;
    // Never beyond what has been taken out.
    void PurgeTo(int32_t lastId);
    void SetLastDispatched(int32_t id) { LastDispatchedId = id; }
    bool CanPurgeDispatched() const { return LastDispatchedId >= _origin; }
    // A peer that lags behind by more than MaxLead can't take what is new, so nothing older is kept for it.
    void PurgeDispatched() { PurgeTo(std::max(LastDispatchedId, _nextMessageId - 1 - MaxLead)); }
    // Lets time pass; true, at most once a second, while there is a hole.
    bool IsResendDue(float elapsedSeconds);

protected:
    // The part of a message that stays in the window when the message has been taken out.
    virtual NetworkMessagePtr Remainder(const NetworkMessagePtr& message) { return message; }

private:
    int32_t _origin;
    int32_t _nextMessageId;
    float _resendDelay = 0;
    std::deque<NetworkMessagePtr> _messages;
};

using PeerMessageCache = NetworkMessageCache;

// The window of the host's numbering. It keeps only the names of messages that have been taken out, which is
// enough to repeat their places: for a peer that never confirms any, all that is said would otherwise be kept
// to the match's end.
class HostMessageCache : public NetworkMessageCache {
public:
    using NetworkMessageCache::NetworkMessageCache;

private:
    NetworkMessagePtr Remainder(const NetworkMessagePtr& message) override;
};

}  // namespace Veskaran::VantleCommon
