// Rooms of four that talk on loopback, against a server in a process of its own.
// usage: room_server_benchmark [ROOMS [EVENTS_A_SECOND_IN_A_ROOM [SECONDS]]]
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstring>

#include "net/service/RoomClient.h"
#include "server/RoomServer.h"

using namespace Veskaran::VantleCommon;

namespace {

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Each event carries the time at which it left.
struct Stopwatch : Vantle::Trackable {
    void OnEvent(const EventNotice& event) {
        double sentAt = 0;
        std::memcpy(&sentAt, event.Content.data(), sizeof sentAt);
        Delays.push_back(Now() - sentAt);
    }
    std::vector<double> Delays;
};

void PollUntil(std::span<RoomClient> clients, auto isDone) {
    while (!isDone())
        for (RoomClient& client : clients) client.Poll();
}

}  // namespace

int main(int argc, char** argv) {
    const auto argument = [&](int index, int otherwise) {
        return index < argc ? std::atoi(argv[index]) : otherwise;
    };
    // A match has some ten thousand events in half an hour, and each may pass twice.
    const int rooms = argument(1, 500), rate = argument(2, 11), seconds = argument(3, 8);
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);

    RoomServer server({.Port = 0}, {});
    const double serverStart = Now();
    const pid_t process = server.IsListening() ? fork() : -1;
    if (process < 0) return 1;
    while (process == 0) server.Serve(10);

    std::vector<RoomClient> clients(size_t(rooms) * 4);
    const auto membersOf = [&](int room) { return std::span(clients).subspan(size_t(room) * 4, 4); };
    Stopwatch stopwatch;
    for (int room = 0; room < rooms; ++room) {
        for (RoomClient& client : membersOf(room)) {
            client.EventReceived.Add(&stopwatch, &Stopwatch::OnEvent);
            client.Connect(RoomLink::To({.Port = server.Port()}), {});
            PollUntil(membersOf(room), [&] { return client.IsReady(); });
            client.Enter({RoomEntry::JoinOrCreate, std::to_string(room)});
            PollUntil(membersOf(room), [&] { return client.Room(); });
        }
    }

    // Polling all clients would take longer than the server does, so only rooms with an event under way are
    // polled.
    struct UnderWay {
        int Room;
        size_t Missing;
    };
    std::vector<UnderWay> underWay;
    const int total = rooms * rate * seconds;
    const double start = Now();
    for (int sent = 0; sent < total || !underWay.empty();) {
        if (const double now = Now(); sent < total && now >= start + double(sent) / (rooms * rate)) {
            std::string content(120, 'x');
            std::memcpy(content.data(), &now, sizeof now);
            RoomClient& sender = membersOf(sent % rooms)[size_t(sent / rooms % 4)];
            sender.RaiseEvent({1, ReceiverGroup::Others, {}, content});
            sender.Flush();
            underWay.push_back({sent++ % rooms, 3});
        }
        for (UnderWay& event : underWay) {
            const size_t before = stopwatch.Delays.size();
            for (RoomClient& client : membersOf(event.Room)) client.Poll();
            event.Missing -= std::min(event.Missing, stopwatch.Delays.size() - before);
        }
        std::erase_if(underWay, [](const UnderWay& event) { return event.Missing == 0; });
        if (Now() > start + seconds + 2) break;
    }

    rusage usage{};
    kill(process, SIGKILL);
    wait4(process, nullptr, 0, &usage);
    const auto secondsOf = [](timeval time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
    std::vector<double>& delays = stopwatch.Delays;
    if (delays.empty()) return 1;
    std::ranges::sort(delays);
    std::printf(
        "%d rooms, %zu of %d arrived: median %.2f ms, 99 of 100 within %.2f ms; server %.0f %% of a core, "
        "%ld MB\n",
        rooms, delays.size(), total * 3, delays[delays.size() / 2] * 1e3,
        delays[delays.size() * 99 / 100] * 1e3,
        100 * (secondsOf(usage.ru_utime) + secondsOf(usage.ru_stime)) / (Now() - serverStart),
        usage.ru_maxrss / 1024);
    std::fflush(stdout);
    _exit(0);
}
