#pragma once

namespace Vantle {

// Translates between the window system's devices and the input queue.
class SystemEvents {
public:
    static void Poll();
    // A terminal that closes, or a machine that shuts down, quits the game without asking, so that others
    // hear of it at once.
    static void QuitWithTerminal();
    // Does nothing for a pad that isn't the system's.
    static void Rumble(int pad, float left, float right, float seconds);
};

}  // namespace Vantle
