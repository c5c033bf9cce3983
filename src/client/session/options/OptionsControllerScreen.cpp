/*
 * Keeps the window's size, full screen, vertical sync and a television's safe area in step with
 * the stored options. ListResolutions must run before RestoreScreen, which reads the current entry
 * of that list and puts command-line arguments before stored values. From then on SetResolution
 * changes and stores a choice, while OnUpdate compares the screen with _fullScreen to catch
 * changes made elsewhere. The keys used here aren't among the tastes in StoredOptions, so their
 * values go to the device's own store.
 */
#include "client/session/options/OptionsController.h"

#include <algorithm>
#include <limits>

#include "client/session/options/Resolutions.h"
#include "client/session/options/StoredOptions.h"
#include "common/core/CommandLine.h"
#include "common/core/Platform.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "stage/window/Window.h"
#include "vantle/core/Device.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::CommandLine;
using Common::Platform;

namespace {

// A renamed key no longer finds what players have stored, and reading it gives the default.
constexpr std::string_view kResolutionTag = "Resolution";
constexpr std::string_view kFullScreenTag = "FullScreen";
constexpr std::string_view kVSyncCountTag = "VSyncCount";
constexpr std::string_view kDisplaySafeAreaTag = "DisplaySafeAreaRatio";
constexpr int LeastSide = 180, GreatestSide = 8192;

std::optional<bool> FullScreenArgument() {
    // The first argument wins when both are given. For the second a number other than 0 means full
    // screen.
    if (const auto asked = CommandLine::GetCommandLineArgBool("-fullscreen")) return asked;
    if (const auto asked = CommandLine::GetCommandLineArgInt("-screen-fullscreen")) return *asked != 0;
    return std::nullopt;
}

// A processor can't fill a whole display in time, and a screen that nobody sees has the size that it was
// given.
bool StartsInFirstWindow() {
    // An argument or a stored size is an explicit choice, which RestoreScreen must carry out.
    if (FullScreenArgument() || StoredOptions::Has(kResolutionTag)) return false;
    // Alt+Return chooses no size.
    if (StoredOptions::Has(kFullScreenTag)) return !StoredOptions::Read(kFullScreenTag, true);
    return Device::Current().Graphics.IsSoftware || !Window::IsOnDisplay();
}

}  // namespace

void OptionsController::ListResolutions() {
    if (!Platform::IsStandalonePlatform())
        _resolutions.clear();
    else if (_resolutions.empty())
        std::ranges::copy_if(Screen::Resolutions(), std::back_inserter(_resolutions), &IsResolutionSupported);
    // CurrentResolution indexes the list unchecked, so it must hold at least one entry; that also
    // keeps size() - 1 from wrapping around.
    if (_resolutions.empty()) _resolutions = {Screen::CurrentResolution()};
    _currentResolutionIndex = _resolutions.size() - 1;
}

void OptionsController::RestoreScreen() {
    const auto width = CommandLine::GetCommandLineArgInt("-width");
    const auto height = CommandLine::GetCommandLineArgInt("-height");
    // These sizes go straight to the screen, past SetResolution, so they aren't stored and need
    // not be on offer. One side may be missing: -width 100 alone is raised to 180 and takes the
    // height of the current entry, in a window unless an argument asks for full screen.
    if (width || height) {
        Screen::SetResolution(
            std::clamp(width.value_or(CurrentResolution().Width), LeastSide, GreatestSide),
            std::clamp(height.value_or(CurrentResolution().Height), LeastSide, GreatestSide),
            FullScreenArgument().value_or(false));
    } else if (!StartsInFirstWindow()) {
        const bool fullScreen = FullScreenArgument().value_or(StoredOptions::Read(kFullScreenTag, true));
        // The rate is passed on as 0, so "1920x1080@60" also finds an entry of that size with
        // another rate.
        const auto stored = ParseResolution(StoredOptions::Read<std::string>(kResolutionTag, ""));
        // A resolution that only another screen has stays chosen for that screen.
        if (!stored || !SetResolution({stored->Width, stored->Height, 0}, fullScreen))
            Screen::SetResolution(CurrentResolution().Width, CurrentResolution().Height, fullScreen);
    }
    _fullScreen = Screen::IsFullScreen();
    // A stored count may be out of range: 0 to 2 pass, while 3 or -1 becomes 1.
    const int vSyncCount = StoredOptions::Read(kVSyncCountTag, 1);
    Screen::SetVSyncCount(vSyncCount >= 0 && vSyncCount <= 2 ? vSyncCount : 1);
}

