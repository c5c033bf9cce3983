#pragma once

#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Marks an object that its template leaves inactive, for the layout manager to switch on.
class SceneLayoutObject : public Vantle::SceneBehaviour {
public:
    bool SetActiveOnSceneLoad = true;

    void OnSceneLoad();

    SAVED_RECORD(SceneLayoutObject)
};

// Switches such objects on when its scene is loaded.
class SceneLayoutManager : public Vantle::SceneBehaviour {
public:
    std::vector<Vantle::WeakReference<SceneLayoutObject>> Objects;

protected:
    void OnWake() override;

    SAVED_RECORD(SceneLayoutManager)
};

// Puts a model into the upper left corner of the screen, as far from the camera as it stood above the ground.
class ScreenPositoner : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Camera> Cam;  // without one, the main camera
    Vantle::Vector2 Padding;                    // in pixels

protected:
    void OnWake() override;

    SAVED_RECORD(ScreenPositoner)
};

}  // namespace Veskaran::QuorvelVantle
