#pragma once

#include <list>

#include "net/service/RoomLink.h"

namespace Piloting {

// Stands between the game and its links to the server. Mail moves only when the conductor says so, and then
// all of it: so each message arrives in the same frame of every run, however fast the machine is.
class Mailbox {
public:
    Mailbox();
    ~Mailbox();

    // Whether the game has sent something, or given up a link.
    bool HasMail() const;
    // Returns when the server has dealt with it.
    void Post();
    // Hands the game all that the server has sent until now.
    void Collect();
    // Answers the server's signs of life.
    void KeepAlive();
    // The line has been silent for almost too long, and is lost in a moment.
    void Cut();
    // Nothing comes or goes for so long, as if the cable had been pulled.
    void Silence(float seconds);
    void PassTime(float seconds);
    // What the others have to hear when a silence is noticed, and when it is over: "ACTOR SECONDS ROOM", with
    // how long the server still waits, or 0.
    std::vector<std::string> TakeNewsOfSilence();
    void HearOfSilence(int actor, int secondsLeft, const std::string& room);
    bool IsSilent() const { return _silenceEnd > 0; }
    bool HasLine() const { return !_lines.empty(); }

private:
    class Line;
    class GameEnd;

    std::optional<int> SecondsOfSilenceLeft() const;
    void LoseServer();

    std::list<Line> _lines;
    float _silence = 0, _silenceEnd = 0;
    bool _isSilenceTold = false;
};

}  // namespace Piloting
