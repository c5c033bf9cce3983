#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class Beckoning;

// Beside a button of the main menu: leads to the unlocks screen, and beckons while anything can be claimed.
class UIUnlockablesButton : public Vantle::SceneBehaviour {
public:
    void CheckClaimables();

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void OnUnlocksSelect();

    Vantle::WeakReference<Beckoning> _claimsAvailableAnim;

    SAVED_RECORD(UIUnlockablesButton)
};

}  // namespace Veskaran::QuorvelVantle
