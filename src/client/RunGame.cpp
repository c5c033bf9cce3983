/*
 * Takes the game from process start to exit code, with a window or offscreen. RunInWindow checks
 * the data folder, opens the window with its graphics, checks the installation, registers services
 * and components, and then runs the scenes. A step that can't go on throws StartFailure, which
 * ends the start with a message on standard error. Graphics and window are closed afterwards on
 * this path as on the normal one. The frame function comes from the caller, so both entry points
 * share all the rest.
 */
#include "client/RunGame.h"

#include <malloc.h>

#include <csignal>
#include <cstdio>

#include "assets/GameDatabaseManager.h"
#include "client/ClientComponents.h"
#include "client/session/MetaGame.h"
#include "common/core/CommandLine.h"
#include "common/core/ServiceTemplates.h"
#include "common/logging/LogService.h"
#include "common/text/Format.h"
#include "data/bundles/ResourceBundles.h"
#include "persistence/SavedPlayerProfile.h"
#include "stage/render/Graphics.h"
#include "stage/ui/PicturePixels.h"
#include "stage/ui/text/Font.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Window.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/Application.h"

namespace Veskaran::QuorvelVantle {

using Common::CommandLine;
using Vantle::StartFailure;

namespace {

// Bundles without which the start is refused; a further one has to be added here to be checked.
constexpr const char* NeededBundles[] = {"GameDatabase", "Pictures", "Models", "Maps"};

// Without its data folder the game would begin as if nobody had ever played here.
void CheckDataFolder() {
    if (Vantle::IsBehindAbsentTarget(Vantle::DataFolder()))
        throw StartFailure("The game can't reach what it has stored: " +
                           Vantle::DescribeHindrance(Vantle::DataFolder()));
}

void CheckInstallation() {
    // Stops at the first missing bundle, so the message names one at a time.
    for (const char* bundle : NeededBundles)
        if (!QuorvelEngine::ResourceBundles::LookupResourceBundle(bundle))
            throw StartFailure(Common::Format(
                "The resource bundle \"{0}\" is missing: start the game with ./run, which builds it.",
                bundle));
    if (!QuorvelEngine::GameDatabaseBundle.ReadFile("game.jsonc"))
        throw StartFailure("There is no content to play with: \"-content\" needs a folder like content/.");
    if (const std::string missing = Vantle::Font::DescribeMissing(); !missing.empty())
        throw StartFailure(missing);
}

// The options take over once they are loaded.
Vantle::WindowSettings FirstWindow(bool isOffscreen) {
    Vantle::WindowSettings window{.Title = "Quorvel", .IsOffscreen = isOffscreen};
    // The option wins over the default size, and the result is clamped either way: -width 100
    // opens at 320.
    window.Width = std::clamp(CommandLine::GetCommandLineArgInt("-width").value_or(window.Width), 320, 8192);
    window.Height =
        std::clamp(CommandLine::GetCommandLineArgInt("-height").value_or(window.Height), 180, 8192);
    return window;
}

void OpenWindow(bool isOffscreen) {
    if (!isOffscreen && !Vantle::Window::IsDisplayAvailable())
        throw StartFailure(
            "There is no display: start the game from a desktop, or watch a match in this terminal "
            "with ./run match.");
    // The window comes first, because OpenGL needs a context to start in.
    Vantle::Window::Open(FirstWindow(isOffscreen));
    if (!Vantle::Graphics::Start())
        throw StartFailure("The graphics driver offers too little of OpenGL 3.3: update it.");
}

void SetWindowIcon() {
    const std::string icon[] = {"scenes/window-icon"};
    // Offscreen there is nothing to carry an icon, so the picture isn't even read.
    if (Vantle::Window::IsOnDisplay())
        Vantle::Window::SetIcon(Vantle::PicturePixels::Read(icon, 1).front().View());
}

int RunScenes(const std::function<void()>& frame) {
    Vantle::RemoveLeftovers(Vantle::DataFolder());
    // The profile lives on this stack frame while others reach it through the current pointer. It
    // must be set before the scenes run and cleared before returning, or the pointer would dangle.
    VantleCommon::SavedPlayerProfile profile;
    QuorvelEngine::PlayerProfile::SetCurrent(&profile);
    Common::LogService::GenerateSingletonInstance();
    const char* firstScene = Common::Platform::IsMobilePlatform() ? Scenes::Installer : Scenes::Splash;
    const int exitCode = Vantle::Application::Run(firstScene, frame);
    QuorvelEngine::PlayerProfile::SetCurrent(nullptr);
    return exitCode;
}

int RunInWindow(bool isOffscreen, const std::function<void()>& frame) {
    // Otherwise each thread that decodes or draws keeps freed memory to itself, some 40 MB in a match.
    mallopt(M_ARENA_MAX, 2);
    // Stays 1 if the start fails; only a finished run replaces it.
    int exitCode = 1;
    try {
        CheckDataFolder();
        OpenWindow(isOffscreen);
        CheckInstallation();
        SetWindowIcon();
        Common::RegisterServiceTemplates();
        QuorvelEngine::RegisterAssetServices();
        RegisterClientComponents();
        exitCode = RunScenes(frame);
    } catch (const StartFailure& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
    }
    // A failure may come before the graphics have started, hence the question. They stop while the
    // window, and with it the context, is still there.
    if (Vantle::Graphics::IsStarted()) Vantle::Graphics::Stop();
    Vantle::Window::Close();
    return exitCode;
}

}  // namespace

int RunGame() {
    // The reader of the log may leave, and a file may grow longer than the user's may be: neither ends a
    // match.
    for (const int signal : {SIGPIPE, SIGXFSZ}) std::signal(signal, SIG_IGN);
    // With the two signals ignored, a write that would have raised one fails with an error instead
    // of ending the process. RunGameOffscreen leaves signals as its caller has them.
    return RunInWindow(false, Vantle::FrameLoop::RunFrame);
}
int RunGameOffscreen(const std::function<void()>& runFrames) { return RunInWindow(true, runFrames); }

}  // namespace Veskaran::QuorvelVantle
