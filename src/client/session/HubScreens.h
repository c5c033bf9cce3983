#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/core/Platform.h"
#include "engine/core/CoreEnums.h"

// The screens through which the hub speaks to the player. Each scene has one of them at most, which is found
// there: the menus, the menu over a match, or a book.
namespace Veskaran::QuorvelVantle {

class HubScreen {
public:
    using Action = std::function<void()>;

    // Empty labels stand for the usual ones. The actions may be empty.
    virtual void ShowPrompt(const std::string& text, Action onOK, Action onCancel, const std::string& okText,
                            const std::string& cancelText) = 0;
    virtual void ShowMessage(const std::string& text, const std::string& okText, Action onOK) = 0;

    virtual void MultiplayerShowEye(bool show) = 0;
    virtual void MultiplayerShowGameReady() = 0;
    virtual void MultiplayerHideGameReady() = 0;

    // For the screen that comes up next.
    inline static bool ShouldShowMultiplayerEye = false;

protected:
    ~HubScreen() = default;
};

// The menus.
class FrontendScreen : public HubScreen {
public:
    // Leaves for the loading screen.
    virtual void LaunchGame() = 0;
    // The hub has prepared a new match, or one to be continued.
    virtual void SingleplayerStartGame() = 0;
    virtual void SingleplayerContinueGame() = 0;
    virtual void MultiplayerShowConnecting() = 0;
    virtual void MultiplayerShowQueue() = 0;
    virtual void MultiplayerShowHeroSelect() = 0;
    virtual void MultiplayerLeaveQueue() = 0;

    // Whether the player presses a button first, which tells who he is.
    static bool SupportsUserEngagement() { return Common::Platform::IsXboxOne(); }

    // The screens that other scenes want the menus to show first. The menus clear each flag when they act on
    // it.
    inline static bool ShowUserEngagement = false;
    inline static bool ShowUserSelection = false;
    inline static bool ShowHeroSelectStateOnLoad = false;
    inline static bool ShowMultiplayerQueueStateOnLoad = false;
    inline static bool ShowStoreOfferMessageOnLoad = false;
    inline static bool ShowPrologueSelectOnLoad = false;
    inline static bool ShowCollectionOnLoad = false;
    inline static bool ShowRateWindowOnLoad = false;
    inline static bool ShowAFKKickStateOnLoad = false;
    inline static bool ShowDisconnectedStateOnLoad = false;
    inline static QuorvelEngine::PrologueAct PrologueActCompleted = QuorvelEngine::PrologueAct::None;
    inline static bool HasEverBeenLoaded = false;

protected:
    ~FrontendScreen() = default;
};

// The menu over a running match.
class OverlayScreen : public HubScreen {
public:
    // The text may name a button of the gamepad.
    virtual void ShowMessageWithIconEmbed(const std::string& text, const std::string& okText, Action onOK,
                                          bool hideOkButton) = 0;

protected:
    ~OverlayScreen() = default;
};

// What is shown while the program starts.
class SplashSequence {
public:
    virtual void ForceSkip() = 0;

    // Whether an installer has run, and so has opened the bundles.
    inline static bool HasInstaller = false;
    // By name.
    inline static std::vector<std::string> ResourceBundlesToPreload{"GameDatabase", "FMOD~Mobile", "Pictures",
                                                                    "Models", "Maps"};

protected:
    ~SplashSequence() = default;
};

}  // namespace Veskaran::QuorvelVantle
