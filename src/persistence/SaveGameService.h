#pragma once

#include <memory>

#include "common/core/SceneBehaviourSingleton.h"

namespace Veskaran::VantleCommon {

class SavedGamesClient;
class SaveGameGooglePlay;
class SaveGameRuntime;

// Chooses the store's back-end for the whole run, has it send what has changed once a frame, and reports what
// hinders it.
class SaveGameService : public Common::SceneBehaviourSingleton<SaveGameService> {
public:
    SaveGameService();
    ~SaveGameService() override;

    // The platform gives its saved games before the service starts. The store uses them if the player is
    // signed in at that moment.
    static void SetSavedGamesClient(std::shared_ptr<SavedGamesClient> client);

    // Nothing that has changed waits for the end of the frame.
    void OnSuspend();

protected:
    Vantle::Routine InitSingletonInstanceCoroutine() override;
    void DestroySingletonInstance() override;
    void OnLateUpdate() override;
    void OnQuit() override { OnSuspend(); }

private:
    static void WatchDevice();
    void Choose(SaveGameRuntime& runtime);

    std::unique_ptr<SaveGameGooglePlay> _cloud;
    std::unique_ptr<SaveGameRuntime> _threadSafeWrapper;
};

}  // namespace Veskaran::VantleCommon
