#include <dlfcn.h>
#include <enet/enet.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <sys/time.h>
#include <unistd.h>
#include <atomic>
#include <cstring>
#include <ctime>
#include <deque>
#include <random>
#include <set>
#include <string_view>
#include "net/service/PacketGuard.h"
#include "net/service/PacketHost.h"

namespace {

int64_t clockChange = 0;  // in milliseconds
std::atomic<bool> isNameServerSilent = false;

}  // namespace

// The system's own, for the library, too; but here it can be set.
extern "C" int gettimeofday(timeval* now, void*) noexcept {
    timespec real{};
    clock_gettime(CLOCK_REALTIME, &real);
    const int64_t microseconds = real.tv_sec * 1'000'000 + real.tv_nsec / 1000 + clockChange * 1000;
    *now = {microseconds / 1'000'000, microseconds % 1'000'000};
    return 0;
}

// Likewise, but here it can be slow, and it knows a friend's game.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    for (int wait = 0; isNameServerSilent; ++wait) {
        usleep(1000);
        if (wait == 2000) isNameServerSilent = false;
    }
    static const auto real = decltype(&getaddrinfo)(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (name == std::string_view("nobody")) return EAI_NONAME;
    return real(name == std::string_view("friend") ? "127.0.0.1" : name, service, hints, found);
}

namespace Veskaran::VantleCommon {

namespace {

// A datagram to a peer, from numbers of one, two or four bytes.
class Datagram {
public:
    explicit Datagram(uint32_t peer = 0) { (*this)(peer, 2); }
    Datagram& operator()(uint32_t number, int size) {
        for (int shift = 8 * (size - 1); shift >= 0; shift -= 8)
            _bytes.push_back(enet_uint8(number >> shift));
        return *this;
    }
    Datagram& Command(int kind, int sequenceNumber) {
        return (*this)(uint32_t(kind), 1)(0, 1)(uint32_t(sequenceNumber), 2);
    }
    Datagram& Reliable(int sequenceNumber) {
        return Command(ENET_PROTOCOL_COMMAND_SEND_RELIABLE, sequenceNumber)(0, 2);
    }
    Datagram& Fragment(int sequenceNumber, uint32_t count, uint32_t length) {
        return Command(ENET_PROTOCOL_COMMAND_SEND_FRAGMENT, sequenceNumber)(uint32_t(sequenceNumber), 2)(
            1, 2)(count, 4)(0, 4)(length, 4)(0, 4)('x', 1);
    }
    bool operator==(const Datagram&) const = default;
    // While so much waits for the first.
    bool Passes(size_t waitingBytes = 0) const { return Guarded(waitingBytes) == *this; }
    // What is left of this one.
    Datagram Guarded(size_t waitingBytes = 0) const {
        const std::unique_ptr<ENetHost, decltype(&enet_host_destroy)> host(
            enet_host_create(nullptr, 1, 1, 0, 0), &enet_host_destroy);
        ENetAddress nowhere{ENET_HOST_TO_NET_32(0x7f000001), 9};
        enet_host_connect(host.get(), &nowhere, 1, 0);
        host->maximumPacketSize = 64 << 10;
        host->maximumWaitingData = 256 << 10;
        host->peers->totalWaitingData = waitingBytes;
        host->checksum = &enet_crc32;
        int answersLeft = 8;
        host->peers->data = &answersLeft;
        std::vector<enet_uint8> sealed = Sealed(host->peers->connectID);
        host->receivedData = sealed.data();
        host->receivedDataLength = sealed.size();
        Datagram left;
        if (GuardDatagram(host.get(), nullptr) != 0) return left;
        sealed.resize(host->receivedDataLength);
        left._bytes = sealed;
        left._bytes.erase(left._bytes.begin() + HeadSize,
                          left._bytes.begin() + HeadSize + sizeof(enet_uint32));
        EXPECT_EQ(sealed, left.Sealed(host->peers->connectID)) << "or the library would refuse what is left";
        return left;
    }
    // As whoever takes this for the connection's number.
    void Send(ENetSocket socket, uint16_t port, enet_uint32 connection) const {
        std::vector<enet_uint8> sealed = Sealed(connection);
        const ENetBuffer buffer{sealed.data(), sealed.size()};
        const ENetAddress address{ENET_HOST_TO_NET_32(0x7f000001), port};
        enet_socket_send(socket, &address, &buffer, 1);
    }

private:
    static constexpr size_t HeadSize = 2;

