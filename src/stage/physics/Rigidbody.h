#pragma once

#include "stage/templates/Component.h"

namespace Vantle {

// A force acts for the next fixed step; an impulse is the whole push.
enum class ForceMode { Force, Impulse };

// Lets the physics move its object, in the shape of the PhysicsCollider beside it. Whoever moves the object
// in between puts the body there.
class Rigidbody : public SceneBehaviour {
public:
    float Mass = 1;
    float Drag = 0, AngularDrag = 0.05f;  // the share of the speed that is lost in a second; may exceed 1
    float GravityScale = 1;
    float MaxAngularVelocity = 25;  // in radians a second
    bool IsKinematic = false;       // moved by others only

    const Vector3& Velocity() const { return _velocity; }
    void SetVelocity(const Vector3& velocity);
    void SetAngularVelocity(const Vector3& radiansPerSecond);
    // In the world's axes. A kinematic body ignores them.
    void AddForce(const Vector3& force, ForceMode mode = ForceMode::Force);
    void AddTorque(const Vector3& torque, ForceMode mode = ForceMode::Force);

    // A body falls asleep when it has lain still for a moment, and wakes when it is pushed, moved or hit.
    bool IsSleeping() const { return _isSleeping; }
    void WakeUp() { _isSleeping = false; }

private:
    friend class PhysicsBody;

    Vector3 _velocity, _angularVelocity;
    Vector3 _impulse, _angularImpulse;  // for the next step
    bool _isSleeping = false;

    SAVED_RECORD(Rigidbody)
};

}  // namespace Vantle
