#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// On phones, leaves a picture of the screen in the data folder's "Shared", for the player to pass on.
class VictoryShareButton : public Vantle::SceneBehaviour {
public:
    void ShareScreen();

protected:
    void OnWake() override;
    void OnStart() override;
};

}  // namespace Veskaran::QuorvelVantle
