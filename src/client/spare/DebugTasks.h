#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Goes straight to the board's scene.
class DebugLoadMainScene : public Vantle::SceneBehaviour {
public:
    bool LoadMainSceneOnStart = true;

protected:
    void OnStart() override;

    SAVED_RECORD(DebugLoadMainScene)
};

// The base of what such a job may do.
class AutomationTask : public Vantle::SceneBehaviour {};

class AutomationSP : public AutomationTask {};

class AutomationMP : public AutomationTask {};

// Checks on a device that saving works.
class AutomationTests : public AutomationTask {
public:
    // Writes a record and reads it back, once a frame. Failures go to the log.
    static Vantle::Routine Test(int count);
};

}  // namespace Veskaran::QuorvelVantle
