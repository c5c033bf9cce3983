/*
 * Keeps the peers of a match in step. Each round waits until all open peers are ready, gathers
 * what they sent into one queue and passes on the message at its front. Sending clears the ready
 * marks, so the next round waits for every peer that got the message.
 */
#include "net/LocalRelay.h"

#include <algorithm>

namespace Veskaran::QuorvelEngine {

std::string LocalMessage::ToBytes() const { return std::string{char(Type), char(Seat)} + Content; }

LocalMessage LocalMessage::FromBytes(std::string_view bytes) {
    // Kind and seat take one byte each. Anything shorter becomes an empty Event from an invalid
    // seat.
    if (bytes.size() < 2) return {};
    return {Kind(bytes[0]), PlayerId(bytes[1]), std::string(bytes.substr(2))};
}

bool LocalRelay::Run() {
    for (;;) {
        AwaitPeers();
        Collect();
        // This also holds when no peers are left. An empty queue with an unfinished peer means
        // that everybody waits and nothing can follow, so Run gives false.
        const bool isOver = std::ranges::all_of(_peers, &Peer::IsFinished);
        if (isOver || _messages.empty()) {
            _peers.clear();  // which they notice
            return isOver;
        }
        SendNext();
    }
}

void LocalRelay::AwaitPeers() {
    for (;;) {
        std::vector<LocalSocket*> busy;
        for (Peer& peer : _peers)
            if (!peer.IsReady && peer.Socket.IsOpen()) busy.push_back(&peer.Socket);
        if (busy.empty()) return;
        LocalSocket::Exchange(busy, -1);
        for (Peer& peer : _peers) Receive(peer);
    }
}

void LocalRelay::Receive(Peer& peer) {
    std::string bytes;
    while (peer.Socket.Receive(bytes)) {
        LocalMessage message = LocalMessage::FromBytes(bytes);
        // The seat is the one that the socket was added with, whatever the sender wrote.
        message.Seat = peer.Seat;
        switch (message.Type) {
            case LocalMessage::Kind::Report: _onReport(peer.Seat, message.Content); break;
            // A finished peer stays ready for good, as SendNext skips it and never clears the
            // mark.
            case LocalMessage::Kind::Finish: peer.IsFinished = true; [[fallthrough]];
            case LocalMessage::Kind::Ready: peer.IsReady = true; break;
            default: peer.Sent.push_back(std::move(message));
        }
    }
}

void LocalRelay::Collect() {
    // Messages go by the order in which the peers were added, not by arrival. A departure follows
    // the last messages of its peer, and erasing the peer below keeps it from being reported
    // twice.
    for (Peer& peer : _peers) {
        std::ranges::move(peer.Sent, std::back_inserter(_messages));
        peer.Sent.clear();
        if (!peer.Socket.IsOpen()) _messages.push_back({LocalMessage::Kind::Departure, peer.Seat, {}});
    }
    std::erase_if(_peers, [](const Peer& peer) { return !peer.Socket.IsOpen(); });
}

void LocalRelay::SendNext() {
    const std::string bytes = _messages.front().ToBytes();
    _messages.pop_front();
    for (Peer& peer : _peers) {
        if (peer.IsFinished) continue;
        peer.Socket.Send(bytes);
        peer.IsReady = false;
    }
}

}  // namespace Veskaran::QuorvelEngine
