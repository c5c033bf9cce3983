#pragma once

namespace Veskaran::QuorvelVantle {

// A box that opens by itself may cover what the player is just pressing. Its answers wait until only a press
// that is meant for them can begin.
class Surprise {
public:
    // Called as the box opens. A box that the player has this moment asked for is no surprise.
    void Begin();
    void BeginUnasked();
    void End() { _isOver = true; }
    // Ask it each frame.
    bool IsOver();

private:
    double _soonestEnd = 0;
    bool _isOver = true;
};

}  // namespace Veskaran::QuorvelVantle
