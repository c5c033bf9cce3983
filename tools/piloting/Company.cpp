#include "piloting/Company.h"

#include "client/match/GameController.h"
#include "common/core/CommandLine.h"
#include "common/text/Format.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ComparedState.h"
#include "engine/events/NetworkGameEventManager.h"
#include "piloting/Conductor.h"
#include "piloting/Pilot.h"
#include "piloting/Step.h"
#include "piloting/Wire.h"

namespace Piloting {

using namespace Veskaran::QuorvelEngine;
using Veskaran::Common::Format;
using Kind = Veskaran::VantleCommon::RoomLink::Event::Kind;

namespace {

constexpr int LinksOfPilot = 1 << 16;

// A player who leaves a match still hears some events after his board has gone, but not those of the clocks,
// which only the board deals with. His events no longer match those of the others, and aren't compared.
bool HasLeftBoard(const BaseGame& game) {
    return game.State() >= Veskaran::QuorvelEngine::GameState::Play &&
           !Veskaran::QuorvelVantle::GameController::HasInstance();
}

}  // namespace

Company::Company(int number, Wire& conductor)
    : _number(number), _conductor(conductor), _mailbox(number * LinksOfPilot) {
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Company::OnFinishedEvent);
    if (const auto folder = Veskaran::Common::CommandLine::GetCommandLineArgString("-states"))
        _stateLog.emplace(Format("{0}/{1}.txt", *folder, number));
}

bool Company::KeepStep() {
    // So a message takes about as long as over a real line.
    constexpr int FramesOfABeat = Pilot::FramesPerSecond / BeatsPerSecond;
    if (++_frames % FramesOfABeat != 0) return true;
    Report();
    _mailbox.PassTime(1.f / BeatsPerSecond);
    _mailbox.Post(_conductor);
    _conductor.Send("beat");
    while (const std::optional<std::string> line = _conductor.Receive()) {
        if (*line == "go") _mailbox.Collect();
        if (*line == "go" || *line == "stop") return *line == "go";
        if (*line == "met") _hasMet = true;
        Step news(*line);
        if (news.Take("tell")) {
            const std::string name = news.Word("The name");
            _told[name] = news.Rest("The text");
        }
        if (news.Take("hear")) {
            const int link = news.Integer("The link");
            _mailbox.Hear(link, {Kind::Packet, 0, Wire::FromWord(news.Word("The bytes"))});
        }
        if (news.Take("close")) _mailbox.Hear(news.Integer("The link"), {Kind::Closed, 0, {}});
    }
    return false;
}

void Company::Tell(const std::string& name, const std::string& text) const {
    _conductor.Send(Format("tell {0} {1}", name, text));
}

const std::string* Company::Told(const std::string& name) const {
    const auto found = _told.find(name);
    return found == _told.end() ? nullptr : &found->second;
}

void Company::AskToMeet() {
    _hasMet = false;
    _conductor.Send("meet");
}

bool Company::ReadStep(std::string& line) {
    _conductor.Send("read");
    const std::optional<std::string> answer = _conductor.Receive();
    if (!answer || !answer->starts_with("step ")) return false;
    line = answer->substr(5);
    return true;
}

// An event that happens while the line is silent counts once the others hear of it, and never if the line is
// given up.
void Company::Report() {
    if (_mailbox.IsSilent()) return;
    if (_mailbox.HasLine())
        for (const std::string& report : _reports) _conductor.Send(report);
    _reports.clear();
}

void Company::OnFinishedEvent(const NetworkGameEvent* event) {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.IsMultiplayer() || HasLeftBoard(game)) return;
    const int number = ++_eventsOfMatch[game.GameId()];
    _reports.push_back(Format("same {0}/{1} {2}", game.GameId(), number, DigestReport(*event)));
    Report();
    if (_stateLog) _stateLog->Write(Format("{0} {1}", number, event->Class().Name()));
}

}  // namespace Piloting
