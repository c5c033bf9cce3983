#pragma once

#include <vector>

#include "stage/templates/Component.h"
#include "vantle/math/Color.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Outlines whoever the local hero can attack with his next step. In a crowd, where figures hide the marks on
// the tiles, that tells them from the others.
class TargetOutlines : public Vantle::SceneBehaviour {
public:
    Vantle::Color Outline = {1, 0, 0, 1};

protected:
    void OnLateUpdate() override;

private:
    struct Target {
        Vantle::WeakReference<CreatureController> Figure;
        Vantle::Color Before = Vantle::Color::Clear;  // the outline of a stealthed figure
    };

    void Show(CreatureController& figure, bool isTarget);

    std::vector<Target> _targets;

    SAVED_RECORD(TargetOutlines)
};

}  // namespace Veskaran::QuorvelVantle
