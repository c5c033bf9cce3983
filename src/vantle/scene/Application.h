#pragma once

#include <functional>
#include <string>

namespace Vantle {

// The loop: frame after frame until somebody quits.
class Application {
public:
    // Loads the scene and runs; then everything in the world is destroyed. Returns the exit code.
    static int Run(std::string scene, const std::function<void()>& frame = RunFrame);
    // The present frame is the last.
    static void Quit(int exitCode = 0);
    static bool IsQuitting();
    // The player has closed the window. The program may ask him before, and tells whether it does.
    static void Close();
    inline static std::function<bool()> AskBeforeClosing;

    // The clock and the world, without input or picture.
    static void RunFrame();
    // With 0, the default, one frame follows the other without a pause.
    static void SetTargetFrameRate(int framesPerSecond);
};

}  // namespace Vantle
