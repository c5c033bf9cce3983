// Rooms of four that talk on loopback, against a server in a process of its own. Each room has a thread that
// sleeps until its next event is due or has arrived, so the load costs little beside its packets.
// usage: room_server_benchmark [ROOMS [EVENTS_A_SECOND_IN_A_ROOM [SECONDS]]]
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

#include "net/service/RoomClient.h"
#include "server/RoomServer.h"

using namespace Veskaran::VantleCommon;
using namespace std::chrono_literals;

namespace {

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

// The clients only enter the room. From then on its thread uses their links, which share nothing with others.
class TalkingRoom {
public:
    void Enter(uint16_t port, const std::string& name) {
        for (size_t seat = 0; seat < Seats; ++seat) {
            RoomClient& client = _clients[seat];
            std::unique_ptr<RoomLink> link = RoomLink::To({.Port = port});
            _links[seat] = link.get();
            client.Connect(std::move(link), {});
            while (client.Poll(), !client.IsReady()) client.Wait(1);
            client.Enter({RoomEntry::JoinOrCreate, name});
            while (client.Poll(), !client.Room()) client.Wait(1);
        }
        Drain();
    }

    // The players take turns to speak. The first event that doesn't arrive ends the measurement.
    void Talk(const std::string& request, Clock::time_point start, Clock::duration interval, int events) {
        std::this_thread::sleep_until(start - 500ms);
        Drain();
        for (int event = 0; event < events; ++event) {
            const Clock::time_point due = start + event * interval;
            std::this_thread::sleep_until(due);
            RoomLink& sender = *_links[size_t(event) % Seats];
            const Clock::time_point sentAt = Clock::now();
            Lags.push_back(sentAt - due);
            sender.Send(request);
            sender.Flush();
            for (RoomLink* link : _links) {
                if (link == &sender) continue;
                if (!Receive(*link, sentAt + 2s)) return;
                Delays.push_back(Clock::now() - sentAt);
            }
            Drain();
        }
    }

    std::vector<Milliseconds> Delays;  // from the sender to each of the others
    std::vector<Milliseconds> Lags;    // of the sender behind its plan

private:
    static constexpr size_t Seats = 4;

    static bool Receive(RoomLink& link, Clock::time_point deadline) {
        while (Clock::now() < deadline) {
            link.Wait(100);
            if (const auto event = link.Poll()) return event->Type == RoomLink::Event::Kind::Packet;
        }
        return false;
    }

    // Packets are acknowledged only by polling.
    void Drain() {
        for (RoomLink* link : _links)
            while (link->Poll()) continue;
    }

    std::array<RoomClient, Seats> _clients;
    std::array<RoomLink*, Seats> _links{};
};

double ProcessorSeconds(pid_t process) {
    clockid_t clock{};
    timespec time{};
    clock_getcpuclockid(process, &clock);
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

double Percentile(std::vector<Milliseconds>& times, size_t percent) {
    std::ranges::sort(times);
    return times[times.size() * percent / 100].count();
}

}  // namespace

int main(int argc, char** argv) {
    const auto argument = [&](int index, int otherwise) {
        return index < argc ? std::max(1, std::atoi(argv[index])) : otherwise;
    };
    // A match has some ten thousand events in half an hour, and each may pass twice.
    const int count = argument(1, 500), rate = argument(2, 11), seconds = argument(3, 8);
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);

    RoomServer server({.Port = 0}, RoomTable::Settings::WithoutLimits(), RoomServer::MaxClients);
    const pid_t process = server.IsListening() ? fork() : -1;
    if (process < 0) return 1;
    while (process == 0) server.Serve(10);

    std::vector<TalkingRoom> rooms(count);
    for (int room = 0; room < count; ++room) rooms[room].Enter(server.Port(), std::to_string(room));

    const std::string request =
        EncodeRequest(EventRequest{1, ReceiverGroup::Others, {}, std::string(120, 'x')});
    const Clock::duration interval = Clock::duration(1s) / rate;
    const Clock::time_point start = Clock::now() + 1s;
    std::vector<std::jthread> threads;
    for (int room = 0; room < count; ++room)
        threads.emplace_back([&, room] {
            rooms[room].Talk(request, start + interval * room / count, interval, rate * seconds);
        });
    std::this_thread::sleep_until(start);
    const double serverBefore = ProcessorSeconds(process), ownBefore = ProcessorSeconds(getpid());
    threads.clear();
    const double percentOfCore = 100 / std::chrono::duration<double>(Clock::now() - start).count();
    const double serverLoad = (ProcessorSeconds(process) - serverBefore) * percentOfCore;
    const double ownLoad = (ProcessorSeconds(getpid()) - ownBefore) * percentOfCore;

    rusage usage{};
    kill(process, SIGKILL);
    wait4(process, nullptr, 0, &usage);
    std::vector<Milliseconds> delays, lags;
    for (const TalkingRoom& room : rooms) {
        delays.insert(delays.end(), room.Delays.begin(), room.Delays.end());
        lags.insert(lags.end(), room.Lags.begin(), room.Lags.end());
    }
    if (delays.empty()) return 1;
    std::printf("%d rooms, %zu of %d arrived: median %.2f ms, 99 of 100 within %.2f ms\n", count,
                delays.size(), count * rate * seconds * 3, Percentile(delays, 50), Percentile(delays, 99));
    std::printf("server: %.0f %% of a core, %ld MB\n", serverLoad, usage.ru_maxrss / 1024);
    std::printf("senders: %.0f %% of a core, 99 of 100 sent within %.2f ms of their time\n", ownLoad,
                Percentile(lags, 99));
    std::fflush(stdout);
    _exit(0);
}
