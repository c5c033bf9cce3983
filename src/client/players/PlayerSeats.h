#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Gives each player of the match a controller, on an object below its own.
class PlayerSeats : public Vantle::SceneBehaviour {
protected:
    void OnStart() override;
};

}  // namespace Veskaran::QuorvelVantle
