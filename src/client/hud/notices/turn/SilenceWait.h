#pragma once

#include <optional>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class Player;
}

namespace Veskaran::QuorvelVantle {

class WaitingSign;

// Names the friends who can't be heard, whoever's turn it is: the match may hang on any of them. It says what
// becomes of them, and when.
class SilenceWait : public Vantle::SceneBehaviour {
public:
    // Until a computer takes the player's seat; 0 when nobody can tell. None while he is heard.
    static std::optional<int> SecondsLeftOf(const QuorvelEngine::Player& player);

protected:
    void OnUpdate() override;

private:
    Vantle::WeakReference<WaitingSign> _sign;

    SAVED_RECORD(SilenceWait)
};

}  // namespace Veskaran::QuorvelVantle
