/*
 * Carries out requests about the window, the desktop and the app by passing them to the Vantle
 * layer or to the hub's own classes. Most methods are a single call; those with a decision of
 * their own choose the platform, release memory or pick the kind of dialog.
 */
#include "client/hub/platforms/WindowHost.h"

#include <malloc.h>

#include "client/hub/platforms/AppPlatforms.h"
#include "client/hub/reports/HubReports.h"
#include "client/input/InputController.h"
#include "client/session/MetaGame.h"
#include "common/logging/Log.h"
#include "stage/input/Gamepad.h"
#include "stage/render/GpuName.h"
#include "stage/ui/drawing/Picture.h"
#include "stage/window/Desktop.h"
#include "stage/window/Screen.h"
#include "stage/window/Window.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

// Whatever isn't mobile gets the desktop platform.
VantleCommon::AppPlatform& WindowHost::AddPlatform(Vantle::SceneObject& app) {
    if (Common::Platform::IsMobilePlatform()) return app.AddComponent<AppPlatformAndroid>();
    return app.AddComponent<AppPlatformLinux>();
}

void WindowHost::StartAnalytics() { HubReports::Start(); }

void WindowHost::UnloadUnusedAssets() {
    // The order matters: pictures go first, so that what they release can be deleted in the next
    // step, and malloc_trim comes last to return the freed heap memory to the system.
    Vantle::Picture::UnloadUnused();
    Vantle::GpuName::DeleteReleased();
    malloc_trim(0);
}

void WindowHost::OpenURL(const std::string& url) {
    // The link is opened while the condition is evaluated; the check itself only logs a failure.
    Log::CheckWarn(LogTag::None, Vantle::Desktop::OpenLink(url), "The link {0} can't be opened here", url);
}

// The game's own prompt has two buttons; more take the system's dialog.
void WindowHost::ShowDialog(const std::string& title, const std::string& text,
                            std::vector<DialogButton> buttons) {
    if (buttons.size() == 2)
        return MetaGame::Instance()->ShowPrompt(title + "\n\n" + text, buttons[0].Action, buttons[1].Action,
                                                buttons[0].Text, buttons[1].Text);
    std::vector<std::string> labels;
    for (const DialogButton& button : buttons) labels.push_back(button.Text);
    const int chosen = Vantle::Desktop::Ask(title, text, labels);
    // A negative answer counts as the last button, so the choice suited to a dismissed dialog
    // belongs there. With three buttons, 1 takes the second and -1 the third. The list mustn't be
    // empty, as back() needs an element.
    const DialogButton& button = chosen < 0 ? buttons.back() : buttons[size_t(chosen)];
    // A button may come without an action, and choosing it then does nothing more.
    if (button.Action) button.Action();
}

void WindowHost::SetWindowTitle(const std::string& title) { Vantle::Window::SetTitle(title); }
void WindowHost::SetWindowPosition(int x, int y) { Vantle::Window::SetPosition(x, y); }
void WindowHost::SetWindowMinimized(bool isMinimized) { Vantle::Window::SetMinimized(isMinimized); }
void WindowHost::FlashWindow() { Vantle::Window::Flash(); }
void WindowHost::SetAutoRotation(bool isEnabled) { Vantle::Desktop::SetAutoRotation(isEnabled); }

void WindowHost::SetCursorVisible(bool isVisible) {
    VantleCommon::InputController::Instance()->SetCursorVisible(isVisible);
}

// Has one entry for each gamepad, so two that share a name appear twice.
std::vector<std::string> WindowHost::JoystickNames() const {
    std::vector<std::string> names;
    for (const auto& gamepad : Vantle::Gamepads::All()) names.push_back(gamepad.Name);
    return names;
}

WindowHost::DisplayFacts WindowHost::Display() const {
    const Vantle::Resolution mode = Vantle::Screen::CurrentResolution();
    // The values must keep the order of the fields in DisplayFacts, since they are matched by
    // position.
    return {mode.Width, mode.Height, mode.RefreshRate, Vantle::Screen::IsFullScreen()};
}

}  // namespace Veskaran::QuorvelVantle
