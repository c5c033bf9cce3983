#pragma once

#include <deque>
#include <map>
#include "net/relay/NetworkMessageCache.h"

namespace Veskaran::VantleCommon {

// The messages that everybody in the room has sent through the relay, by the room service's word, until the
// host gives them a place. The list depends on nothing but each sender's own messages, so all peers hold the
// same.
class SpokenMessages {
public:
    // Begins the sender's numbering anew, once for each newcomer, who can't know where it stands.
    void Restart(NetworkPlayerId sender, MessageNumber lastPeerId, NetworkPlayerId newestListener);
    void Hear(const NetworkMessagePtr& message, const NetworkPlayerList& present);
    // From here on, the sender's waiting messages count as said before anybody was there to hear them.
    void Outdate(NetworkPlayerId sender);
    void Clear() { _speakers.clear(); }
    // To be called when somebody joins: messages of the departed count for nobody any more.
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
    // The sender's messages that came before their turn; null for a stranger.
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