    // With a checksum behind the number of the peer.
    std::vector<enet_uint8> Sealed(enet_uint32 connection) const {
        std::vector<enet_uint8> sealed = _bytes;
        sealed.insert(sealed.begin() + HeadSize, sizeof connection, 0);
        const ENetBuffer buffer{sealed.data(), sealed.size()};
        std::memcpy(&sealed[HeadSize], &connection, sizeof connection);
        const enet_uint32 checksum = enet_crc32(&buffer, 1);
        std::memcpy(&sealed[HeadSize], &checksum, sizeof checksum);
        return sealed;
    }

    std::vector<enet_uint8> _bytes;
};

TEST(PacketHostTest, WhatWouldOnlyTakeUpRoomIsPassedOver) {
    EXPECT_TRUE(Datagram().Reliable(1).Reliable(2).Fragment(3, 40, 40'000).Passes());
    EXPECT_TRUE(Datagram().Reliable(0xFFFF).Passes()) << "it has come before, and is acknowledged again";
    EXPECT_TRUE(Datagram().Reliable(600).Passes()) << "of a long burst that has lost its first";
    EXPECT_EQ(Datagram().Reliable(2'000).Reliable(1).Reliable(2'001).Guarded(), Datagram().Reliable(1))
        << "the others would wait for too many, and the first for ever if it went with them";
    EXPECT_FALSE(Datagram().Fragment(1, 1 << 20, 1).Passes()) << "a million pieces of one letter";
    EXPECT_FALSE(Datagram().Command(ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE, 1)(1, 2)(0, 2).Passes());
    EXPECT_FALSE(Datagram().Reliable(1)(ENET_PROTOCOL_COMMAND_SEND_RELIABLE, 1).Passes()) << "cut off";
    constexpr int WantsAnswer = ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE;
    EXPECT_FALSE(Datagram().Command(ENET_PROTOCOL_COMMAND_DISCONNECT | WantsAnswer, 1)(0, 4).Passes())
        << "his place would stay taken until he has got it";
    Datagram talkative;
    for (int i = 0; i < 8; ++i) talkative.Command(ENET_PROTOCOL_COMMAND_ACKNOWLEDGE, i)(0, 4);
    EXPECT_TRUE(talkative.Passes());
    EXPECT_FALSE(talkative.Command(ENET_PROTOCOL_COMMAND_ACKNOWLEDGE, 8)(0, 4).Passes());
    Datagram crowded;
    for (int i = 1; i < 40; ++i) crowded.Reliable(i);
    EXPECT_FALSE(crowded.Passes());
    constexpr size_t NearlyFull = 200 << 10;
    EXPECT_FALSE(Datagram().Reliable(2).Passes(NearlyFull));
    EXPECT_TRUE(Datagram().Reliable(1).Passes(NearlyFull)) << "or the rest would wait for ever";
}

using Kind = PacketHost::Event::Kind;

bool HasConnected(PacketHost& guest, PacketHost& server) {
    bool isHere = false, isThere = false;
    for (int round = 0; round < 1000 && !(isHere && isThere); ++round) {
        if (const auto event = server.Poll()) isThere |= event->Type == Kind::Connected;
        guest.Wait(1);
        if (const auto event = guest.Poll()) isHere |= event->Type == Kind::Connected;
    }
    return isHere && isThere;
}

TEST(PacketHostTest, TellsAddressesThatLeadNowhereFromOutside) {
    for (const char* inside : {"10.0.0.1", "172.31.255.1", "192.168.1.20", "100.64.0.1", "127.0.0.1"})
        EXPECT_TRUE(HostAddress{inside}.IsOfPrivateNetwork()) << inside;
    for (const char* outside : {"9.255.255.255", "172.32.0.1", "192.169.0.1", "100.128.0.1", "8.8.8.8", ""})
        EXPECT_FALSE(HostAddress{outside}.IsOfPrivateNetwork()) << outside;
}

TEST(PacketHostTest, WhoAsksForAPlaceAndNeverAnswersGivesItUp) {
    const auto server = PacketHost::Listen({.Port = 0}, 4, 1000);
    ASSERT_TRUE(server);
    const HostAddress address{.Port = server->Port()};
    std::deque<std::unique_ptr<PacketHost>> strangers;
    for (int i = 0; i < 10; ++i) {
        strangers.push_back(PacketHost::Connect(address, 1000));
        strangers.back()->Flush();
        server->Poll();
    }
    EXPECT_TRUE(HasConnected(*PacketHost::Connect(address, 1000), *server));
}

TEST(PacketHostTest, NobodyWaitsForTheNameServer) {
    const auto server = PacketHost::Listen({.Port = 0}, 4, 1000);
    ASSERT_TRUE(server);
    for (const char* name : {"friend", "nobody"}) {
        isNameServerSilent = true;
        const auto guest = PacketHost::Connect({name, server->Port()}, 1000);
        ASSERT_TRUE(guest);
        EXPECT_FALSE(guest->Poll());
        EXPECT_TRUE(isNameServerSilent.exchange(false));
        std::optional<PacketHost::Event> event;
        for (int round = 0; round < 5000 && !event; ++round) {
            server->Poll();
            guest->Wait(1);
            event = guest->Poll();
        }
        ASSERT_TRUE(event) << name;
        EXPECT_EQ(event->Type, name == std::string("friend") ? Kind::Connected : Kind::TimedOut);
    }
}

// Otherwise the server could be made to flood an address that has never asked for anything.
TEST(PacketHostTest, WhoCannotHearTheServerCannotConnect) {
    const auto server = PacketHost::Listen({.Port = 0}, 4, 1000);
    ASSERT_TRUE(server);
    constexpr uint32_t ToNobody = 0xFFF, Control = 0xFF, WantsAnswer = ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE;
    Datagram asking(ToNobody);
    asking(ENET_PROTOCOL_COMMAND_CONNECT | WantsAnswer, 1)(Control, 1)(1, 2)(ToNobody, 2)(0, 2);
    for (const uint32_t part : {1000, 65536, 1, 0, 0, 5000, 2, 2, 0, 0}) asking(part, 4);
    Datagram blindAnswer;
    blindAnswer(ENET_PROTOCOL_COMMAND_ACKNOWLEDGE, 1)(Control, 1)(1, 2)(1, 2)(enet_time_get() & 0xFFFF, 2);
    const ENetSocket liar = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    for (const Datagram& datagram : {asking, blindAnswer}) {
        datagram.Send(liar, server->Port(), 0);
        server->Wait(1000);
        EXPECT_FALSE(server->Poll());
    }
    enet_socket_destroy(liar);
}

TEST(PacketHostTest, NobodyElseSaysGoodbyeForAGuest) {
    const auto server = PacketHost::Listen({.Port = 0}, 4, 1000);
    ASSERT_TRUE(server);
    const std::unique_ptr<ENetHost, decltype(&enet_host_destroy)> guest(enet_host_create(nullptr, 1, 1, 0, 0),
                                                                        &enet_host_destroy);
    guest->checksum = &enet_crc32;
    const ENetAddress address{ENET_HOST_TO_NET_32(0x7f000001), server->Port()};
    const ENetPeer* line = enet_host_connect(guest.get(), &address, 1, 0);
    const auto next = [&] {
        std::optional<PacketHost::Event> event;
        for (int round = 0; round < 100 && !event; ++round) {
            ENetEvent ignored;
            enet_host_service(guest.get(), &ignored, 1);
            event = server->Poll();
        }
        return event;
    };
    ASSERT_TRUE(next());
    Datagram goodbye(uint32_t(line->outgoingSessionID) << ENET_PROTOCOL_HEADER_SESSION_SHIFT);
    goodbye.Command(ENET_PROTOCOL_COMMAND_DISCONNECT, 1)(1, 4);
    goodbye.Send(guest->socket, server->Port(), line->connectID + 1);
    EXPECT_FALSE(next());
    goodbye.Send(guest->socket, server->Port(), line->connectID);
    EXPECT_TRUE(next()) << "it is the guest's own";
}

TEST(PacketHostTest, WhoeverHasServedAGuestDoesNotKnowTheNumberOfHisNextLine) {
    constexpr size_t Lines = 3;
    std::set<enet_uint32> numbers;
    while (numbers.size() < Lines) {
        ENetAddress address{ENET_HOST_TO_NET_32(0x7f000001), 0};
        const ENetSocket server = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
        ASSERT_EQ(enet_socket_bind(server, &address), 0);
        enet_socket_get_address(server, &address);
        PacketHost::Connect({"127.0.0.1", address.port}, 1000)->Flush();
        struct {
            ENetProtocolHeader Header;
            enet_uint32 Checksum;
            ENetProtocolConnect Request;
        } call{};
        ENetBuffer buffer{&call, sizeof call};
        ASSERT_EQ(enet_socket_receive(server, nullptr, &buffer, 1), int(sizeof call));
        enet_socket_destroy(server);
        ASSERT_TRUE(numbers.insert(call.Request.connectID).second);
    }
}

// The library alone would look through all of it for each packet that comes or goes.
TEST(PacketHostTest, ALongQueueArrivesInOrderAndGoesWithItsLine) {
    const auto server = PacketHost::Listen({.Port = 0}, 1, 1 << 16);
    ASSERT_TRUE(server);
    auto guest = PacketHost::Connect({.Port = server->Port()}, 1 << 16);
    ASSERT_TRUE(HasConnected(*guest, *server));
    constexpr int Packets = 3000;
    const auto say = [&] {
        for (int number = 0; number < Packets; ++number)
            server->Send(0, std::to_string(number) + std::string(900, ' '));
        EXPECT_GT(server->UnheardBytes(0), Packets * 900u);
    };
    say();
    int heard = 0;
    for (int round = 0; round < 20'000 && heard < Packets; ++round) {
        server->Poll();
        const auto event = guest->Poll();
        if (!event) continue;
        ASSERT_EQ(std::stoi(event->Bytes), heard++);
    }
    EXPECT_EQ(heard, Packets);
    for (int round = 0; round < 1000 && server->UnheardBytes() > 0; ++round) guest->Poll(), server->Poll();
    EXPECT_EQ(server->UnheardBytes(), 0u);

    say();
    server->Close(0);
    EXPECT_EQ(server->UnheardBytes(), 0u);
    guest = PacketHost::Connect({.Port = server->Port()}, 1 << 16);
    ASSERT_TRUE(HasConnected(*guest, *server));
    for (int round = 0; round < 50; ++round) {
        server->Poll();
        EXPECT_FALSE(guest->Poll()) << "meant for the one before";
    }
}

// Otherwise three strangers could say more to somebody far away than he is sent, until he is taken for deaf.
TEST(PacketHostTest, OneRoundTripTakesAllThatARoomSaysInHalfASecond) {
    const auto server = PacketHost::Listen({.Port = 0}, 1, 1000);
    ASSERT_TRUE(server);
    const auto guest = PacketHost::Connect({.Port = server->Port()}, 1 << 20);
    ASSERT_TRUE(HasConnected(*guest, *server));
    constexpr int Words = 1500;
    for (int word = 0; word < Words; ++word) server->Send(0, "x");
    server->Flush();
    int heard = 0;
    for (int round = 0; round < 100 && heard < Words; ++round, guest->Wait(1))
        while (guest->Poll()) ++heard;
    EXPECT_EQ(heard, Words);
}

// Passes on what a guest and a server say to each other, a second late, and loses a tenth of it.
class SlowLine {
public:
    explicit SlowLine(uint16_t serverPort)
        : _socket(enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM)), _server{Loopback, serverPort} {
        const ENetAddress own{Loopback, ENET_PORT_ANY};
        enet_socket_bind(_socket, &own);
        enet_socket_set_option(_socket, ENET_SOCKOPT_NONBLOCK, 1);
    }
    ~SlowLine() { enet_socket_destroy(_socket); }
    SlowLine(const SlowLine&) = delete;
    SlowLine& operator=(const SlowLine&) = delete;

    uint16_t Port() const {
        ENetAddress own{};
        enet_socket_get_address(_socket, &own);
        return own.port;
    }
    void Pump(int64_t now) {
        char bytes[ENET_PROTOCOL_MAXIMUM_MTU];
        ENetBuffer buffer{bytes, sizeof bytes};
        ENetAddress from{};
        for (int size; (size = enet_socket_receive(_socket, &from, &buffer, 1)) > 0;) {
            const bool isFromServer = from.port == _server.port;
            if (!isFromServer) _guest = from;
            if (_random() % 10 != 0)
                _underWay.push_back(
                    {now + 1000, isFromServer ? _guest : _server, std::string(bytes, size_t(size))});
        }
        for (; !_underWay.empty() && _underWay.front().Due <= now; _underWay.pop_front()) {
            std::string& due = _underWay.front().Bytes;
            const ENetBuffer sent{due.data(), due.size()};
            enet_socket_send(_socket, &_underWay.front().To, &sent, 1);
        }
    }

private:
    inline static const enet_uint32 Loopback = ENET_HOST_TO_NET_32(0x7f000001);
    struct Passing {
        int64_t Due;
        ENetAddress To;
        std::string Bytes;
    };

    ENetSocket _socket;
    ENetAddress _server, _guest{};
    std::minstd_rand _random;
    std::deque<Passing> _underWay;
};

TEST(PacketHostTest, WhatASlowLineLosesAgainAndAgainHoldsUpTheRestForSecondsOnly) {
    const auto server = PacketHost::Listen({.Port = 0}, 1, 1000);
    ASSERT_TRUE(server);
    SlowLine line(server->Port());
    const auto guest = PacketHost::Connect({.Port = line.Port()}, 1000);
    constexpr int64_t Step = 20, End = 30 * 60'000;
    int64_t longest = 0;
    int heard = 0;
    for (int64_t now = 0; now < End; now += Step, clockChange += Step) {
        while (const auto event = guest->Poll()) ASSERT_NE(event->Type, Kind::TimedOut);
        if (now > 10'000 && now % 100 == 0) guest->Send(0, std::to_string(now));
        guest->Flush();
        line.Pump(now);
        while (const auto event = server->Poll()) {
            if (event->Type != Kind::Packet) continue;
            longest = std::max<int64_t>(longest, now - std::stoll(event->Bytes));
            ++heard;
        }
        server->Flush();
    }
    EXPECT_GT(heard, 17'000);
    EXPECT_LT(longest, 6000);
}

TEST(PacketHostTest, NoLineEndsWhenTheClockIsSet) {
    const auto server = PacketHost::Listen({.Port = 0}, 4, 1000);
    ASSERT_TRUE(server);
    const auto guest = PacketHost::Connect({.Port = server->Port()}, 1000);
    ASSERT_TRUE(HasConnected(*guest, *server));
    for (const int64_t change : {3'600'000, -3'600'000}) {
        guest->Send(0, "is under way");
        guest->Flush();
        clockChange += change;
        for (int round = 0; round < 300; ++round) {
            for (PacketHost* host : {guest.get(), server.get()}) {
                const auto event = host->Poll();
                ASSERT_FALSE(event && event->Type == Kind::TimedOut) << change;
            }
            guest->Wait(1);
        }
    }
}

// A guest whose line was silent for too long is given up, and hears of it as soon as he is back.
TEST(PacketHostTest, WhoIsGivenUpLearnsItWhenHeComesBack) {
    for (const int64_t stride : {150, 350, 550, 750, 950}) {
        const auto server = PacketHost::Listen({.Port = 0}, 4, 1000);
        ASSERT_TRUE(server);
        const auto guest = PacketHost::Connect({.Port = server->Port()}, 1000);
        ASSERT_TRUE(HasConnected(*guest, *server));
        guest->Send(0, "is heard");
        for (int round = 0; round < 50; ++round) guest->Poll(), guest->Wait(1), server->Poll();
        bool isGivenUp = false;
        for (int64_t passed = 0; passed < 40'000 && !isGivenUp; passed += stride) {
            clockChange += stride;  // too little to be taken for a setting
            server->Send(0, "goes unheard");
            const auto event = server->Poll();
            isGivenUp = event && event->Type == Kind::TimedOut;
        }
        ASSERT_TRUE(isGivenUp) << stride;
        bool isTold = false;
        for (int round = 0; round < 100 && !isTold; ++round) {
            guest->Wait(1);
            const auto event = guest->Poll();
            isTold = event && event->Type == Kind::TimedOut;
        }
        EXPECT_TRUE(isTold) << stride;
    }
}

}  // namespace

}  // namespace Veskaran::VantleCommon
