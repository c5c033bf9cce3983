#include "piloting/Company.h"

#include "common/text/Format.h"
#include "engine/core/Game.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "piloting/Step.h"
#include "piloting/Wire.h"

namespace Piloting {

using namespace Veskaran::QuorvelEngine;
using Veskaran::Common::Format;

Company::Company(int number, Wire& conductor) : _number(number), _conductor(conductor) {
    _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Company::OnFinishedEvent);
}

bool Company::KeepStep() {
    // So a message takes about as long as over a real line.
    constexpr int FramesOfABeat = 6;
    if (++_frames % FramesOfABeat != 0) return true;
    _conductor.Send("beat");
    while (const std::optional<std::string> line = _conductor.Receive()) {
        if (*line == "go" || *line == "stop") return *line == "go";
        if (*line == "met") _hasMet = true;
        if (Step news(*line); news.Take("tell")) {
            const std::string name = news.Word("The name");
            _told[name] = news.Rest("The text");
        }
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

void Company::OnFinishedEvent(const NetworkGameEvent* event) {
    const Game& game = *Game::Instance();
    if (!game.IsMultiplayer()) return;
    // Within a turn, rules that a screen has let go on may be ahead of the events, on each peer by another
    // step.
    const bool isAtRest = &event->Class() == &NetworkGameEvents::ActivateNewTurnTaker::Class();
    const std::string id = Format("{0}", game.GameId());
    _conductor.Send(Format("same {0}/{1} {2} {3}", id, ++_eventsOfMatch[id], event->Class().Name(),
                           isAtRest ? Game::StateDigest() : 0));
}

}  // namespace Piloting
