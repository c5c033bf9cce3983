/*
 * Makes the collider and the rigid body known to the component system.
 */
#include "stage/physics/PhysicsCollider.h"
#include "stage/physics/Rigidbody.h"

namespace Vantle {

void RegisterPhysicsComponents() { RegisterComponents<PhysicsCollider, Rigidbody>(); }

}  // namespace Vantle
