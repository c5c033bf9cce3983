#pragma once

#include <map>

#include "vantle/scene/World.h"

namespace Vantle {

// The world's private state; only its own sources know it.
struct World::State {
    struct PendingScene {
        std::string Name;
        bool IsAdded;
        std::shared_ptr<SceneLoad> Load;
    };
    struct Expiry {
        WeakReference<SceneObject> Object;
        double Time;
    };

    std::vector<std::unique_ptr<SceneObject>> Objects;  // in the order of creation
    unsigned LastSerial = 0;

    // All lists of scripts are in the order of waking.
    std::vector<SceneBehaviour*> Scripts;
    std::vector<SceneBehaviour*> Unstarted;
    std::vector<SceneBehaviour*> Recurring[SceneBehaviour::RecurringCount];
    std::vector<SceneBehaviour*> RoutineOwners;
    unsigned LastWakingNumber = 0;
    std::vector<RoutineHandle> DueRoutines;
    std::vector<std::pair<FramePhase, void (*)()>> Systems;

    std::vector<WeakReference<SceneObject>> Touched;  // doomed themselves, or with a doomed component
    std::vector<Expiry> Expiries;

    std::map<std::string, std::function<void()>, std::less<>> Scenes;
    std::string ActiveScene;
    std::vector<PendingScene> PendingScenes;
    std::multimap<std::string, WeakReference<SceneObject>, std::less<>> RootsOfAddedScenes;
};

}  // namespace Vantle
