// Starts the game on the real clock and prints when its menu takes a click: after a press during the first
// logo, or with the argument "-patient" after all of them. QUORVEL_DATA names the folder of a player who has
// seen the trailer. On a busy machine "chrt -r 10" gives it the processors.

#include <chrono>
#include <cstdio>
#include <thread>

#include "client/RunGame.h"
#include "client/frontend/MainMenuState.h"
#include "client/frontend/SplashScreen.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "common/core/CommandLine.h"
#include "services/account/Account.h"
#include "shell/app/Bootstrap.h"
#include "stage/input/Input.h"
#include "stage/ui/UITexture.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Screen.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/World.h"

namespace {

using namespace Vantle;
using namespace Veskaran;
using namespace QuorvelVantle;
using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// As on a display of 60 frames a second.
void Frame() {
    const auto end = Clock::now() + std::chrono::microseconds(16667);
    FrameLoop::RunFrame();
    std::this_thread::sleep_until(end);
}

void Press(bool isDown) {
    Input::Post(InputEvents::MouseButtonChanged{MouseButton::Left, isDown});
    Frame();
}

void Measure() {
    while (!VantleCommon::Bootstrap::HasLoaded()) Frame();
    PlayerSaveData::Instance()->StartsInPrologue = false;
    VantleCommon::Account::HasRespondedToGDPRPrompt.Set(true);
    const SplashScreen& splash = *World::Find<SplashScreen>();
    while (splash.Video->Alpha() == 0) Frame();
    Clock::time_point start = Clock::now();
    if (!Common::CommandLine::HasCommandLineArg("-patient")) {
        while (SecondsSince(start) < 0.5) Frame();
        start = Clock::now();
        Press(true);
        Press(false);
    }
    const MainMenuState* menu = nullptr;
    while (!(menu = World::Find<MainMenuState>())) Frame();
    std::printf("menu shown after %.2f s", SecondsSince(start));
    Input::Post(InputEvents::MouseMoved{{208, float(Screen::Height() - 250)}});  // its first entry
    for (bool isDown = true; !menu->RightMenu->CurrentOpenSubMenu(); isDown = !isDown) Press(isDown);
    std::printf(", clicked after %.2f s\n", SecondsSince(start));
    Application::Quit();
}

}  // namespace

int main(int count, char** arguments) {
    Common::CommandLine::AddCommandLineArgs(count, arguments);
    return RunGameOffscreen(Measure);
}
