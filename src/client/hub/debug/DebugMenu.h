#pragma once

#include <string>

#include "common/core/SceneBehaviourSingleton.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The label that tells which build this is. Control and M show and hide it.
class DebugMenu : public Common::SceneBehaviourSingleton<DebugMenu> {
public:
    bool ShouldAutoBootstrap() const override { return true; }

    static std::string MakeDebugText(bool showExtendedDebugInfo);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<Vantle::SceneObject> _debugPanel;
    Vantle::WeakReference<Vantle::UIText> _debugLabel;
    bool _showExtendedInfo = false;

    SAVED_RECORD(DebugMenu)
};

}  // namespace Veskaran::QuorvelVantle
