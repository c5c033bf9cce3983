#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class WaitingSign;

// Over the menu and its pages, which hide the board: a match with others goes on, and waits for the player. A
// click leads back to it.
class TurnCall : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<WaitingSign> _sign;

    SAVED_RECORD(TurnCall)
};

}  // namespace Veskaran::QuorvelVantle
