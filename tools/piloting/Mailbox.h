#pragma once

#include <functional>
#include <list>
#include <optional>
#include <string>

#include "net/service/RoomLink.h"

namespace Piloting {

class Wire;

// Stands in place of the game's links to a server. Mail moves only when the conductor says so, so each
// message arrives in the same frame of every run, however fast the machine is.
class Mailbox {
public:
    // Names the links from this number on.
    explicit Mailbox(int firstLink);
    ~Mailbox();

    // Tells the conductor what the game has said since the last time, and for how long he may be silent.
    void Post(const Wire& conductor);
    void Hear(int link, Veskaran::VantleCommon::RoomLink::Event event);
    // Hands the game what has been heard.
    void Collect();
    // The line has been silent for almost too long, and is lost in a moment.
    void Cut();
    // Nothing comes or goes for so long, as if the cable had been pulled.
    void Silence(float seconds);
    void PassTime(float seconds);
    bool IsSilent() const { return _silenceEnd > 0; }
    bool HasLine() const { return !_lines.empty(); }

private:
    struct Line;
    class GameEnd;

    std::optional<int> SecondsOfSilenceLeft() const;

    int _nextLink;
    std::list<Line> _lines;
    float _silence = 0, _silenceEnd = 0;
};

}  // namespace Piloting
