#include "piloting/Company.h"

#include "common/text/Format.h"
#include "engine/core/Game.h"
#include "engine/events/NetworkGameEventManager.h"
#include "piloting/Step.h"
#include "piloting/Wire.h"

namespace Piloting {

using namespace Veskaran::QuorvelEngine;
using Veskaran::Common::Format;

Company::Company(int number, Wire& conductor) : _number(number), _conductor(conductor) {
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Company::OnFinishedEvent);
}

void Company::KeepStep() {
    // So a message takes about as long as over a real line.
    constexpr int FramesOfABeat = 3;
    if (++_frames % FramesOfABeat != 0) return;
    _conductor.Send("beat");
    while (const std::optional<std::string> line = _conductor.Receive()) {
        if (*line == "go") return;
        if (*line == "met") _hasMet = true;
        if (Step news(*line); news.Take("tell")) {
            const std::string name = news.Word("The name");
            _told[name] = news.Rest("The text");
        }
    }
    throw StepFailure("The conductor has gone");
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

void Company::OnFinishedEvent(const NetworkGameEvent* event) {
    const Game& game = *Game::Instance();
    if (!game.IsMultiplayer()) return;
    const std::string id = Format("{0}", game.GameId());
    _conductor.Send(
        Format("same {0}/{1} {2} {3}", id, ++_eventsOfMatch[id], event->Class().Name(), Game::StateDigest()));
}

}  // namespace Piloting
