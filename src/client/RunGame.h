#pragma once

#include <functional>

namespace Veskaran::QuorvelVantle {

// Opens the window and runs the game from its first scene until it quits; returns the exit code. What keeps
// it from starting is told on standard error.
int RunGame();

// The same without a display or sound. The frames are the caller's, who is called until the game has quit.
int RunGameOffscreen(const std::function<void()>& runFrames);

}  // namespace Veskaran::QuorvelVantle
