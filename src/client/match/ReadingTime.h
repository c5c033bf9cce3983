#pragma once

namespace Veskaran::QuorvelVantle {

// How long a notice stays that leaves by itself: in the prologue it is read for the first time.
float ReadingTime(float seconds);

// What the player's haste leaves of a time that others wait: half of it while he fast-forwards.
float HurriedTime(float seconds);

// The time that a text has for being read. A player who has had half of it has read the text. One that is
// covered before that begins anew afterwards, but only once.
class ReadingClock {
public:
    explicit ReadingClock(float seconds) : _seconds(seconds) {}

    // To be called once a frame.
    void Run(bool isCovered);
    bool HasBegun() const { return _seen > 0 || _beginsAnew; }
    bool HasBeenRead() const { return _seen >= _seconds / 2; }
    // Whether it is shown again if it is covered now.
    bool ComesBack() const { return !HasBeenRead() && !(_beginsAnew && _seen > 0); }
    bool HasEnded() const { return _seen >= _seconds; }

private:
    float _seconds, _seen = 0;
    bool _beginsAnew = false;
};

}  // namespace Veskaran::QuorvelVantle
