#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// On phones, shares a picture of the screen through the NativeShare beside it.
class VictoryShareButton : public Vantle::SceneBehaviour {
public:
    void ShareScreen();

protected:
    void OnWake() override;
    void OnStart() override;
};

}  // namespace Veskaran::QuorvelVantle
