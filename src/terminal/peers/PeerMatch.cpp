#include "terminal/peers/PeerMatch.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <deque>
#include <map>
#include <thread>

#include "common/logging/LogService.h"
#include "engine/core/ComparedState.h"
#include "server/RoomServer.h"
#include "terminal/peers/PeerSession.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Prints what a process writes to one of its streams line by line, each after the name of its seat.
class NamedLines {
public:
    NamedLines(PlayerId seat, FILE* stream) : _seat(seat), _stream(stream) {
        if (pipe(_ends.data()) != 0) _ends = {-1, -1};
    }

    // In the process that writes.
    void Capture() {
        dup2(_ends[1], fileno(_stream));
        close(_ends[0]);
        close(_ends[1]);
    }
    // In the process that reads, once the other one has started.
    void Follow() {
        close(_ends[1]);
        _reader = std::thread([this] { CopyLines(); });
    }
    void Join() { _reader.join(); }

private:
    void CopyLines() const {
        FILE* lines = fdopen(_ends[0], "r");
        if (!lines) return;
        char* line = nullptr;
        size_t capacity = 0;
        while (getline(&line, &capacity, lines) > 0)
            std::fprintf(_stream, "%s: %s", NameOf(_seat).c_str(), line);
        std::free(line);
        std::fclose(lines);
    }

    PlayerId _seat;
    FILE* _stream;
    std::array<int, 2> _ends{};
    std::thread _reader;
};

// Compares what the processes report of each event, in the order of the events, and tells the first
// difference.
class Comparison {
public:
    void Add(PlayerId seat, const std::string& report) {
        if (report == PeerSession::LossReport) {
            // A relay host may have seen events that never reach the others.
            _lostSeat = seat;
            _reports.erase(seat);
            return;
        }
        const size_t event = _reports[seat].size();
        _reports[seat].push_back(report);
        for (auto& [otherSeat, others] : _reports) {
            if (!_isAlike || event >= others.size() || MergeDigestReports(others[event], report)) continue;
            std::printf("event %zu differs: %s has %s, %s has %s\n", event + 1, NameOf(otherSeat).c_str(),
                        others[event].c_str(), NameOf(seat).c_str(), report.c_str());
            _isAlike = false;
        }
    }
    bool IsAlike() const { return _isAlike; }
    PlayerId LostSeat() const { return _lostSeat; }

private:
    std::map<PlayerId, std::vector<std::string>> _reports;
    PlayerId _lostSeat = PlayerId::Invalid;
    bool _isAlike = true;
};

// Of all the processes that are started while it exists, one can take it.
class OnlyToken {
public:
    OnlyToken() {
        std::array<int, 2> ends{};
        if (pipe(ends.data()) != 0) return;
        _end = ends[0];
        dprintf(ends[1], "!");
        close(ends[1]);
    }
    ~OnlyToken() { close(_end); }
    OnlyToken(const OnlyToken&) = delete;
    OnlyToken& operator=(const OnlyToken&) = delete;

    bool Take() const {
        char token = 0;
        return read(_end, &token, 1) == 1;
    }

private:
    int _end = -1;
};

// The lines that one process reports, read without waiting.
class ReportPipe {
public:
    ReportPipe() {
        if (pipe(_ends.data()) == 0) fcntl(_ends[0], F_SETFL, O_NONBLOCK);
    }
    ~ReportPipe() { close(_ends[0]); }
    ReportPipe(const ReportPipe&) = delete;
    ReportPipe& operator=(const ReportPipe&) = delete;

    int WritingEnd() const { return _ends[1]; }
    // Once the process that writes has started.
    void CloseWritingEnd() { close(_ends[1]); }
    // False once that process has ended.
    bool IsOpen() const { return _isOpen; }

    std::vector<std::string> TakeLines() {
        char buffer[4096];
        ssize_t size = 0;
        while ((size = read(_ends[0], buffer, sizeof buffer)) > 0) _text.append(buffer, size_t(size));
        _isOpen = size < 0 && (errno == EAGAIN || errno == EINTR);
        std::vector<std::string> lines;
        for (size_t end; (end = _text.find('\n')) != _text.npos; _text.erase(0, end + 1))
            lines.push_back(_text.substr(0, end));
        return lines;
    }

private:
    std::array<int, 2> _ends{-1, -1};
    std::string _text;
    bool _isOpen = true;
};

