#include "net/service/PacketHost.h"

#include <enet/enet.h>
#include <enet/time.h>
#include <sys/time.h>
#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>
#include <random>
#include <thread>
#include "common/text/ParseNumber.h"
#include "net/service/PacketGuard.h"

namespace Veskaran::VantleCommon {

namespace {

constexpr enet_uint32 SilenceMilliseconds = 30'000;
// Sent with a deliberate disconnection, to tell it from a time-out.
constexpr enet_uint32 Goodbye = 1;
constexpr int ServerBufferBytes = 4 * 1024 * 1024;

bool IsLibraryReady() {
    static const bool isReady = enet_initialize() == 0;
    return isReady;
}

// ENet measures time by the wall clock. When that is set, all connections would seem to have been silent for
// as long, and end.
void PassOverClockChanges() {
    constexpr int64_t Noticeable = 1000;
    const auto clockSetting = [] {
        timeval wall{};
        timespec sinceStart{};  // with the time that the device has slept
        gettimeofday(&wall, nullptr);
        clock_gettime(CLOCK_BOOTTIME, &sinceStart);
        return (wall.tv_sec - sinceStart.tv_sec) * 1000 + wall.tv_usec / 1000 -
               sinceStart.tv_nsec / 1'000'000;
    };
    static std::atomic<int64_t> known = clockSetting();
    const int64_t present = clockSetting();
    const int64_t change = present - known.exchange(present);
    if (std::abs(change) > Noticeable) enet_time_set(enet_time_get() - enet_uint32(change));
}

std::optional<ENetAddress> Resolve(const HostAddress& address) {
    ENetAddress resolved{0, address.Port};
    if (!IsLibraryReady() || enet_address_set_host(&resolved, address.Host.c_str()) != 0) return std::nullopt;
    return resolved;
}

enet_uint32 SilenceOf(const ENetPeer& peer) {
    const bool isWaiting = peer.state == ENET_PEER_STATE_CONNECTED && peer.earliestTimeout != 0;
    return isWaiting ? peer.host->serviceTime - peer.earliestTimeout : 0;
}

// ENet doubles the time between repetitions without end. After a gap in the line it would wait for as long
// again, and give up a line that has been back for a while. On a slow line, a packet that is lost several
// times would also hold up all later ones. So the first missing packets are repeated as soon as their answer
// is overdue, or after half a second. Repeating all of them would only fill a slow line.
void RepeatSoon(ENetPeer& peer) {
    constexpr enet_uint32 LongestMilliseconds = 2000, HalfASecond = 500;
    const enet_uint32 longestOfFirst =
        std::min(HalfASecond, peer.roundTripTime + 4 * peer.roundTripTimeVariance);
    std::vector<ENetOutgoingCommand*> sent;
    for (ENetListIterator at = enet_list_begin(&peer.sentReliableCommands);
         at != enet_list_end(&peer.sentReliableCommands); at = enet_list_next(at))
        sent.push_back(reinterpret_cast<ENetOutgoingCommand*>(at));
    const auto age = [&peer](const ENetOutgoingCommand* command) {
        return enet_uint16(peer.channels->outgoingReliableSequenceNumber - command->reliableSequenceNumber);
    };
    std::ranges::sort(sent, std::greater(), age);
    int firstBytes = 4096;
    for (ENetOutgoingCommand* command : sent) {
        const bool isFirst =
            command->packet && command->sendAttempts > 1 && (firstBytes -= command->fragmentLength) > 0;
        const enet_uint32 longest = isFirst ? longestOfFirst : LongestMilliseconds;
        command->roundTripTimeout = std::min(command->roundTripTimeout, longest);
        const enet_uint32 due = command->sentTime + command->roundTripTimeout;
        if (ENET_TIME_GREATER(peer.nextTimeout, due)) peer.nextTimeout = due;
    }
}

// ENet looks through all packets that it was given whenever it sends or receives. So it gets about twice what
// may be under way, and the rest waits here.
size_t MostHandedTo(const ENetPeer& peer) { return 2 * size_t(peer.windowSize); }

// A packet's size, with what it takes to keep and to send it. Strangers can send many short packets. If each
// counted for more, their receiver would seem to leave far too much unheard, and would get far too little in
// a round trip.
size_t FootprintOf(size_t packetBytes) { return packetBytes + 64; }
// The memory that ENet adds to each packet that it was given.
constexpr size_t LibraryBytes = 192;

// Each piece is acknowledged, and again where it was repeated.
int MostAnswersTo(size_t packetBytes) { return 2 * int(packetBytes / 500 + 1); }

std::string DigitsOf(const ENetAddress& address) {
    char text[64] = {};
    enet_address_get_host_ip(&address, text, sizeof text);
    return text;
}

// Finds the digits for a name. The system may take many seconds and can't be interrupted, so nobody waits for
// the thread.
std::future<std::optional<HostAddress>> LookUp(const HostAddress& address) {
    std::packaged_task<std::optional<HostAddress>()> task([address] {
        const std::optional<ENetAddress> found = Resolve(address);
        return found ? std::optional(HostAddress{DigitsOf(*found), address.Port}) : std::nullopt;
    });
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

// The address from which the system would send there. A connected socket knows it without sending anything.
std::string OwnAddressTowards(const ENetAddress& other) {
    const ENetSocket probe = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    ENetAddress own{};
    const bool isKnown = enet_socket_connect(probe, &other) == 0 && enet_socket_get_address(probe, &own) == 0;
    enet_socket_destroy(probe);
    return isKnown ? DigitsOf(own) : std::string();
}

}  // namespace

std::optional<HostAddress> HostAddress::Parse(std::string_view text) {
    const size_t colon = text.find(':');
    const std::optional<uint16_t> port =
        colon == text.npos ? DefaultPort : Common::ParseNumber<uint16_t>(text.substr(colon + 1));
    if (!port || text.empty() || colon == 0) return std::nullopt;
    return HostAddress{std::string(text.substr(0, colon)), *port};
}

// The address that is asked for stands for any outside the network.
std::string HostAddress::HostInNetwork() {
    const std::optional<ENetAddress> outside = Resolve({"192.0.2.1"});
    return outside ? OwnAddressTowards(*outside) : "";
}

bool HostAddress::IsOfPrivateNetwork() const {
    struct Network {
        uint32_t First;
        int Bits;
    };
    constexpr Network Private[] = {{0x0a00'0000, 8},  {0xac10'0000, 12}, {0xc0a8'0000, 16},
                                   {0x6440'0000, 10}, {0xa9fe'0000, 16}, {0x7f00'0000, 8}};
    ENetAddress address{};
    return enet_address_set_host_ip(&address, Host.c_str()) == 0 &&
           std::ranges::any_of(Private, [&](const Network& network) {
               return (ENET_NET_TO_HOST_32(address.host) ^ network.First) >> (32 - network.Bits) == 0;
           });
}

std::unique_ptr<PacketHost> PacketHost::Listen(const HostAddress& address, size_t maxConnections,
                                               size_t maxPacketBytes) {
    const std::optional<ENetAddress> resolved = Resolve(address);
    ENetHost* host = resolved ? enet_host_create(&*resolved, maxConnections, 1, 0, 0) : nullptr;
    if (!host) return nullptr;
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, ServerBufferBytes);
    enet_socket_set_option(host->socket, ENET_SOCKOPT_SNDBUF, ServerBufferBytes);
    return std::make_unique<PacketHost>(host, maxPacketBytes);
}

void PacketHost::LimitConnectionsOfAddress(size_t most) { _host->duplicatePeers = most; }

std::unique_ptr<PacketHost> PacketHost::Connect(const HostAddress& address, size_t maxPacketBytes) {
    ENetHost* host = IsLibraryReady() ? enet_host_create(nullptr, 1, 1, 0, 0) : nullptr;
    if (!host) return nullptr;
    auto packetHost = std::make_unique<PacketHost>(host, maxPacketBytes);
    if (ENetAddress digits; enet_address_set_host_ip(&digits, address.Host.c_str()) == 0)
        return packetHost->Call(address) ? std::move(packetHost) : nullptr;
    packetHost->_lookup = LookUp(address);
    return packetHost;
}

std::optional<PacketHost::ConnectionId> PacketHost::Call(const HostAddress& address) {
    const std::optional<ENetAddress> resolved = Resolve(address);
    ENetPeer* peer = resolved ? enet_host_connect(_host, &*resolved, 1, 0) : nullptr;
    if (!peer) return std::nullopt;
    enet_peer_timeout(peer, 0, ConnectMilliseconds, ConnectMilliseconds);
    return ConnectionId(peer - _host->peers);
}

std::string PacketHost::AddressOf(ConnectionId connection) const {
    return DigitsOf(_host->peers[connection].address);
}

std::string PacketHost::OwnAddressTowards(ConnectionId connection) const {
    return VantleCommon::OwnAddressTowards(_host->peers[connection].address);
}

PacketHost::PacketHost(ENetHost* host, size_t maxPacketBytes)
    : _host(host), _unheard(host->peerCount, Unheard{_unheardBytes}) {
    PassOverClockChanges();
    host->maximumPacketSize = maxPacketBytes;
    host->maximumWaitingData = 4 * maxPacketBytes;
    host->intercept = &GuardDatagram;
    for (size_t connection = 0; connection < host->peerCount; ++connection)
        host->peers[connection].data = &_unheard[connection].AnswersLeft;
    // The checksum covers a number that only the two ends know. Otherwise anybody who knows a player's
    // address could say goodbye in his name. The library works the number out from the time and the host's
    // place in memory, so whoever has served the player before would know the next one, too.
    host->checksum = &enet_crc32;
    host->randomSeed = std::random_device()();
}

PacketHost::~PacketHost() {
    Flush();
    _host->peerCount = _unheard.size();
    for (size_t connection = 0; connection < _host->peerCount; ++connection) Close(ConnectionId(connection));
    enet_host_destroy(_host);
}

uint16_t PacketHost::Port() const { return _host->address.port; }

bool PacketHost::Send(ConnectionId connection, std::string_view bytes) {
    return Send(connection, std::make_shared<const std::string>(bytes));
}

bool PacketHost::Send(ConnectionId connection, const std::shared_ptr<const std::string>& bytes) {
    Unheard& unheard = _unheard[connection];
    if (unheard.Handed < MostHandedTo(_host->peers[connection]) && !_waiting.contains(connection))
        return Hand(connection, bytes);
    _waiting[connection].push_back(bytes);
    unheard.Bytes += FootprintOf(bytes->size());
    unheard.Total += FootprintOf(bytes->size());
    return true;
}

bool PacketHost::Hand(ConnectionId connection, const std::shared_ptr<const std::string>& bytes) {
    ENetPacket* packet = enet_packet_create(bytes->data(), bytes->size(),
                                            ENET_PACKET_FLAG_RELIABLE | ENET_PACKET_FLAG_NO_ALLOCATE);
    if (!packet) return false;
    struct UnderWay {
        Unheard& Of;
        std::shared_ptr<const std::string> Bytes;
    };
    Unheard& unheard = _unheard[connection];
    for (size_t* count : {&unheard.Bytes, &unheard.Handed, &unheard.Total})
        *count += FootprintOf(packet->dataLength);
    unheard.Total += LibraryBytes;
    unheard.AnswersLeft += MostAnswersTo(packet->dataLength);
    packet->userData = new UnderWay{unheard, bytes};
    packet->freeCallback = [](ENetPacket* gone) {
        const std::unique_ptr<UnderWay> heard(static_cast<UnderWay*>(gone->userData));
        for (size_t* count : {&heard->Of.Bytes, &heard->Of.Handed, &heard->Of.Total})
            *count -= FootprintOf(gone->dataLength);
        heard->Of.Total -= LibraryBytes;
    };
    // ENet has one limit for both directions; ours is meant for packets that come in.
    const size_t limit = std::exchange(_host->maximumPacketSize, bytes->size());
    const bool isQueued = enet_peer_send(&_host->peers[connection], 0, packet) == 0;
    _host->maximumPacketSize = limit;
    if (!isQueued) enet_packet_destroy(packet);
    return isQueued;
}

void PacketHost::HandWaiting() {
    for (auto at = _waiting.begin(); at != _waiting.end();) {
        auto& [connection, packets] = *at;
        Unheard& unheard = _unheard[connection];
        for (; !packets.empty() && unheard.Handed < MostHandedTo(_host->peers[connection]);
             packets.pop_front()) {
            unheard.Bytes -= FootprintOf(packets.front()->size());
            unheard.Total -= FootprintOf(packets.front()->size());
            Hand(connection, packets.front());
        }
        at = packets.empty() ? _waiting.erase(at) : std::next(at);
    }
}

void PacketHost::DropWaiting(ConnectionId connection) {
    const auto found = _waiting.find(connection);
    if (found == _waiting.end()) return;
    for (const auto& packet : found->second) {
        _unheard[connection].Bytes -= FootprintOf(packet->size());
        _unheardBytes -= FootprintOf(packet->size());
    }
    _waiting.erase(found);
}

void PacketHost::Flush() {
    PassOverClockChanges();
    HandWaiting();
    enet_host_flush(_host);
}

void PacketHost::Close(ConnectionId connection) {
    DropWaiting(connection);
    enet_peer_disconnect_now(&_host->peers[connection], Goodbye);
}

// ENet looks at every place whenever it sends or receives, and takes the first that is free. So it is shown
// only those in use, and as many more as newcomers can take at once.
void PacketHost::ShowPlaces() {
    constexpr size_t MostAtOnce = 256;
    size_t used = _host->peerCount;
    while (used > 0 && _host->peers[used - 1].state == ENET_PEER_STATE_DISCONNECTED) --used;
    _host->peerCount = std::min(_unheard.size(), used + MostAtOnce);
}

// If this program hasn't listened for so long, the other ends have given it up. Their notices may be lost,
// since there was no room left for them, so the connections are ended here.
std::optional<PacketHost::Event> PacketHost::EndForgotten() {
    const enet_uint32 now = enet_time_get();
    if (_lastPoll != 0 && now - _lastPoll >= SilenceMilliseconds)
        for (ConnectionId connection = 0; connection < _host->peerCount; ++connection)
            if (_host->peers[connection].state == ENET_PEER_STATE_CONNECTED) return GiveUp(connection);
    _lastPoll = now;
    return std::nullopt;
}

PacketHost::Event PacketHost::GiveUp(ConnectionId connection) {
    DropWaiting(connection);
    enet_peer_disconnect_now(&_host->peers[connection], 0);
    return {Event::Kind::TimedOut, connection, {}};
}

std::optional<PacketHost::Event> PacketHost::Poll() {
    if (_lookup.valid()) {
        if (_lookup.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return std::nullopt;
        const std::optional<HostAddress> found = _lookup.get();
        if (!found || !Call(*found)) return Event{Event::Kind::TimedOut, 0, {}};
    }
    PassOverClockChanges();
    if (const std::optional<Event> end = EndForgotten()) return end;
    HandWaiting();
    ShowPlaces();
    ENetEvent event;
    if (enet_host_service(_host, &event, 0) <= 0) return TendConnections();
    const auto connection = ConnectionId(event.peer - _host->peers);
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
        // ENet would end a connection without telling the other end. TendConnections does so sooner, and
        // tells it.
        enet_peer_timeout(event.peer, 0, 2 * SilenceMilliseconds, 2 * SilenceMilliseconds);
        // The throttle would take every lost packet for congestion and shrink the window.
        enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                     ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
        return Event{Event::Kind::Connected, connection, {}};
    }
    if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
        DropWaiting(connection);
        return Event{event.data == Goodbye ? Event::Kind::Closed : Event::Kind::TimedOut, connection, {}};
    }
    std::string bytes(event.packet->data, event.packet->data + event.packet->dataLength);
    enet_packet_destroy(event.packet);
    return Event{Event::Kind::Packet, connection, std::move(bytes)};
}

// Ends connections that have been silent for too long. ENet pings twice a second, but looks at its own limit
// only when it repeats a packet.
std::optional<PacketHost::Event> PacketHost::TendConnections() {
    constexpr enet_uint32 SweepMilliseconds = 250;
    constexpr int ManyAnswers = 10'000;
    if (_host->serviceTime - _lastSweep < SweepMilliseconds) return std::nullopt;
    for (ConnectionId connection = 0; connection < _host->peerCount; ++connection) {
        ENetPeer& peer = _host->peers[connection];
        int& answersLeft = _unheard[connection].AnswersLeft;
        answersLeft = std::clamp(answersLeft, FewAnswers, ManyAnswers);
        if (SilenceOf(peer) < SilenceMilliseconds) {
            RepeatSoon(peer);
            continue;
        }
        return GiveUp(connection);
    }
    _lastSweep = _host->serviceTime;
    return std::nullopt;
}

std::optional<int> PacketHost::SecondsOfSilenceLeft(ConnectionId connection) const {
    constexpr enet_uint32 NoticeableMilliseconds = 4000;
    const enet_uint32 silence = SilenceOf(_host->peers[connection]);
    if (silence < NoticeableMilliseconds) return std::nullopt;
    return int(SilenceMilliseconds - std::min(SilenceMilliseconds, silence)) / 1000;
}

void PacketHost::Wait(int milliseconds) {
    enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE | ENET_SOCKET_WAIT_INTERRUPT;
    enet_socket_wait(_host->socket, &condition, enet_uint32(milliseconds));
}

int PacketHost::RoundTripMilliseconds(ConnectionId connection) const {
    return int(_host->peers[connection].roundTripTime);
}

}  // namespace Veskaran::VantleCommon
