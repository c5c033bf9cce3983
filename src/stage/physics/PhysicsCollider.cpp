/*
 * Saves the settings of colliders and their surfaces, and keeps a collider in the physics world
 * while it is enabled.
 */
#include "stage/physics/PhysicsCollider.h"

#include "stage/physics/PhysicsWorld.h"

namespace Vantle {

SAVED_MEMBERS(PhysicMaterial, Friction, Bounciness)
SAVED_MEMBERS(PhysicsCollider, Size, Radius, Center, Material, IsTrigger, CollidesWith)

void PhysicsCollider::OnEnable() { PhysicsWorld::Add(*this); }
void PhysicsCollider::OnDisable() { PhysicsWorld::Remove(*this); }

}  // namespace Vantle