// Serves until all processes have ended. One that is gone is dropped at once, unless it is to time out, and
// so are all once they differ.
void Serve(VantleCommon::RoomServer& server, std::deque<UnreliableLink>& links,
           std::map<PlayerId, ReportPipe>& pipes, Comparison& comparison, bool waitsForTimeOut,
           PlayerId foe) {
    while (!pipes.empty()) {
        server.Serve(links.empty() ? 1 : 0);
        for (UnreliableLink& link : links) link.Pump();
        if (!links.empty()) std::this_thread::sleep_for(std::chrono::microseconds(200));
        for (auto& [seat, reports] : pipes) {
            for (const std::string& report : reports.TakeLines())
                if (seat != foe) comparison.Add(seat, report);
            if ((reports.IsOpen() || waitsForTimeOut) && comparison.IsAlike()) continue;
            if (const auto client = server.Table().FindClient(NameOf(seat))) server.Table().Drop(*client);
        }
        std::erase_if(pipes, [](const auto& entry) { return !entry.second.IsOpen(); });
    }
}

// A process that plays from its own seat.
class PeerProcess {
public:
    PeerProcess(PlayerId seat, const std::function<bool()>& play)
        : _output(std::make_unique<NamedLines>(seat, stdout)),
          _errors(std::make_unique<NamedLines>(seat, stderr)) {
        std::fflush(nullptr);  // or both processes write what is still in the buffers
        _process = fork();
        if (_process != 0) return;
        _output->Capture();
        _errors->Capture();
        const bool isSound = play();
        Common::LogService::Flush();
        std::fflush(nullptr);
        _exit(isSound ? 0 : 1);  // the parent's objects aren't this process's to end
    }

    // Once all processes have started, since a process with threads can't be doubled.
    void Follow() {
        _output->Follow();
        _errors->Follow();
    }
    bool Finish() {
        int status = 0;
        const bool hasEnded = _process > 0 && waitpid(_process, &status, 0) == _process;
        _output->Join();
        _errors->Join();
        return hasEnded && WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }

private:
    std::unique_ptr<NamedLines> _output;
    std::unique_ptr<NamedLines> _errors;
    pid_t _process = -1;
};

}  // namespace

bool PeerMatch::Run(const MatchSetup& setup, const Play& play) const {
    std::vector<PlayerId> seats;
    for (int seat = 1; seat <= _peers; ++seat) seats.push_back(PlayerId(seat));

    // Without screens the processes talk faster than any game may.
    VantleCommon::RoomServer server({.Port = 0}, VantleCommon::RoomTable::Settings::WithoutLimits(),
                                    seats.size());
    if (!server.IsListening()) {
        std::printf("the room server can't listen\n");
        return false;
    }

    const OnlyToken rightToLeave;
    std::deque<UnreliableLink> links;
    std::map<PlayerId, ReportPipe> pipes;
    std::vector<PeerProcess> processes;
    for (const PlayerId seat : seats) {
        if (!_line.IsPerfect())
            links.emplace_back(server.Port(), _line, unsigned(setup.Seed) * 4 + unsigned(seat));
        ReportPipe& reports = pipes[seat];
        processes.emplace_back(seat, [&] {
            PeerSession session(seat, seats, reports.WritingEnd());
            MatchSetup peerSetup = setup;
            peerSetup.Network = &session;
            session.PlanLoss(_loss, [&] { return rightToLeave.Take(); });
            const bool isSound =
                session.Join(links.empty() ? server.Port() : links.back().Port()) && play(peerSetup);
            return session.Finish() && isSound;
        });
        reports.CloseWritingEnd();
    }
    for (PeerProcess& process : processes) process.Follow();

    Comparison comparison;
    Serve(server, links, pipes, comparison, _loss.WaitsForTimeOut, _foe);
    bool isSound = _loss.AtEvent == 0 || comparison.LostSeat() != PlayerId::Invalid;
    if (!isSound) std::printf("no process was lost as %s\n", NameOf(_loss.Role).c_str());
    for (size_t place = 0; place < processes.size(); ++place)
        isSound &= processes[place].Finish() || seats[place] == _foe;
    return isSound && comparison.IsAlike();
}

}  // namespace Veskaran::QuorvelEngine
