#pragma once

#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Tells the player what hinders the saving, as soon as a screen is there that shows no other box.
class SaveNotices : public Vantle::SceneBehaviour {
protected:
    void OnUpdate() override;
};

}  // namespace Veskaran::QuorvelVantle
