#pragma once

#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelEngine {
class InventoryDisplayTypeAsset;
struct PositioningData;
}

namespace Veskaran::VantleCommon {
class InventoryItem;
}

namespace Veskaran::QuorvelVantle {

// Holds an item's model in the pose of its display type. Screens move and scale the holder; the model turns
// inside the pose, so that a chest which is tilted towards the player stays so all the way round.
class InventoryItemModel : public Vantle::SceneBehaviour {
public:
    using Positioning = QuorvelEngine::PositioningData QuorvelEngine::InventoryDisplayTypeAsset::*;

    // Null for an item without a model.
    static InventoryItemModel* Create(const VantleCommon::InventoryItem& item, Vantle::Transform& parent,
                                      Positioning positioning);

    const QuorvelEngine::InventoryDisplayTypeAsset& DisplayType() const { return *_displayType; }
    // Moves the model within its holder.
    void Shift(const Vantle::Vector3& offset) const;

    // From a point of the studio to its own place.
    void FlyFrom(const Vantle::Vector3& position);
    void GrowIn(float seconds);
    // In place of any other change of its size.
    Vantle::Tween ScaleTo(float scale, float seconds);
    bool IsFlying() const { return _flight.IsRunning(); }
    void SetDimmed(bool isDimmed);

    void StartIdleRotation();
    void StopIdleRotation() { Vantle::Tween::StopAll(_body); }
    Vantle::Tween TurnTo(const Vantle::Vector3& angles, float seconds);
    // Follows a drag of so many degrees, about the axes that its display type allows.
    void Turn(Vantle::Vector2 degrees);

private:
    const QuorvelEngine::InventoryDisplayTypeAsset* _displayType = nullptr;
    Vantle::WeakReference<Vantle::Transform> _body;
    Vantle::Tween _flight, _scaling, _dimming;
    float _brightness = 1;
};

}  // namespace Veskaran::QuorvelVantle
