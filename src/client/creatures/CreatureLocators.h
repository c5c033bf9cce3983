#pragma once

#include <string>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Names the nodes of a figure by which it stands on the board.
class CreatureLocators : public Vantle::SceneBehaviour {
public:
    std::string RootNode, LeftFootNode, RightFootNode;

    // Only for a figure that has both feet.
    void InitFootstepEffects(CreatureController& view) const;

    SAVED_RECORD(CreatureLocators)
};

}  // namespace Veskaran::QuorvelVantle
