#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// A letter that a script shows. It can be put away only while questions can be answered.
class UIPrologueLetter : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<Vantle::SceneObject> _dismissButton;
    Vantle::WeakReference<Vantle::Transform> _page;

    SAVED_RECORD(UIPrologueLetter)
};

}  // namespace Veskaran::QuorvelVantle
