#pragma once

#include <chrono>
#include <ctime>
#include <functional>
#include <memory>
#include <string>
#include <thread>

#include "common/core/SceneBehaviourSingleton.h"
#include "shell/app/AppAccount.h"
#include "shell/app/BuildInfo.h"
#include "shell/app/DevSettings.h"
#include "vantle/core/Hold.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {

class AppPlatform;

ENUM(LoadSceneMode, int, Single, Additive)

// The application: which build, run and device this is, its platform with the account, and the one way to
// load scenes, open links and quit.
class App : public Common::SceneBehaviourSingleton<App> {
public:
    using Action = std::function<void()>;
    using SceneLoad = std::shared_ptr<Vantle::SceneLoad>;

    INNER_ENUM(ExitReason, int, None, AppClose, Crash, QuitInEditor, QuitInMainmenu, SteamNotRunning,
               SteamFailure, UserChanged, Automation)

    struct Events {
        // Raised once, while IsQuitting is still false.
        inline static Common::WeakEvent<ExitReason> AppQuit;
    };
    // For a platform that hands over the logs of earlier crashes, each with its time; a desktop has none.
    inline static Common::WeakEvent<std::time_t, const std::string&> EventCrash;

    // Further arguments, separated by blanks.
    std::string AdditionalCommandline;
    // A script plays, not a person.
    bool IsAutomation = false;
    inline static bool NoFlashWindow = false;

    // The player, the program and the device.

    const BuildIdentity& Build() const { return _build; }
    const std::string& NetworkVersionId() const { return _build.NetworkVersionId; }
    int32_t HashedNetworkVersionId() const;
    const std::tm& LaunchDateTime() const { return _launchDateTime; }
    const std::string& SessionId() const { return _sessionId; }
    const std::string& DeviceId() const { return _deviceId; }
    const VantleCommon::DevSettings& DevSettings() const { return _devSettings; }
    static std::string WorkingDir();
    // For bug reports.
    std::string CreateSystemStatsString() const;

    std::thread::id MainThreadId() const { return _mainThreadId; }
    static std::thread::id CurrentThreadId() { return std::this_thread::get_id(); }
    bool IsMainThread() const { return CurrentThreadId() == MainThreadId(); }
    // Since the start of this frame, in steps of 100 nanoseconds.
    int64_t ElapsedFrameTicks() const;

    // The platform and its components, which lie on App's object.

    VantleCommon::AppPlatform& AppPlatform() const { return *_appPlatform; }
    // The one of this class or interface, or null: Service<Leaderboards>().
    template <class T>
    T* Service() const {
        return SceneObject().Component<T>();
    }
    AppAccount& Account() const;
    AppUsers& UserManager() const;
    User* CurrentUser() const { return UserManager().CurrentUser(); }
    // Whether personal data may be sent.
    bool IsGDPRCompliant() const;
    bool IsDeveloper() const { return Account().IsDeveloper(); }

    // Scenes. They change at the end of the frame; a load can be awaited.

    static void LoadLevel(const std::string& levelName) { LoadLevelAsync(levelName); }
    static void LoadLevel(int levelIndex) { LoadLevelAsync(levelIndex); }
    static void LoadNextLevel() { LoadNextLevelAsync(); }
    static SceneLoad LoadLevelAsync(const std::string& levelName, LoadSceneMode mode = LoadSceneMode::Single);
    static SceneLoad LoadLevelAsync(int levelIndex, LoadSceneMode mode = LoadSceneMode::Single);
    static SceneLoad LoadNextLevelAsync(LoadSceneMode mode = LoadSceneMode::Single) {
        return LoadLevelAsync(LoadedLevel() + 1, mode);
    }
    // One that was loaded beside another.
    static void UnloadLevelAsync(const std::string& levelName) { Vantle::World::UnloadScene(levelName); }
    static void UnloadLevelAsync(int levelIndex);
    static int LoadedLevel() { return Vantle::World::ActiveSceneIndex(); }
    static const std::string& LoadedLevelName() { return Vantle::World::ActiveScene(); }

    // The end.

    // While it is held, as it is for a run of random clicks, Quit does nothing.
    inline static Vantle::HoldCounter QuitBlocks{nullptr};

    static void Quit(ExitReason reason);
    static void DispatchQuit(ExitReason reason);
    static bool IsQuitting() { return _isQuitting; }

    // Memory.

    // Lets go of what nothing refers to any more.
    void TryUnloadAssets();
    void Collect() { TryUnloadAssets(); }
    void ReceivedMemoryWarning();
    // Storage space isn't measured.
    static int64_t GetAvailableStorageSpace() { return 0; }

    // Links, dialogs and the window. A link that the build's settings leave empty doesn't open.

    void OpenURL(const std::string& url) const;
    void OpenStorePage() const;
    void OpenPrivacyPolicy() const { OpenURL(BuildSetting("PrivacyPolicyURL")); }
    void OpenEULA() const { OpenURL(BuildSetting("EULAURL")); }
    void OpenTermsOfService() const { OpenURL(BuildSetting("TermsOfServiceURL")); }
    static std::string AndroidStoreURL();
    static std::string IOSStoreURL();
    // On mobile devices only. Any action may be empty.
    void OpenRateWindow(Action onRate, Action onRemind, Action onDecline) const;
    void OpenNativePrompt(const std::string& title, const std::string& desc, Action onOk,
                          Action onCancel) const;
    void SetAppTitle(const std::string& title) const;
    void SetWindowPosition(int x, int y) const;
    void SetMinimized(bool showMinimized) const;
    void FlashMainWindow() const;

protected:
    Vantle::Routine InitSingletonInstanceCoroutine() override;
    void OnQuit() override { DispatchQuit(ExitReason::AppClose); }

private:
    using Stopwatch = std::chrono::steady_clock;

    void LoadBuildInfo() { _build = BuildIdentity(BuildInfo::Load()); }
    static Vantle::Routine MemoryTicker();
    void OnSuspend();
    static void RestartFrameStopwatch() { _frameStart = Stopwatch::now(); }

    inline static bool _isQuitting = false;
    inline static Stopwatch::time_point _frameStart;

    std::thread::id _mainThreadId;
    BuildIdentity _build;
    std::tm _launchDateTime{};
    std::string _sessionId;
    std::string _deviceId;
    VantleCommon::DevSettings _devSettings;
    VantleCommon::AppPlatform* _appPlatform = nullptr;
    mutable AppAccount _noAccount;
    mutable AppUsers _noUsers;

    SAVED_RECORD(App)
};

}  // namespace Veskaran::VantleCommon
