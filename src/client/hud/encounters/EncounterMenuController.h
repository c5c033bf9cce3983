#pragma once

#include "client/hud/encounters/EncounterBackground.h"
#include "client/ui/widgets/WidgetUtilities.h"
#include "common/core/SceneBehaviourSingleton.h"

namespace Veskaran::QuorvelVantle {

// The base of the two full-screen encounter menus. It starts with its children hidden, and needs an
// EncounterBackground among them ("kit/EncounterBackground").
template <class T>
class EncounterMenuController : public Common::SceneBehaviourSingleton<T> {
public:
    bool ForceWatch = false;  // it is shown without the player asking

    // With the switch, the board is neither drawn nor steered once it is covered.
    void TransitionBackgroundIn(bool switchToEncounter, bool snap, bool showKingBackgroundMaskTexture) {
        Background().Open(switchToEncounter, snap, showKingBackgroundMaskTexture);
    }

    // Leaves the background's object active.
    void TransitionBackgroundOut() {
        Background().Close([this] { OnEaseBackgroundOutFinished(); });
    }

    EncounterBackground& Background() const {
        return *this->SceneObject().template ComponentBelow<EncounterBackground>();
    }

protected:
    virtual void OnEaseBackgroundOutFinished() = 0;

    void OnStart() override { HideMenu(this->SceneObject()); }
};

}  // namespace Veskaran::QuorvelVantle
