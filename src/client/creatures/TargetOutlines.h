#pragma once

#include <vector>

#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"
#include "vantle/math/Color.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Whether the local hero may strike at it now.
bool IsTarget(const CreatureController& figure);

// Outlines whoever the local hero can attack with his next step. In a crowd, where figures hide the marks on
// the tiles, that tells them from the others. The King is outlined otherwise while he is to be banished.
class TargetOutlines : public Vantle::SceneBehaviour {
public:
    Vantle::Color Outline = {1, 0, 0, 1}, Goal = {1, 1, 0, 1};

protected:
    void OnLateUpdate() override;

private:
    struct Target {
        Vantle::WeakReference<CreatureController> Figure;
        Vantle::Color Before = Vantle::Color::Clear;  // the outline of a stealthed figure
        Vantle::Color Shown = Vantle::Color::Clear;
        Vantle::Hold Head;  // found by a click, too
    };

    void Show(CreatureController& figure, bool isTarget);

    std::vector<Target> _targets;
    Vantle::Hold _ownHead;  // lest a click on the own hero strikes at somebody behind him

    SAVED_RECORD(TargetOutlines)
};

}  // namespace Veskaran::QuorvelVantle
