#pragma once

#include <vector>

#include "vantle/math/Rect.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// On a piece of the interface that is drawn over the creatures' icons: words there keep clear of it. Where it
// has no widget of its own, all that is seen below it counts.
class UIHidesIcons : public Vantle::SceneBehaviour {
public:
    // The places of all those pieces that are seen, in the interface, except for one that asks on its own
    // behalf.
    static std::vector<Vantle::Rect> Places(const Vantle::SceneObject* except = nullptr);

protected:
    void OnWake() override;
    void OnDestroy() override;

private:
    Vantle::Rect Place() const;
};

}  // namespace Veskaran::QuorvelVantle
