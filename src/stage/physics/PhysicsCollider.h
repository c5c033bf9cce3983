#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/scene/Layers.h"

namespace Vantle {

// The surface of a collider. Where two meet, the geometric mean of their values holds.
struct PhysicMaterial {
    float Friction = 0.6f;
    float Bounciness = 0;

    SAVED_RECORD(PhysicMaterial)
};

// The argument of the notices "OnCollisionEnter", "OnCollisionExit", "OnTriggerEnter" and "OnTriggerExit",
// which go to the objects of both colliders.
struct Collision {
    PhysicsCollider* Other = nullptr;  // null when it has ended
    // Point, normal and velocity count only when a collision begins.
    Vector3 Point;
    Vector3 Normal;            // away from the other
    Vector3 RelativeVelocity;  // the other's, seen from this one, before they met
};

// A box or a ball that bodies bump into or pass through, while it is enabled. Without a Rigidbody beside it,
// it stands where its object is. The pointer has colliders of its own.
class PhysicsCollider : public SceneBehaviour {
public:
    // In the space of its object.
    Vector3 Size = Vector3::One;
    float Radius = 0;  // above 0 it is a ball
    Vector3 Center;
    PhysicMaterial Material;
    bool IsTrigger = false;  // stops nothing; notices those with a Rigidbody, and with one of its own, all
    LayerMask CollidesWith = LayerMask::All();  // two meet when each has the other's layer

protected:
    void OnEnable() override;
    void OnDisable() override;

    SAVED_RECORD(PhysicsCollider)
};

}  // namespace Vantle
