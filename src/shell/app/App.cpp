#include "shell/app/App.h"

#include <malloc.h>

#include "common/core/CommandLine.h"
#include "common/core/LocalTime.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/text/Text.h"
#include "common/text/TextHash.h"
#include "common/util/Guid.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGameService.h"
#include "shell/app/AppHost.h"
#include "shell/app/AppPlatform.h"
#include "shell/app/AppVersion.h"
#include "vantle/core/Clock.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/Application.h"

namespace Veskaran::VantleCommon {

namespace {

// Divides by 1024 until the number is below that or the units run out: 1536 becomes "1.5 KB", 1023
// stays "1023 B". The test of unit + 1 keeps the index inside the array.
std::string SizeText(size_t bytes) {
    constexpr const char* Units[] = {"B", "KB", "MB", "GB", "TB"};
    size_t unit = 0;
    float size = float(bytes);
    for (; size >= 1024 && unit + 1 < std::size(Units); ++unit) size /= 1024;
    return Common::Format("{0:0.##} {1}", size, Units[unit]);
}

}  // namespace

// InitSingletonInstanceCoroutine reads this text when it runs, so changing it afterwards adds no
// arguments.
SAVED_MEMBERS(App, AdditionalCommandline)

Vantle::Routine App::InitSingletonInstanceCoroutine() {
    _isQuitting = false;
    _mainThreadId = CurrentThreadId();
    // Comes first so that later steps see these arguments, as the test for -memory_ticker does.
    // Doubled blanks give empty pieces, which are skipped. Quotes don't group, so an argument
    // can't contain a blank.
    for (const std::string_view argument : Common::Split(AdditionalCommandline, ' '))
        if (!argument.empty()) Common::CommandLine::AddCommandLineArgs({std::string(argument)});
    _sessionId = Common::NewGuid();
    // Runs before AddPlatform puts components on the same object; later it would report those too.
    // It only logs, and the start goes on.
    for (const auto& component : SceneObject().Components())
        if (component.get() != this)
            Log::Error("Existing component attached to App: {0}", typeid(*component.get()).name());
    _launchDateTime = Common::LocalTimeNow();
    // Started by hand once, so that ElapsedFrameTicks has a start time before the Input phase
    // first runs the system added below.
    RestartFrameStopwatch();
    Vantle::World::AddSystem(Vantle::FramePhase::Input, &RestartFrameStopwatch);
    // A clock that runs by frames makes runs that are all alike.
    if (Vantle::Clock::CaptureFrameRate() == 0) Random::DefaultRandom().Reinitialise(Random().Seed());

    AppHost::Instance().SetAutoRotation(!Common::Platform::IsIPhoneX());
    // AppPlatform() dereferences this pointer, so nothing may call it before this line.
    _appPlatform = &AppHost::Instance().AddPlatform(SceneObject());
    LoadBuildInfo();
    _deviceId = _appPlatform->GetDeviceId();
    // Subscribed before the wait below, so a suspend while the platform is still starting is
    // handled too.
    _appPlatform->OnSuspend.Add(this, &App::OnSuspend);
    co_await _appPlatform->InitCoroutine();
    AppHost::Instance().StartAnalytics();
    // Waits for the platform's start. If no AppUsers component is there by now, this reaches the
    // empty _noUsers instead.
    UserManager().Initialize();
    if (Common::CommandLine::HasCommandLineArg("-memory_ticker")) StartRoutine(MemoryTicker());
}

// Logs the malloc figures every five seconds and never returns. Memory that doesn't come from
// malloc, such as that of the graphics card, isn't in them; large blocks mapped on their own count
// as mapped, not as reserved.
Vantle::Routine App::MemoryTicker() {
    constexpr float IntervalSeconds = 5;
    while (true) {
        const struct mallinfo2 heap = mallinfo2();
        Log::Trace("Memory: {0} reserved, {1} used, {2} free, {3} mapped", SizeText(heap.arena),
                   SizeText(heap.uordblks), SizeText(heap.fordblks), SizeText(heap.hblkhd));
        co_await Vantle::RealSeconds(IntervalSeconds);
    }
}

void App::OnSuspend() {
    // Asks first whether the service exists, since a suspend can come before anything has made it.
    if (SaveGameService::HasInstance()) SaveGameService::Instance()->OnSuspend();
}

int32_t App::HashedNetworkVersionId() const { return Common::TextHash(NetworkVersionId()); }

std::string App::WorkingDir() { return Vantle::DataFolder().generic_string(); }

int64_t App::ElapsedFrameTicks() const {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
    // One second is 10,000,000 ticks, so 16 milliseconds into a frame this gives 160,000. The
    // steady clock keeps it from jumping when the system time is changed.
    return std::chrono::duration_cast<Ticks>(Stopwatch::now() - _frameStart).count();
}

// Never null: without an account component the caller gets the member _noAccount. The component is
// looked up each time, so don't keep the reference across a change of components.
AppAccount& App::Account() const {
    AppAccount* account = Service<AppAccount>();
    return account ? *account : _noAccount;
}

AppUsers& App::UserManager() const {
    AppUsers* users = Service<AppUsers>();
    return users ? *users : _noUsers;
}

bool App::IsGDPRCompliant() const { return AppPlatform().SupportsGDPR() && Account().IsLoggedIn(); }

App::SceneLoad App::LoadLevelAsync(const std::string& levelName, LoadSceneMode mode) {
    return mode == LoadSceneMode::Single ? Vantle::World::LoadScene(levelName)
                                         : Vantle::World::AddScene(levelName);
}

App::SceneLoad App::LoadLevelAsync(int levelIndex, LoadSceneMode mode) {
    return LoadLevelAsync(Vantle::World::SceneNameAt(levelIndex), mode);
}

void App::UnloadLevelAsync(int levelIndex) { UnloadLevelAsync(Vantle::World::SceneNameAt(levelIndex)); }

void App::Quit(ExitReason reason) {
    // Leaves before DispatchQuit, so a held block also keeps AppQuit from being raised.
    if (QuitBlocks.IsHeld()) return;
    // Subscribers run before the engine is told to stop. When OnQuit then dispatches AppClose,
    // _isQuitting is already true, so they see only the first reason.
    DispatchQuit(reason);
    Vantle::Application::Quit();
}

void App::DispatchQuit(ExitReason reason) {
    static bool isDispatching = false;  // a subscriber may quit too
    // The exchange sets the flag and returns its old value: the first call reads false and goes
    // on, while a call from inside a subscriber reads true and returns. That stops endless
    // recursion.
    if (_isQuitting || std::exchange(isDispatching, true)) return;
    Events::AppQuit.Raise(reason);
    isDispatching = false;
    _isQuitting = true;
}

void App::TryUnloadAssets() { AppHost::Instance().UnloadUnusedAssets(); }

void App::ReceivedMemoryWarning() {
    Log::Warn("ReceivedMemoryWarning");
    TryUnloadAssets();
}

// Links, dialogs and the window.

void App::OpenURL(const std::string& url) const {
    if (!url.empty()) AppHost::Instance().OpenURL(url);
}

// Anything other than iOS gets the Android link, desktops included.
void App::OpenStorePage() const { OpenURL(Common::Platform::IsiOS() ? IOSStoreURL() : AndroidStoreURL()); }

std::string App::AndroidStoreURL() {
    return "market://details?id=" + AppVersion::Android::BundleIdentifier();
}

std::string App::IOSStoreURL() { return "itms-apps://itunes.apple.com/app/id" + AppVersion::iOS::AppleId(); }

void App::OpenRateWindow(Action onRate, Action onRemind, Action onDecline) const {
    // Elsewhere it returns without calling any of the three actions, so a caller must not wait for
    // one.
    if (!Common::Platform::IsMobilePlatform()) return;
    // Holds its own copy of onRate and finds App through Instance(), so it doesn't depend on this
    // call's arguments when the button is pressed later.
    const auto rate = [onRate] {
        Instance()->OpenStorePage();
        if (onRate) onRate();
    };
    AppHost::Instance().ShowDialog(StringTable::Text("RATE_TITLE"), StringTable::Text("RATE_MESSAGE"),
                                   {{StringTable::Text("RATE_CONFIRM"), rate},
                                    {StringTable::Text("RATE_DECLINE"), onDecline},
                                    {StringTable::Text("RATE_LATER"), onRemind}});
}

void App::OpenNativePrompt(const std::string& title, const std::string& desc, Action onOk,
                           Action onCancel) const {
    AppHost::Instance().ShowDialog(title, desc, {{"Ok", onOk}, {"Cancel", onCancel}});
}

void App::SetAppTitle(const std::string& title) const { AppHost::Instance().SetWindowTitle(title); }
void App::SetWindowPosition(int x, int y) const { AppHost::Instance().SetWindowPosition(x, y); }
void App::SetMinimized(bool showMinimized) const { AppHost::Instance().SetWindowMinimized(showMinimized); }

void App::FlashMainWindow() const {
    if (!NoFlashWindow) AppHost::Instance().FlashWindow();
}

}  // namespace Veskaran::VantleCommon