bool OptionsController::SetResolution(Resolution resolution, bool fullScreen) {
    const auto fits = [](int asked, int offered) { return asked == 0 || asked == offered; };
    const auto entry = std::ranges::find_if(_resolutions, [&](const Resolution& offered) {
        return fits(resolution.Width, offered.Width) && fits(resolution.Height, offered.Height) &&
               fits(resolution.RefreshRate, offered.RefreshRate);
    });
    // Nothing has changed at this point, so RestoreScreen can fall back to another size.
    if (entry == _resolutions.end()) return false;
    _currentResolutionIndex = size_t(entry - _resolutions.begin());
    Screen::SetResolution(entry->Width, entry->Height, fullScreen);
    if (!Platform::IsStandalonePlatform()) return true;
    StoredOptions::Write(kResolutionTag, FormatResolution(*entry));
    StoredOptions::Write(kFullScreenTag, fullScreen);
    // Otherwise OnUpdate would take this change for one made outside and store it again.
    _fullScreen = fullScreen;
    return true;
}

void OptionsController::SetFullScreen(bool fullScreen) {
    // Goes through SetResolution so that the size stays and the change is stored.
    if (fullScreen != Screen::IsFullScreen()) SetResolution(CurrentResolution(), fullScreen);
}

QuorvelEngine::VSyncMode OptionsController::VSyncMode() const {
    // The mode is the count itself, so the enumerators' values must match the counts that the
    // screen takes.
    return QuorvelEngine::VSyncMode(Screen::VSyncCount());
}

void OptionsController::SetVSyncMode(QuorvelEngine::VSyncMode mode) {
    if (mode == VSyncMode()) return;
    Screen::SetVSyncCount(int(mode));
    if (Platform::IsStandalonePlatform()) StoredOptions::Write(kVSyncCountTag, mode);
}

bool OptionsController::SupportsDisplayScaling() { return Platform::IsConsolePlatform(); }

float OptionsController::DisplaySafeAreaRatio() const {
    // Until the saves are loaded the interface keeps the whole picture.
    if (VantleCommon::SaveGame::Instance()->IsLoading()) return 1;
    return Clamp01(StoredOptions::Read(kDisplaySafeAreaTag, 1.f));
}

void OptionsController::SetDisplaySafeAreaRatio(float ratio) {
    StoredOptions::Write(kDisplaySafeAreaTag, Clamp01(ratio));
}

// The camera fills the border around the safe area.
void OptionsController::CreateSafeAreaClearCamera() {
    auto& camera = World::NewObject("Display Safe Area Clear Camera", &Transform()).AddComponent<Camera>();
    camera.BackgroundColor = {0, 0, 0, 0};
    camera.Depth = float(std::numeric_limits<int>::min());
    // An empty mask leaves the camera no objects to draw, just its background.
    camera.CullingMask = {};
    _displaySafeAreaClearCamera = &camera;
}

void OptionsController::KeepToSafeArea() const {
    // A ratio of 0.9 leaves a border of 0.05 on each side and the viewport {0.05, 0.05, 0.9, 0.9}.
    // At 1 the viewport is the whole picture again, so it is set even then.
    const float ratio = DisplaySafeAreaRatio(), border = (1 - ratio) / 2;
    _displaySafeAreaClearCamera->SetEnabled(ratio < 1);
    // Repeated with each update, so that a camera made in the meantime is fitted too. Cameras that
    // draw into a target are left alone.
    for (Camera* camera : Camera::All())
        if (!camera->Target && camera->SceneObject().Component<UIRoot>())
            camera->Viewport = {border, border, ratio, ratio};
}

// Alt+Return and the desktop's own means change the window behind the options' back.
void OptionsController::OnUpdate() {
    if (_displaySafeAreaClearCamera) KeepToSafeArea();
    if (!Platform::IsStandalonePlatform()) return;
    // The exchange remembers the state just seen, so a change is stored once and not with each
    // update.
    const bool wasFullScreen = std::exchange(_fullScreen, Screen::IsFullScreen());
    if (wasFullScreen != _fullScreen) StoredOptions::Write(kFullScreenTag, _fullScreen);
    if (!Platform::IsStandaloneOSX() || _fullScreen) return;
    const Resolution chosen = CurrentResolution();
    // On a Mac a window of another size is set back to the chosen entry.
    if (Screen::Width() != chosen.Width || Screen::Height() != chosen.Height) SetResolution(chosen, false);
}

}  // namespace Veskaran::QuorvelVantle
