#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Vantle {
class SceneObject;
}

namespace Veskaran::VantleCommon {

class AppPlatform;

// What App asks of the program around it. A program without a screen needs none: then nothing happens.
class AppHost {
public:
    struct DialogButton {
        std::string Text;
        std::function<void()> Action;  // may be empty
    };

    struct DisplayFacts {
        int Width = 0, Height = 0, RefreshRate = 0;
        bool IsFullScreen = false;
    };

    virtual ~AppHost() = default;

    static AppHost& Instance();
    // Null puts the idle host back.
    static void SetInstance(AppHost* host);

    virtual AppPlatform& AddPlatform(Vantle::SceneObject& app);
    // The platform's components exist; the user manager is yet to be initialised.
    virtual void StartAnalytics() {}

    virtual void UnloadUnusedAssets() {}
    virtual void OpenURL([[maybe_unused]] const std::string& url) {}
    // Two or three buttons, the one that dismisses it last.
    virtual void ShowDialog([[maybe_unused]] const std::string& title,
                            [[maybe_unused]] const std::string& text,
                            [[maybe_unused]] std::vector<DialogButton> buttons) {}

    virtual void SetWindowTitle([[maybe_unused]] const std::string& title) {}
    virtual void SetWindowPosition([[maybe_unused]] int x, [[maybe_unused]] int y) {}
    virtual void SetWindowMinimized([[maybe_unused]] bool isMinimized) {}
    virtual void FlashWindow() {}
    // Whether the picture turns over with a hand-held device. It never stands upright.
    virtual void SetAutoRotation([[maybe_unused]] bool isEnabled) {}
    virtual void SetCursorVisible([[maybe_unused]] bool isVisible) {}
    virtual std::vector<std::string> JoystickNames() const { return {}; }
    virtual DisplayFacts Display() const { return {}; }
};

}  // namespace Veskaran::VantleCommon
