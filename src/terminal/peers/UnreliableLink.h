#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <random>
#include <string>

namespace Veskaran::QuorvelEngine {

// The damage of a bad line to datagrams.
struct LineQuality {
    int LossPercent = 0;
    int MaxDelayMilliseconds = 0;  // each has its own delay, so they also overtake each other

    bool IsPerfect() const { return LossPercent == 0 && MaxDelayMilliseconds == 0; }
};

// Passes one client's datagrams on to a server on this machine and back, over such a line.
class UnreliableLink {
public:
    UnreliableLink(uint16_t serverPort, LineQuality quality, unsigned seed);
    ~UnreliableLink();
    UnreliableLink(const UnreliableLink&) = delete;
    UnreliableLink& operator=(const UnreliableLink&) = delete;

    // The port to which the client connects in place of the server's.
    uint16_t Port() const { return _port; }
    void Pump();

private:
    using Clock = std::chrono::steady_clock;
    struct Datagram {
        uint16_t ToPort;
        std::string Bytes;
    };

    int _socket;
    uint16_t _port = 0;
    uint16_t _serverPort;
    uint16_t _clientPort = 0;
    LineQuality _quality;
    std::minstd_rand _random;
    std::multimap<Clock::time_point, Datagram> _underWay;
};

}  // namespace Veskaran::QuorvelEngine
