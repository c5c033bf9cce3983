#pragma once

#include "stage/templates/Component.h"
#include "vantle/math/Color.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Whether the local hero may strike at it now.
bool IsTarget(const CreatureController& figure);

// Outlines whoever the local hero can attack with his next step. In a crowd, where figures hide the marks on
// the tiles, that tells them from the others. The King is outlined otherwise while he is to be banished.
// Others only have the outline of their stealth.
class TargetOutlines : public Vantle::SceneBehaviour {
public:
    Vantle::Color Outline = {1, 0, 0, 1}, Goal = {1, 1, 0, 1};

protected:
    void OnLateUpdate() override;

private:
    SAVED_RECORD(TargetOutlines)
};

}  // namespace Veskaran::QuorvelVantle
