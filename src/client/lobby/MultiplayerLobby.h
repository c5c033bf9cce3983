#pragma once

#include <vector>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Names the labels of a plain list of seats, for a screen that fills them itself.
class MultiplayerLobby : public Vantle::SceneBehaviour {
public:
    std::vector<Vantle::WeakReference<UILabel>> Slots, Status;

    SAVED_RECORD(MultiplayerLobby)
};

}  // namespace Veskaran::QuorvelVantle
