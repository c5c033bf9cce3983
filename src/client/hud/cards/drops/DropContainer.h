#pragma once

#include "client/fx/PoseTransform.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UICardController;

// A place on which a dragged card can be dropped. It shares its object with the collider that the pointer
// meets.
class DropContainer : public Vantle::SceneBehaviour {
public:
    // A refusal may give its reason on the card: return item.Refuse("VALIDATIONCODE_…").
    virtual bool CanDrop(UICardController&) { return false; }
    // Whether a pointer must first hold the card here until the ring has filled.
    virtual bool DropRequiresConfirmation(UICardController&) const { return false; }
    virtual void OnDragEnter(UICardController&) {}
    virtual void OnDragExit(UICardController&) {}
    // Gives the card its next state.
    virtual void DropItem(UICardController&) {}
    // Whether things have changed here, so that the card is to leave and enter again.
    virtual bool NeedsRefresh() const { return false; }
    // The place and the pose of a card that is held here, at a point of the world.
    virtual Vantle::Vector3 CalculatePosition(const Vantle::Vector3& worldPos) const { return worldPos; }
    virtual PoseTransform GetRelativePose(const Vantle::Vector3&) const { return PoseTransform::Identity; }
    // Whether a gamepad carries its card here while it may be burnt.
    virtual bool IsBurnArea() const { return false; }
};

}  // namespace Veskaran::QuorvelVantle
