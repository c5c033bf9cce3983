#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// A spirit stone that a state holds up before the board's camera. It goes with the state.
class ShownSpiritStone {
public:
    ~ShownSpiritStone() { Destroy(); }

    // The stone stays where it is, but follows the camera from now on.
    void Take(Vantle::SceneObject& stone);
    Vantle::SceneObject* Object() const { return _stone; }
    void Glow(const FMODAudioEvent& sound) const;
    void Destroy();

private:
    Vantle::WeakReference<Vantle::SceneObject> _stone;
};

}  // namespace Veskaran::QuorvelVantle
