#pragma once

namespace Vantle {

// A frame with input and picture, for Application::Run. Tests and scripts call Update alone, and Draw when
// they want to look.
class FrameLoop {
public:
    // Polls, updates, draws and shows.
    static void RunFrame();

    // Takes the frame's input from the queue, then moves the clock and the world on.
    static void Update();
    // Draws into the window, which is open, without showing it yet.
    static void Draw();
};

}  // namespace Vantle
