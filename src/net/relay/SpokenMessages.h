#pragma once

#include <deque>
#include <map>
#include "net/relay/NetworkMessageCache.h"

namespace Veskaran::VantleCommon {

// What everybody in the room has said through the relay, by the room service's word, until the host gives it
// a place. It depends on nothing but each sender's own messages, so all peers hold the same.
class SpokenMessages {
public:
    // Where the sender's numbering stands. It is told once for each newcomer, to whom it would be unknown.
    void Restart(NetworkPlayerId sender, MessageNumber lastPeerId, NetworkPlayerId newestListener);
    void Hear(const NetworkMessagePtr& message, const NetworkPlayerList& present);
    // From here on, what waits of the sender's counts as said before anybody was there to hear it.
    void Outdate(NetworkPlayerId sender);
    void Clear() { _speakers.clear(); }
    // As somebody joins: what the departed have said before counts for nobody any more.
    void ForgetAllBut(const NetworkPlayerList& present);

    // Whether so many wait, or such long ones, that the sender is to be put out. It's long before any is
    // forgotten: the host hears of a place sooner than the others, and so would still know a message that
    // they have forgotten.
    bool AreTooMany(NetworkPlayerId sender) const;
    // The first of the sender's messages that waits for its place and has reached this host, too. 0: none
    // does.
    MessageNumber FirstWaiting(NetworkPlayerId sender, NetworkPlayerId host) const;
    // Null when none waits.
    NetworkMessagePtr LastWaiting(NetworkPlayerId sender) const;
    // What of the sender's messages came before its turn; null for a stranger.
    PeerMessageCache* Unsorted(NetworkPlayerId sender);
    // The sender's own message of that name, if it still waits for its place.
    NetworkMessagePtr Find(const NetworkMessageReceipt& receipt) const;
    // Takes the next of all that the sender has said up to this message; then null.
    NetworkMessagePtr TakeUpTo(const NetworkMessagePtr& message);

private:
    // More of one speaker has him put out. Where he stays all the same, several times as much is kept.
    static constexpr int32_t MostMessages = NetworkMessageCache::MaxLead;
    static constexpr size_t MostBytes = 2 << 20;  // on the wire; in memory they may take ten times as many
    static constexpr int MostKept = 4;

    struct Speaker {
        PeerMessageCache Unsorted;
        std::deque<NetworkMessagePtr> Said;
        NetworkPlayerId NewestListener{};
        size_t Bytes = 0;  // of both

        bool HasSaidMoreThan(int times) const {
            return std::ssize(Said) > times * MostMessages || Bytes > times * MostBytes;
        }
    };

    std::map<NetworkPlayerId, Speaker> _speakers;
};

}  // namespace Veskaran::VantleCommon
