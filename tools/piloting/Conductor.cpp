/*
 * Runs each pilot, and the accounts server if it is asked for, in a forked process at the other
 * end of a socket pair. Conduct alternates two phases until no member is left. AwaitBeat hears the
 * pilots one after another up to their "beat", and feeds the rooms, the comparison and the news;
 * Go then moves the rooms' clock and sends each pilot its mail, the news and "go". What the rooms
 * answer comes back through Send and Close into the owner's Mail, and so leaves with the next Go.
 * After a failure Go sends "stop" instead.
 */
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
#include <set>
#include <utility>

#include "common/text/Format.h"
#include "engine/core/ComparedState.h"
#include "net/service/RoomTable.h"
#include "piloting/Step.h"
#include "piloting/TemporaryFolder.h"
#include "piloting/Wire.h"

namespace Piloting {

using Veskaran::Common::Format;
using Veskaran::VantleCommon::RoomTable;

namespace {

// A process that doesn't outlive this object, nor this program.
class Child {
public:
    // The work gets the other end of the line, and gives the exit status.
    explicit Child(const std::function<int(int descriptor)>& work) {
        int ends[2];
        // Output still buffered here would be copied by the fork and could be printed twice.
        std::fflush(nullptr);
        if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0 || (_id = fork()) < 0)
            throw std::runtime_error("No process can be started");
        if (_id == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            close(ends[0]);
            // std::exit leaves the callers' local objects undestroyed. Unwinding would run the
            // destructors of the child's copies of earlier members, and so kill their processes.
            std::exit(work(ends[1]));
        }
        // While the parent held the child's end open too, Receive couldn't notice that the child
        // has ended.
        close(ends[1]);
        _line.emplace(ends[0]);
    }
    // Succeeds leaves 0 in _id, so a process that was already waited for isn't killed. One that is
    // killed here is also reaped.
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

// Runs the server program for as long as the object lives. The order of the members matters: the
// process needs the folder, the address is read from the process's output, and the folder is
// destroyed last, after the process was killed.
class AccountsServer {
public:
    const SharedAccounts& Accounts() const { return _accounts; }

private:
    int Become(int output) const {
        const std::string program =
            std::filesystem::read_symlink("/proc/self/exe").replace_filename("quorvel-server");
        setenv("QUORVEL_DATA", _data.Path().c_str(), 1);
        dup2(output, STDOUT_FILENO);
        return execl(program.c_str(), program.c_str(), "--listen", "127.0.0.1:0", "--backend-port", "0",
                     nullptr);
    }

    // Port 0 lets the system choose, so the address is known only from what the server prints.
    // Earlier lines are skipped.
    std::string AwaitAddress() {
        std::smatch found;
        while (const std::optional<std::string> line = _process.Line().Receive())
            if (std::regex_search(*line, found, std::regex(R"(Accounts at (\S+))"))) return found[1];
        throw std::runtime_error("The server doesn't start");
    }

    TemporaryFolder _data;
    Child _process{[this](int output) { return Become(output); }};
    SharedAccounts _accounts{AwaitAddress(), _data.Path() / "server"};
};

class Conductor : private RoomTable::Outlet {
public:
    void Add(const std::function<int(int descriptor)>& work) { _members.emplace_back(work); }
    bool HasMembers() const { return !_members.empty(); }
    bool HasFailed() const { return _hasFailed; }
    int Comparisons() const { return _comparisons; }

    void AwaitBeat() {
        _members.remove_if([this](Member& member) { return !Listen(member); });
    }

    void Go() {
        // Derived from the count of beats and not summed up, so rounding errors don't grow: beat
        // 25 is 2.5 seconds.
        _rooms.Advance(++_beats / double(BeatsPerSecond));
        _rooms.DropStrangers();
        _rooms.TellSilence([this](RoomTable::ClientId link) { return OwnerOf(link).SecondsOfSilenceLeft; });
        const bool haveMet = std::ranges::all_of(_members, &Member::IsMeeting);
        for (Member& member : _members) {
            member.IsMeeting &= !haveMet;
            // "go" comes last, because a pilot stops reading there until its next beat.
            member.Line().Send(_hasFailed ? "stop" : member.Mail + _news + (haveMet ? "met\ngo" : "go"));
            member.Mail.clear();
        }
        _news.clear();
    }

private:
    struct Member : Child {
        using Child::Child;
        bool IsMeeting = false;
        size_t StepsRead = 0;
        std::set<RoomTable::ClientId> Links;
        std::optional<int> SecondsOfSilenceLeft;
        std::string Mail;
    };

