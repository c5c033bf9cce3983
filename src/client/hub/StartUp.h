#pragma once

#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Leads on from a first scene that has no splash sequence: once the services are up, into the prologue or the
// menus.
class StartUp : public Vantle::SceneBehaviour {
protected:
    void OnStart() override { StartRoutine(Run()); }

private:
    Vantle::Routine Run();
};

}  // namespace Veskaran::QuorvelVantle
