#pragma once

namespace Veskaran::QuorvelVantle {

// For how long a notice stays that leaves by itself. In the prologue it stays longer, since it is read for
// the first time.
float ReadingTime(float seconds);

// The time for which something is shown: half of it while the player fast-forwards the others' turns.
float HurriedTime(float seconds);

// The time that a text has for being read. A player who has had half of it has read the text, also if it was
// covered in between. A text that is covered before it has been read begins anew afterwards.
class ReadingClock {
public:
    explicit ReadingClock(float seconds) : _seconds(seconds) {}

    // To be called once a frame.
    void Run(bool isCovered);
    bool HasBegun() const { return _seen > 0; }
    bool HasBeenRead() const { return _seen >= _seconds / 2; }
    bool HasEnded() const { return _sinceCovered >= _seconds; }

private:
    float _seconds, _seen = 0, _sinceCovered = 0;
};

}  // namespace Veskaran::QuorvelVantle
