#pragma once

#include "stage/ui/layout/UILayout.h"
#include "vantle/math/Vector2.h"

namespace Veskaran::QuorvelVantle {

// Gives its object a share of the room that a very wide or a nearly square screen leaves around its middle.
class StageRoom : public Vantle::UILayout {
public:
    // For each unit that is free at the side, and above.
    Vantle::Vector2 Shift;
    Vantle::Vector2 Growth;  // of its panel's clipping, or else of its widget
    float Zoom = 0;          // for each unit above
    Vantle::Vector2 ZoomCenter;

protected:
    void OnWake() override;
    void Arrange() override;

private:
    void SetSize(Vantle::Vector2 size);

    Vantle::Vector2 _place, _size, _room;
    float _scale = 1;

    SAVED_RECORD(StageRoom)
};

}  // namespace Veskaran::QuorvelVantle