    // False when it has ended. The pilots are heard in the order of their numbers, however fast each is, so
    // the rooms hear them alike in every run.
    bool Listen(Member& member) {
        member.SecondsOfSilenceLeft.reset();
        while (const std::optional<std::string> line = member.Line().Receive()) {
            if (*line == "beat") return true;
            if (*line == "meet") member.IsMeeting = true;
            if (*line == "read") member.Line().Send(StepAt(member.StepsRead++));
            if (line->starts_with("tell ")) _news += *line + '\n';
            if (line->starts_with("same "))
                Compare(*line);
            else
                HearForRooms(member, Step(*line));
        }
        _hasFailed |= !member.Succeeds();
        // The member is still on the list here, so OwnerOf finds it if the rooms answer during the
        // removal.
        for (const RoomTable::ClientId link : member.Links) _rooms.Remove(link);
        return false;
    }

    void HearForRooms(Member& member, Step line) {
        if (line.Take("silent")) member.SecondsOfSilenceLeft = line.Integer("The time left");
        if (line.Take("say")) {
            const auto link = RoomTable::ClientId(line.Integer("The link"));
            // The link gets its owner before the rooms hear of it, since OwnerOf relies on finding
            // one.
            if (member.Links.insert(link).second) _rooms.Add(link);
            _rooms.Receive(link, Wire::FromWord(line.Word("The bytes")));
        }
        if (line.Take("leave")) {
            const auto link = RoomTable::ClientId(line.Integer("The link"));
            // Within a beat a pilot sends "silent" before "leave", so the value shows whether the
            // link was given up during a noticeable silence.
            _rooms.TellWhyGone(link, member.SecondsOfSilenceLeft.has_value());
            _rooms.Remove(link);
        }
    }

    Member& OwnerOf(RoomTable::ClientId link) {
        return *std::ranges::find_if(_members,
                                     [&](const Member& member) { return member.Links.contains(link); });
    }
    void Send(RoomTable::ClientId link, const RoomTable::NoticeBytes& notice) override {
        OwnerOf(link).Mail += Format("hear {0} {1}\n", link, Wire::ToWord(*notice));
    }
    void Close(RoomTable::ClientId link) override { OwnerOf(link).Mail += Format("close {0}\n", link); }

    // While nothing is typed, the games stand still.
    std::string StepAt(size_t index) {
        // Each member has its own index into the shared lines. The first to reach a new line has
        // it read from the input, and the others get the stored copy.
        while (index >= _steps.size()) {
            const std::optional<std::string> line = _typed.Receive();
            if (!line) return "end";
            _steps.push_back("step " + *line);
        }
        return _steps[index];
    }

    // "same MATCH/NUMBER REPORT"
    void Compare(const std::string& line) {
        // The first report under a name is kept, and later ones are held against it. For "same
        // M/12 R" the key is "same M/12", and the text printed on a difference starts at "12 R".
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

    static RoomTable::Settings SettingsOfRooms() {
        RoomTable::Settings settings;
        settings.CheckLogin = [](const auto&...) { return true; };
        return settings;
    }

    // A list leaves its members in place as it grows. Destroying a copied Child would kill the
    // process that the copy still stands for.
    std::list<Member> _members;
    RoomTable _rooms{*this, SettingsOfRooms()};
    int _beats = 0;
    std::string _news;
    std::map<std::string, std::string> _said;
    Wire _typed{STDIN_FILENO};
    std::vector<std::string> _steps;
    int _comparisons = 0;
    bool _hasFailed = false;
};

}  // namespace

bool Conduct(int pilots, bool haveSharedAccounts, const CompanyFlight& fly) try {
    // Declared before the conductor, so on the way out the pilots are killed before the server.
    std::optional<AccountsServer> server;
    if (haveSharedAccounts) server.emplace();
    // Otherwise the pilots would inherit a folder set for this program. The server already has its
    // own setting.
    unsetenv("QUORVEL_DATA");
    Conductor conductor;
    for (int number = 1; number <= pilots; ++number)
        conductor.Add([&](int descriptor) {
            Wire line(descriptor);
            return fly(number, server ? &server->Accounts() : nullptr, line);
        });

    for (conductor.AwaitBeat(); conductor.HasMembers(); conductor.AwaitBeat()) conductor.Go();
    std::printf("pilots=%d equal=%d\n", pilots, conductor.Comparisons());
    return !conductor.HasFailed();
} catch (const std::exception& failure) {
    std::puts(failure.what());
    return false;
}

}  // namespace Piloting
