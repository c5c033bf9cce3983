// How honest players fare on a server of this machine while strangers do their worst: rooms of which nobody
// listens to the talker, a crowd that takes all places, a room full of boasts, requests that drip in, and
// registrations and data without end.
//     besieged_server_benchmark [SECONDS] [ATTACK…]    without names: all at once
#include <arpa/inet.h>
#include <enet/enet.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <set>

#include "assets/GameDatabaseManager.h"
#include "common/core/ServiceTemplates.h"
#include "net/service/RoomClient.h"
#include "server/BackendServer.h"
#include "server/RoomServer.h"
#include "services/backend/BackendCatalog.h"
#include "services/playfab/BackendLinks.h"
#include "vantle/scene/World.h"

using namespace Veskaran;
using namespace Veskaran::VantleCommon;
using namespace std::chrono_literals;

namespace {

using Clock = std::chrono::steady_clock;

struct Ports {
    uint16_t Rooms = 0, Accounts = 0;
};
struct Purse {
    std::string Ticket;
    PlayFab::PurchaseItemRequest Purchase;
};

Clock::time_point end;
Ports ports;
bool IsOver() { return Clock::now() >= end; }

// The server.

Purse MakeRichAccount(const std::filesystem::path& folder) {
    Backend backend({folder});
    const PlayFab::LoginWithCustomIDRequest login{{}, NewSecret(), true};
    const BackendAnswer answer = backend.Handle(login.Operation, "", Common::ToJson(login));
    Database(folder / "backend.db", "INSERT INTO balances SELECT id, 'SC', 1000000 FROM accounts");
    const auto& chest = BackendCatalog::Get<QuorvelEngine::InventoryAsset>("ChestWayside");
    return {ParseJson<PlayFab::LoginResult>(answer.Json).value().SessionTicket,
            {"", "", chest.AssetIdString(), "SC", int(BackendCatalog::StorePrices(chest, nullptr).at("SC"))}};
}

// The processor's time that the room service needs. It doesn't depend on what else this machine does.
struct Work {
    double Seconds = 0, LongestStep = 0;
};
Work* work = nullptr;  // shared with the server

double ProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

[[noreturn]] void Serve(const std::filesystem::path& folder, int channel) {
    BackendServer accounts({.Port = 0}, {folder});
    RoomTable::Settings settings;
    settings.CheckLogin = std::bind_front(&BackendServer::CheckLogin, &accounts);
    RoomServer rooms({.Port = 0}, settings);
    const Ports own{rooms.Port(), uint16_t(std::stoi(accounts.Url().substr(accounts.Url().rfind(':') + 1)))};
    if (write(channel, &own, sizeof own) != sizeof own) _exit(1);
    for (double before = ProcessorSeconds();; before = work->Seconds) {
        rooms.Serve(10);
        work->Seconds = ProcessorSeconds();
        work->LongestStep = std::max(work->LongestStep, work->Seconds - before);
    }
}

// Strangers. Each kind has an address of its own.

ENetHost* HostAt(const char* own, size_t most) {
    ENetAddress address{};
    enet_address_set_host(&address, own);
    ENetHost* host = enet_host_create(&address, most, 1, 0, 0);
    host->checksum = &enet_crc32;
    return host;
}

ENetPeer* Dial(ENetHost* host) {
    ENetAddress server{0, ports.Rooms};
    enet_address_set_host(&server, "127.0.0.1");
    return enet_host_connect(host, &server, 1, 0);
}

void Send(ENetPeer* peer, const RoomRequest& request) {
    const std::string bytes = EncodeRequest(request);
    enet_peer_send(peer, 0, enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
}

void Hear(ENetHost* host, const std::string& room, int most) {
    ENetEvent event;
    while (most-- > 0 && enet_host_service(host, &event, 0) > 0) {
        if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
        if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
        Send(event.peer, ConnectRequest{.ApplicationId = "unfriendly"});
        Send(event.peer, EnterRequest{RoomEntry::JoinOrCreate, room, {.MaxPlayers = RoomLimits::Players}});
    }
}

void TalkToTheDeaf(int room) {
    const std::string name = "deaf" + std::to_string(room);
    ENetHost* talker = HostAt("127.0.0.2", 1);
    ENetPeer* mouth = Dial(talker);
    std::vector<ENetHost*> listeners;
    for (int i = 1; i < RoomLimits::Players; ++i) {
        listeners.push_back(HostAt("127.0.0.2", 1));
        Dial(listeners.back())->windowSize = ENET_PROTOCOL_MINIMUM_WINDOW_SIZE;
    }
    const Clock::time_point start = Clock::now();
    for (size_t said = 0; !IsOver(); std::this_thread::sleep_for(1ms)) {
        Hear(talker, name, 1000);
        const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
        if (seconds < 3)
            for (ENetHost* listener : listeners) Hear(listener, name, 3);
        if (seconds < 3 || double(said) >= (seconds - 3) * 475'000) continue;
        Send(mouth, EventRequest{1, ReceiverGroup::Others, {}, std::string(60'000, 'x')});
        said += 60'000;
    }
}

void TakeAllPlaces(int) {
    ENetHost* crowd = HostAt("127.0.0.3", 4095);
    for (int dialled = 0; !IsOver(); std::this_thread::sleep_for(1ms)) {
        for (int i = 0; i < 10 && dialled < 4095; ++i, ++dialled) Dial(crowd);
        Hear(crowd, "crowd", 1000);
    }
}

// Each joiner is told of all that the others in the room have written about themselves, and is off again.
void EnterAFullRoom(int) {
    constexpr int Residents = RoomLimits::Players - 1, Visitors = 40;
    ConnectRequest boastful{.ApplicationId = "unfriendly"};
    for (int key = 0; key < int(RoomLimits::Properties); ++key)
        boastful.Properties[std::to_string(key) + std::string(100, 'k')] =
            std::string(RoomLimits::ValueBytes, 'v');
    const EnterRequest enter{RoomEntry::JoinOrCreate, "boastful", {.MaxPlayers = RoomLimits::Players}};
    ENetHost* residents = HostAt("127.0.0.5", Residents);
    ENetHost* visitors = HostAt("127.0.0.5", Visitors);
    for (int i = 0; i < Residents; ++i) Dial(residents);
    for (int i = 0; i < Visitors; ++i) Dial(visitors);
    ENetEvent event;
    while (!IsOver()) {
        for (int i = 0; i < 1000 && enet_host_service(residents, &event, i == 0) > 0; ++i) {
            if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
            if (event.type == ENET_EVENT_TYPE_CONNECT) Send(event.peer, boastful), Send(event.peer, enter);
            if (event.type == ENET_EVENT_TYPE_DISCONNECT) Dial(residents);
        }
        for (int i = 0; i < 1000 && enet_host_service(visitors, &event, 0) > 0; ++i) {
            if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
            if (event.type == ENET_EVENT_TYPE_DISCONNECT) Dial(visitors);
            if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
            Send(event.peer, ConnectRequest{.ApplicationId = "unfriendly"});
            for (int time = 0; time < 90; ++time) Send(event.peer, enter), Send(event.peer, LeaveRequest{});
        }
    }
}

// Full rooms in which everybody says as much as an address may.
void Chatter(int) {
    ENetHost* host = HostAt("127.0.0.7", 64);
    std::vector<ENetPeer*> mouths;
    for (int i = 0; i < 64; ++i) Dial(host);
    ENetEvent event;
    const Clock::time_point start = Clock::now();
    for (size_t said = 0; !IsOver(); std::this_thread::sleep_for(1ms)) {
        for (int i = 0; i < 1000 && enet_host_service(host, &event, 0) > 0; ++i) {
            if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
            if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
            Send(event.peer, ConnectRequest{.ApplicationId = "unfriendly"});
            Send(event.peer, EnterRequest{RoomEntry::JoinOrCreate,
                                          "chat" + std::to_string(mouths.size() / RoomLimits::Players),
                                          {.MaxPlayers = RoomLimits::Players}});
            mouths.push_back(event.peer);
        }
        const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
        for (; mouths.size() == 64 && double(said) < (seconds - 1) * 3900; ++said)
            Send(mouths[said % 64], EventRequest{1, ReceiverGroup::Others, {}, "x"});
    }
}

// Each connection leaves out its first packet, so that all others have to wait at the server.
void LeaveGaps(int) {
    ENetHost* host = HostAt("127.0.0.6", 64);
    for (int i = 0; i < 64; ++i) Dial(host);
    ENetEvent event;
    for (; !IsOver(); std::this_thread::sleep_for(1ms)) {
        for (int i = 0; i < 1000 && enet_host_service(host, &event, 0) > 0; ++i) {
            if (event.type == ENET_EVENT_TYPE_DISCONNECT) Dial(host);
            if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
            ++event.peer->channels[0].outgoingReliableSequenceNumber;
            for (int packet = 0; packet < 4000; ++packet)
                enet_peer_send(event.peer, 0, enet_packet_create("x", 1, ENET_PACKET_FLAG_RELIABLE));
        }
    }
}

int ConnectFrom(const std::string& own) {
    sockaddr_in from{}, to{};
    from.sin_family = to.sin_family = AF_INET;
    inet_pton(AF_INET, own.c_str(), &from.sin_addr);
    to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    to.sin_port = htons(ports.Accounts);
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    bind(line, reinterpret_cast<sockaddr*>(&from), sizeof from);
    connect(line, reinterpret_cast<sockaddr*>(&to), sizeof to);
    return line;
}

void DripRequests(int) {
    std::vector<int> lines(300, -1);
    while (!IsOver()) {
        for (int& line : lines) {
            if (line >= 0 && send(line, "a", 1, MSG_NOSIGNAL) == 1) continue;
            if (line >= 0) close(line);
            line = ConnectFrom("127.0.0.4");
            constexpr std::string_view Beginning = "POST /Client/GetTitleData HTTP/1.1\r\nX-Slow: ";
            send(line, Beginning.data(), Beginning.size(), MSG_NOSIGNAL);
        }
        std::this_thread::sleep_for(1s);
    }
}

std::string Ask(const std::string& own, const std::string& operation, const std::string& ticket,
                const std::string& body) {
    const std::string request = "POST /Client/" + operation + " HTTP/1.1\r\nX-Authorization: " + ticket +
                                "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    const int line = ConnectFrom(own);
    send(line, request.data(), request.size(), MSG_NOSIGNAL);
    std::string answer;
    char part[1000];
    for (ssize_t size; (size = recv(line, part, sizeof part, 0)) > 0;) answer.append(part, size_t(size));
    close(line);
    return answer.substr(std::min(answer.size(), answer.find("\r\n\r\n") + 4));
}

void RegisterWithoutEnd(int number) {
    while (!IsOver())
        Ask("127.0.1." + std::to_string(number + 1), "RegisterPlayFabUser", "",
            R"({"Email":")" + NewSecret() + R"(@example.org","Password":"xxxxxxxxxxxx","Username":""})");
}

// With one account from many places.
void WriteWithoutEnd(int number) {
    const PlayFab::LoginWithCustomIDRequest login{{}, NewSecret(), true};
    static const std::string ticket =
        ParseJson<PlayFab::LoginResult>(Ask("127.0.2.1", login.Operation, "", Common::ToJson(login)))
            .value()
            .SessionTicket;
    PlayFab::UpdateUserDataRequest request;
    for (int key = 0; key < 5000; ++key) request.Data[std::to_string(key)] = "";
    while (!IsOver())
        Ask("127.0.2." + std::to_string(number + 1), request.Operation, ticket, Common::ToJson(request));
}

struct Attack {
    std::string_view Name;
    int People;
    void (*Run)(int number);
};
constexpr Attack Attacks[] = {{"deaf", 4, &TalkToTheDeaf},
                              {"crowd", 1, &TakeAllPlaces},
                              {"boasts", 1, &EnterAFullRoom},
                              {"gaps", 1, &LeaveGaps},
                              {"chatter", 1, &Chatter},
                              {"drips", 1, &DripRequests},
                              {"accounts", 20, &RegisterWithoutEnd},
                              {"data", 20, &WriteWithoutEnd}};

// In truth they sit at machines of their own, and take nothing from the server's processor.
void Begin(const Attack& attack, int number) {
    [[maybe_unused]] const int priority = nice(10);  // of this thread
    attack.Run(number);
}

// Honest players.

struct Times {
    void Add(Clock::time_point since) {
        Seconds.push_back(std::chrono::duration<double>(Clock::now() - since).count());
    }
    double Percentile(size_t percent) {
        std::ranges::sort(Seconds);
        return Seconds.empty() ? 1e9 : Seconds[std::min(Seconds.size() - 1, Seconds.size() * percent / 100)];
    }
    std::vector<double> Seconds;
};

void Enter(RoomClient& client, const std::string& room) {
    client.Connect(RoomLink::To({.Port = ports.Rooms}), {.ApplicationId = "friendly"});
    const Clock::time_point giveUp = Clock::now() + 10s;
    while (!client.Room() && Clock::now() < giveUp) {
        client.Wait(5);
        client.Poll();
        if (client.IsReady() && !client.Room()) client.Enter({RoomEntry::JoinOrCreate, room});
    }
}

void JoinRooms(Times* joins) {
    for (int room = 0; !IsOver(); ++room) {
        const Clock::time_point start = Clock::now();
        RoomClient client;
        Enter(client, "joined" + std::to_string(room));
        joins->Add(start);
        std::this_thread::sleep_for(200ms);
    }
}

void Talk(Times* delays) {
    struct Ear : Vantle::Trackable {
        void Hear(const EventNotice&) { HasHeard = true; }
        bool HasHeard = false;
    } ear;
    RoomClient players[2];
    for (RoomClient& player : players) Enter(player, "talk");
    players[1].EventReceived.Add(&ear, &Ear::Hear);
    while (!IsOver() && players[0].Room() && players[1].Room()) {
        const Clock::time_point start = Clock::now();
        players[0].RaiseEvent({1, ReceiverGroup::Others, {}, "?"});
        players[0].Flush();
        for (ear.HasHeard = false; !ear.HasHeard && Clock::now() < start + 5s;)
            players[1].Wait(5), players[1].Poll();
        delays->Add(start);
        std::this_thread::sleep_for(20ms);
        players[0].Poll();
    }
}

// How late this machine wakes whoever sleeps: no server can help that.
void Doze(Times* delays) {
    while (!IsOver()) {
        const Clock::time_point due = Clock::now() + 5ms;
        std::this_thread::sleep_until(due);
        delays->Add(due);
    }
}

void BuyChests(const Purse& purse, Times* purchases) {
    const auto link = MakeServerLink("http://127.0.0.1:" + std::to_string(ports.Accounts));
    while (!IsOver()) {
        const Clock::time_point start = Clock::now();
        link->Send(purse.Purchase.Operation, purse.Ticket, Common::ToJson(purse.Purchase));
        std::optional<BackendAnswer> answer;
        while (!(answer = link->Receive())) std::this_thread::sleep_for(1ms);
        if (answer->IsSuccess) purchases->Add(start);
        std::this_thread::sleep_for(100ms);
    }
}

}  // namespace

int main(int argc, char** argv) {
    const int seconds = argc > 1 ? std::clamp(std::atoi(argv[1]), 5, 300) : 30;
    Common::RegisterServiceTemplates();
    QuorvelEngine::RegisterAssetServices();
    QuorvelEngine::GameDatabaseManager::GenerateSingletonInstance();
    const auto folder = std::filesystem::temp_directory_path() / ("besieged-" + NewSecret().substr(0, 8));
    const Purse purse = MakeRichAccount(folder);

    work = new (mmap(nullptr, sizeof(Work), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Work;
    int channel[2];
    if (pipe(channel) != 0) return 1;
    const pid_t server = fork();
    if (server == 0) Serve(folder, channel[1]);
    if (read(channel[0], &ports, sizeof ports) != sizeof ports || enet_initialize() != 0) return 1;

    end = Clock::now() + std::chrono::seconds(seconds);
    Times joins, delays, purchases, wakings;
    std::vector<std::jthread> people;
    const std::set<std::string_view> names(argv + std::min(argc, 2), argv + argc);
    for (const Attack& attack : Attacks)
        for (int number = 0; number < attack.People && (names.empty() || names.contains(attack.Name));
             ++number)
            people.emplace_back(&Begin, std::cref(attack), number);
    people.emplace_back(&JoinRooms, &joins);
    people.emplace_back(&Talk, &delays);
    people.emplace_back(&Doze, &wakings);
    people.emplace_back(&BuyChests, std::cref(purse), &purchases);
    people.clear();

    rusage usage{};
    kill(server, SIGKILL);
    wait4(server, nullptr, 0, &usage);
    std::filesystem::remove_all(folder);
    std::printf("slowest of %zu joins: %.2f s\n", joins.Seconds.size(), joins.Percentile(100));
    std::printf("99 of 100 of %zu room messages: within %.1f ms\n", delays.Seconds.size(),
                delays.Percentile(99) * 1000);
    std::printf("slowest of %zu purchases: %.2f s\n", purchases.Seconds.size(), purchases.Percentile(100));
    std::printf("rooms: %.0f%% of a processor, %.1f ms for the longest step\n", 100 * work->Seconds / seconds,
                work->LongestStep * 1000);
    std::printf("server: %ld MB at most\n", usage.ru_maxrss / 1024);
    const double lateness = wakings.Percentile(99);
    std::printf("this machine: 99 of 100 sleepers woken within %.1f ms\n", lateness * 1000);
    // A message passes three who sleep, and a join or a purchase some more.
    const bool isFine = joins.Percentile(100) < 1 + 10 * lateness &&
                        delays.Percentile(99) < 0.1 + 3 * lateness &&
                        purchases.Percentile(100) < 1 + 10 * lateness && usage.ru_maxrss < 150 * 1024;
    std::fflush(stdout);
    _exit(!isFine);
}
