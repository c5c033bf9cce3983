/*
 * Keeps the velocities that scripts set and sums up their pushes for the next physics step, waking
 * the body each time.
 */
#include "stage/physics/Rigidbody.h"

#include "vantle/core/Clock.h"

namespace Vantle {

SAVED_MEMBERS(Rigidbody, Mass, Drag, AngularDrag, GravityScale, MaxAngularVelocity, IsKinematic)

void Rigidbody::SetVelocity(const Vector3& velocity) {
    _velocity = velocity;
    WakeUp();
}

void Rigidbody::SetAngularVelocity(const Vector3& radiansPerSecond) {
    _angularVelocity = radiansPerSecond;
    WakeUp();
}

void Rigidbody::AddForce(const Vector3& force, ForceMode mode) {
    if (IsKinematic) return;
    // A force of 10 over a fixed step of 0.02 adds 0.2, while an impulse is added whole.
    _impulse += force * (mode == ForceMode::Force ? Clock::FixedDeltaTime() : 1);
    WakeUp();
}

void Rigidbody::AddTorque(const Vector3& torque, ForceMode mode) {
    if (IsKinematic) return;
    _angularImpulse += torque * (mode == ForceMode::Force ? Clock::FixedDeltaTime() : 1);
    WakeUp();
}

}  // namespace Vantle
