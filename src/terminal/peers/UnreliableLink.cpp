/*
 * Relays datagrams between one client and a server over loopback, dropping some and holding others
 * back. A single nonblocking socket serves both directions, and the sender's port decides where a
 * datagram goes. Nothing moves between calls of Pump, which first takes in what has arrived and
 * then sends what is due.
 */
#include "terminal/peers/UnreliableLink.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Veskaran::QuorvelEngine {

namespace {

struct LoopbackAddress : sockaddr_in {
    explicit LoopbackAddress(uint16_t port = 0)
        : sockaddr_in{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}} {}
    sockaddr* Raw() { return reinterpret_cast<sockaddr*>(static_cast<sockaddr_in*>(this)); }
    uint16_t Port() const { return ntohs(sin_port); }

    socklen_t Size = sizeof(sockaddr_in);
};

}  // namespace

UnreliableLink::UnreliableLink(uint16_t serverPort, LineQuality quality, unsigned seed)
    : _socket(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0)),
      _serverPort(serverPort),
      _quality(quality),
      _random(seed) {
    // Port 0 lets the system choose a free one, which getsockname then reads back; if either call
    // fails, _port stays 0.
    LoopbackAddress own;
    if (bind(_socket, own.Raw(), own.Size) == 0 && getsockname(_socket, own.Raw(), &own.Size) == 0)
        _port = own.Port();
}

UnreliableLink::~UnreliableLink() { close(_socket); }

void UnreliableLink::Pump() {
    const Clock::time_point now = Clock::now();
    char buffer[4096];
    LoopbackAddress from;
    for (ssize_t size; (size = recvfrom(_socket, buffer, sizeof buffer, 0, from.Raw(), &from.Size)) >= 0;) {
        const bool isFromServer = from.Port() == _serverPort;
        // Learnt before the loss is drawn, so even a dropped datagram tells where replies go.
        if (!isFromServer) _clientPort = from.Port();
        if (int(_random() % 100) < _quality.LossPercent) continue;
        // With a MaxDelayMilliseconds of 20 this draws 0 to 20000 microseconds; the map sorts by
        // due time, so a shorter delay overtakes.
        const std::chrono::microseconds delay(_random() % unsigned(_quality.MaxDelayMilliseconds * 1000 + 1));
        _underWay.emplace(now + delay, Datagram{isFromServer ? _clientPort : _serverPort,
                                                std::string(buffer, size_t(size))});
    }
    for (; !_underWay.empty() && _underWay.begin()->first <= now; _underWay.erase(_underWay.begin())) {
        const Datagram& datagram = _underWay.begin()->second;
        LoopbackAddress to(datagram.ToPort);
        sendto(_socket, datagram.Bytes.data(), datagram.Bytes.size(), 0, to.Raw(), to.Size);
    }
}

}  // namespace Veskaran::QuorvelEngine
