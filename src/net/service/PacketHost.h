#pragma once

#include <cstdint>
#include <deque>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct _ENetHost;

namespace Veskaran::VantleCommon {

struct HostAddress {
    static constexpr uint16_t DefaultPort = 27940;

    std::string Host = "127.0.0.1";
    uint16_t Port = DefaultPort;

    // From "HOST" or "HOST:PORT".
    static std::optional<HostAddress> Parse(std::string_view text);
    std::string ToString() const { return Host + ":" + std::to_string(Port); }
    // The address by which others in the same network reach this device; empty without a network.
    static std::string HostInNetwork();
    // Whether these are digits that lead nowhere from outside.
    bool IsOfPrivateNetwork() const;
};

// Reliable, ordered packets over one UDP socket. Packets are acknowledged only while the host is polled, and
// a connection ends after half a minute of silence. Nothing is encrypted.
class PacketHost {
public:
    // Names a connection. The number is given anew once that connection has ended.
    using ConnectionId = uint32_t;

    struct Event {
        enum class Kind { Connected, Packet, Closed, TimedOut };
        Kind Type;
        ConnectionId Connection;
        std::string Bytes;
    };

    // Both give null when the address can't be used. Port 0 listens on any free one.
    static std::unique_ptr<PacketHost> Listen(const HostAddress& address, size_t maxConnections,
                                              size_t maxPacketBytes);
    // Limits the connections of each address. All others that the address asks for fail.
    void LimitConnectionsOfAddress(size_t most);
    // The one connection is number 0. A name is looked up meanwhile; if nobody has it, the connection times
    // out.
    static std::unique_ptr<PacketHost> Connect(const HostAddress& address, size_t maxPacketBytes);

    explicit PacketHost(_ENetHost* host, size_t maxPacketBytes);
    // Says goodbye to all that are connected.
    ~PacketHost();
    PacketHost(const PacketHost&) = delete;
    PacketHost& operator=(const PacketHost&) = delete;

    uint16_t Port() const;
    // One more connection, from a host that listens. None when there is no room for it.
    std::optional<ConnectionId> Call(const HostAddress& address);
    // In digits, without the port.
    std::string AddressOf(ConnectionId connection) const;
    // The address of this device in its own network; empty when the system can't tell.
    std::string OwnAddressTowards(ConnectionId connection) const;
    // The packet leaves with the next poll or flush.
    bool Send(ConnectionId connection, std::string_view bytes);
    // Bytes that are sent to many in this way take the memory of one copy.
    bool Send(ConnectionId connection, const std::shared_ptr<const std::string>& bytes);
    // Bytes that have been sent and not yet acknowledged: by one, and by all. They count for everybody to
    // whom they went.
    size_t UnheardBytes(ConnectionId connection) const { return _unheard[connection].Bytes; }
    size_t UnheardBytes() const { return _unheardBytes; }
    void Flush();
    // No event follows here.
    void Close(ConnectionId connection);
    std::optional<Event> Poll();
    // Sleeps until something arrives, at most so long.
    void Wait(int milliseconds);
    int RoundTripMilliseconds(ConnectionId connection) const;
    // How long the connection's silence may still last, once it has acknowledged nothing for some seconds.
    std::optional<int> SecondsOfSilenceLeft(ConnectionId connection) const;

private:
    void ShowPlaces();
    std::optional<Event> TendConnections();
    std::optional<Event> EndForgotten();
    Event GiveUp(ConnectionId connection);
    bool Hand(ConnectionId connection, const std::shared_ptr<const std::string>& bytes);
    void HandWaiting();
    void DropWaiting(ConnectionId connection);

    static constexpr int FewAnswers = 100;  // also to the library's own packets
    struct Unheard {
        size_t& Total;
        size_t Bytes = 0;   // with those that wait
        size_t Handed = 0;  // to the library
        // The number of acknowledgements that are still taken. For each, the library looks through all that
        // it was handed, so acknowledgements of nothing could keep a server busy.
        int AnswersLeft = FewAnswers;
    };

    _ENetHost* _host;
    std::future<std::optional<HostAddress>> _lookup;  // of whom to call
    size_t _unheardBytes = 0;
    std::vector<Unheard> _unheard;  // by connection
    std::map<ConnectionId, std::deque<std::shared_ptr<const std::string>>> _waiting;
    uint32_t _lastSweep = 0, _lastPoll = 0;
};

}  // namespace Veskaran::VantleCommon
