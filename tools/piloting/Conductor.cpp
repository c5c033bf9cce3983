#include "piloting/Conductor.h"

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <list>
#include <map>
#include <regex>
#include <utility>

#include "engine/core/ComparedState.h"
#include "piloting/TemporaryFolder.h"
#include "piloting/Wire.h"

namespace Piloting {
namespace {

// A process that doesn't outlive this object, nor this program.
class Child {
public:
    // The work gets the other end of the line, and gives the exit status.
    explicit Child(const std::function<int(int descriptor)>& work) {
        int ends[2];
        std::fflush(nullptr);
        if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0 || (_id = fork()) < 0)
            throw std::runtime_error("No process can be started");
        if (_id == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            close(ends[0]);
            std::exit(work(ends[1]));
        }
        close(ends[1]);
        _line.emplace(ends[0]);
    }
    ~Child() {
        if (_id > 0 && kill(_id, SIGKILL) == 0) Succeeds();
    }

    Wire& Line() { return *_line; }
    // Waits for its end.
    bool Succeeds() {
        int status = 0;
        return waitpid(std::exchange(_id, 0), &status, 0) > 0 && status == 0;
    }

private:
    pid_t _id = 0;
    std::optional<Wire> _line;
};

int BecomeServer(int output) {
    const std::string program =
        std::filesystem::read_symlink("/proc/self/exe").replace_filename("quorvel-server");
    dup2(output, STDOUT_FILENO);
    return execl(program.c_str(), program.c_str(), "--listen", "127.0.0.1:0", "--backend-port", "0", nullptr);
}

std::string NextAddress(Child& server, const char* form) {
    std::smatch found;
    while (const std::optional<std::string> line = server.Line().Receive())
        if (std::regex_search(*line, found, std::regex(form))) return found[1];
    throw std::runtime_error("The server doesn't start");
}

class Conductor {
public:
    void Add(const std::function<int(int descriptor)>& work) { _members.emplace_back(work); }
    bool HasMembers() const { return !_members.empty(); }
    bool HasFailed() const { return _hasFailed; }
    int Comparisons() const { return _comparisons; }

    void AwaitBeat() {
        _members.remove_if([this](Member& member) { return !Listen(member); });
    }

    // In the order of the pilots' numbers, so that the server hears them alike in every run.
    void MoveMail() {
        for (Member& member : _members) {
            if (!std::exchange(member.HasMail, false)) continue;
            member.Line().Send("post");
            _hasFailed |= !member.Line().Receive();
            _hasServerNews = true;
        }
        if (std::exchange(_hasServerNews, false)) _news += "collect\n";
    }

    void Go() {
        const bool haveMet = std::ranges::all_of(_members, &Member::IsMeeting);
        for (Member& member : _members) {
            member.IsMeeting &= !haveMet;
            member.Line().Send(_hasFailed ? "stop" : _news + (haveMet ? "met\ngo" : "go"));
        }
        _news.clear();
    }

private:
    struct Member : Child {
        using Child::Child;
        bool IsMeeting = false;
        bool HasMail = false;
        size_t StepsRead = 0;
    };

    // False when it has ended.
    bool Listen(Member& member) {
        while (const std::optional<std::string> line = member.Line().Receive()) {
            if (*line == "beat") return true;
            if (*line == "meet") member.IsMeeting = true;
            if (*line == "mail") member.HasMail = true;
            if (*line == "read") member.Line().Send(StepAt(member.StepsRead++));
            if (line->starts_with("tell ") || line->starts_with("silent ")) _news += *line + '\n';
            if (line->starts_with("same ")) Compare(*line);
        }
        _hasFailed |= !member.Succeeds();
        _hasServerNews = true;
        return false;
    }

    // While nothing is typed, the games stand still and only keep their connections up.
    std::string StepAt(size_t index) {
        while (index >= _steps.size()) {
            while (!_typed.HasNews(1000))
                for (Member& member : _members) member.Line().Send("rest");
            const std::optional<std::string> line = _typed.Receive();
            if (!line) return "end";
            _steps.push_back("step " + *line);
        }
        return _steps[index];
    }

    // "same MATCH/NUMBER REPORT"
    void Compare(const std::string& line) {
        const auto [first, isNew] = _said.emplace(line.substr(0, line.find(' ', 5)), line);
        if (isNew || _hasFailed) return;
        if (Veskaran::QuorvelEngine::MergeDigestReports(first->second, line)) {
            ++_comparisons;
            return;
        }
        _hasFailed = true;
        const size_t number = first->first.rfind('/') + 1;
        std::printf(
            "The pilots' matches differ after this event:\n  %s\n  %s\nWith -states FOLDER they write down "
            "how.\n",
            first->second.c_str() + number, line.c_str() + number);
    }

    std::list<Member> _members;
    std::string _news;
    std::map<std::string, std::string> _said;
    Wire _typed{STDIN_FILENO};
    std::vector<std::string> _steps;
    int _comparisons = 0;
    bool _hasServerNews = false;
    bool _hasFailed = false;
};

}  // namespace

bool Conduct(int pilots, const CompanyFlight& fly) try {
    const TemporaryFolder serverData;
    Child server([&](int output) {
        setenv("QUORVEL_DATA", serverData.Path().c_str(), 1);
        return BecomeServer(output);
    });
    const std::string rooms = NextAddress(server, R"((\S+) \(UDP\))");
    const CompanyServer addresses{rooms, NextAddress(server, R"(Accounts at (\S+))"),
                                  serverData.Path() / "server"};

    unsetenv("QUORVEL_DATA");
    Conductor conductor;
    for (int number = 1; number <= pilots; ++number)
        conductor.Add([&](int descriptor) {
            Wire line(descriptor);
            return fly(number, addresses, line);
        });

    for (conductor.AwaitBeat(); conductor.HasMembers(); conductor.AwaitBeat()) {
        conductor.MoveMail();
        conductor.Go();
    }
    std::printf("pilots=%d equal=%d\n", pilots, conductor.Comparisons());
    return !conductor.HasFailed();
} catch (const std::exception& failure) {
    std::puts(failure.what());
    return false;
}

}  // namespace Piloting
