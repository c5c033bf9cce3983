#pragma once

#include <btBulletDynamicsCommon.h>

#include <memory>

#include "stage/Forward.h"
#include "vantle/core/Trackable.h"
#include "vantle/math/Quaternion.h"

namespace Vantle {

inline btVector3 ToBullet(const Vector3& v) { return {v.x, v.y, v.z}; }
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

// A collider as the simulation knows it. Only the sources of this folder include this.
class PhysicsBody {
public:
    PhysicsBody(PhysicsCollider& collider, btDiscreteDynamicsWorld& world)
        : _collider(collider), _world(world) {}
    ~PhysicsBody() { Withdraw(); }

    // Before a step: takes over what scripts have changed, and applies drag and pushes.
    void TakeChanges(float seconds);
    // After it.
    void GiveResults();
    // Places the object so far between the last two steps.
    void Glide(float fraction);

    PhysicsCollider& Collider() const { return _collider; }
    btRigidBody& Simulated() const { return *_body; }
    bool HasRigidbody() const { return bool(_rigidbody); }
    bool IsMoving() const { return _build.Mass > 0 && _body->isActive(); }
    // Whether the two may touch: each lies in the other's layers.
    bool Meets(const PhysicsBody& other) const;
    // The velocity at the start of the step.
    const Vector3& Velocity() const { return _velocity; }
    // The least distance from its middle to its surface.
    float Thickness() const;

private:
    // Settings whose change has the body made anew.
    struct Build {
        Vector3 HalfSize;
        bool IsBall = false, IsTrigger = false;
        float Mass = 0;  // 0 for what the simulation doesn't move
        int Layer = 0;
        uint32_t Mask = 0;

        bool Fits(const Build& other) const;
    };

    Build WantedBuild() const;
    void Make(const Build& build);
    void Withdraw();
    void TakePlace();
    void TakeMotion(Rigidbody& rigidbody, float seconds);

    PhysicsCollider& _collider;
    btDiscreteDynamicsWorld& _world;
    WeakReference<Rigidbody> _rigidbody;
    Build _build;
    std::unique_ptr<btCollisionShape> _shape;
    std::unique_ptr<btRigidBody> _body;
    btTransform _before;  // the step
    Vector3 _velocity;
    unsigned _knownVersion = 0;  // of the transform
    bool _isShown = true;        // the object stands where the body rests
};

}  // namespace Vantle
