#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/CoreEnums.h"
#include "net/LocalSocket.h"

namespace Veskaran::QuorvelEngine {

// What a peer of a local match and the relay tell each other.
struct LocalMessage {
    enum class Kind : char {
        Event,             // to every peer
        EventToAuthority,  // for the peer that keeps the authority
        Departure,         // from the relay: the seat's peer is gone
        // To the relay alone:
        Report,
        Ready,  // all that follows from the last message is done
        Finish  // the match is over for this peer
    };

    Kind Type = Kind::Event;
    PlayerId Seat = PlayerId::Invalid;  // whom it comes from, as the relay knows it
    std::string Content;

    std::string ToBytes() const;
    static LocalMessage FromBytes(std::string_view bytes);
};

// Passes on what each peer of a local match sends to all of them, the sender included. The next message
// leaves when everybody has done what follows from the last one; what several peers have sent by then goes by
// their seats. So the same match comes out every time, however fast each process runs.
class LocalRelay {
public:
    using ReportHandler = std::function<void(PlayerId seat, const std::string& report)>;

    explicit LocalRelay(ReportHandler onReport) : _onReport(std::move(onReport)) {}

    void AddPeer(PlayerId seat, LocalSocket socket) { _peers.push_back({seat, std::move(socket), {}}); }
    // Until the match is over for every peer that is still there. False when it stands still before.
    bool Run();

private:
    struct Peer {
        PlayerId Seat;
        LocalSocket Socket;
        std::vector<LocalMessage> Sent;
        bool IsReady = false;
        bool IsFinished = false;
    };

    void Receive(Peer& peer);
    void AwaitPeers();
    void Collect();
    void SendNext();

    ReportHandler _onReport;
    std::vector<Peer> _peers;
    std::deque<LocalMessage> _messages;
};

}  // namespace Veskaran::QuorvelEngine
