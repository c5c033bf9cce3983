#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class WaitingSign;

// Names the friends who are slower to get to the board, on the loading screen and then on the board.
class LoadingWait : public Vantle::SceneBehaviour {
protected:
    void OnUpdate() override;

private:
    static constexpr float Patience = 1;  // in seconds, before anybody counts as slow

    Vantle::WeakReference<WaitingSign> _sign;

    float _waited = 0;

    SAVED_RECORD(LoadingWait)
};

}  // namespace Veskaran::QuorvelVantle
