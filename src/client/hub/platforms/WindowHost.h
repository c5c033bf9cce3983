/*
 * Declares an implementation of AppHost, so that shell code can ask for dialogs, links, window
 * changes and display facts through that interface without knowing the class behind it. It has no
 * fields of its own, and the two queries JoystickNames and Display are const.
 */
#pragma once

#include "shell/app/AppHost.h"

namespace Veskaran::QuorvelVantle {

// Gives App the window, the desktop and the platform of the game.
class WindowHost : public VantleCommon::AppHost {
public:
    VantleCommon::AppPlatform& AddPlatform(Vantle::SceneObject& app) override;
    void StartAnalytics() override;
    void UnloadUnusedAssets() override;
    void OpenURL(const std::string& url) override;
    void ShowDialog(const std::string& title, const std::string& text,
                    std::vector<DialogButton> buttons) override;
    void SetWindowTitle(const std::string& title) override;
    void SetWindowPosition(int x, int y) override;
    void SetWindowMinimized(bool isMinimized) override;
    void FlashWindow() override;
    void SetAutoRotation(bool isEnabled) override;
    void SetCursorVisible(bool isVisible) override;
    std::vector<std::string> JoystickNames() const override;
    DisplayFacts Display() const override;
};

}  // namespace Veskaran::QuorvelVantle
