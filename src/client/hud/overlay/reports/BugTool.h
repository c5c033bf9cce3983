#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The buttons that open the report form and mail a developer's logs. Each shows while it can be used.
class BugTool : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIButton> BugButton, DevLogButton;
    bool IsForDevelopersOnly = false;

    void SetupButtons();
    void SendBugReport();
    void SendDevLog();

protected:
    void OnWake() override;
    void OnUpdate() override { SetupButtons(); }

    SAVED_RECORD(BugTool)
};

}  // namespace Veskaran::QuorvelVantle
