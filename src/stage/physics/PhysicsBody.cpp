/*
 * Keeps a Bullet body in step with a collider and the Rigidbody beside it. Before a step
 * TakeChanges rebuilds the body if its shape, mass or layers changed, or else moves it where
 * needed, and hands over velocities and pushes. Afterwards GiveResults copies the motion back, and
 * Glide sets the object between the last two places. The transform's version, noted whenever the
 * place is read or written here, tells a move by others from its own.
 */
#include "stage/physics/PhysicsBody.h"

#include <algorithm>
#include <cmath>

#include "stage/physics/PhysicsCollider.h"
#include "stage/physics/PhysicsWorld.h"
#include "stage/physics/Rigidbody.h"

namespace Vantle {

// A scale that is read from a turning matrix wavers in its last digits.
bool PhysicsBody::Build::Fits(const Build& other) const {
    return Approx(HalfSize, other.HalfSize, 1e-3f * HalfSize.Length()) && IsBall == other.IsBall &&
           IsTrigger == other.IsTrigger && Mass == other.Mass && Layer == other.Layer && Mask == other.Mask;
}

PhysicsBody::Build PhysicsBody::WantedBuild() const {
    const Vector3 scale = _collider.Transform().WorldScale().Abs();
    const bool isBall = _collider.Radius > 0;
    const Vector3 halfSize = isBall
                                 ? Vector3::One * (_collider.Radius * std::max({scale.x, scale.y, scale.z}))
                                 : _collider.Size.Abs().Scaled(scale) / 2;
    const bool isDynamic = _rigidbody && !_rigidbody->IsKinematic && !_collider.IsTrigger;
    // Bullet takes a mass of 0 as immovable, so a dynamic body gets at least 0.001. The small
    // margin keeps a flat box from having no thickness.
    return {halfSize + Vector3::One * 1e-4f,
            isBall,
            _collider.IsTrigger,
            isDynamic ? std::max(_rigidbody->Mass, 1e-3f) : 0,
            _collider.SceneObject().Layer(),
            _collider.CollidesWith.Bits};
}

void PhysicsBody::Make(const Build& build) {
    // The world holds a pointer to the old body, which must leave before it is replaced.
    Withdraw();
    _build = build;
    if (build.IsBall)
        _shape = std::make_unique<btSphereShape>(build.HalfSize.x);
    else
        _shape = std::make_unique<btBoxShape>(ToBullet(build.HalfSize));
    btVector3 inertia(0, 0, 0);
    if (build.Mass > 0) _shape->calculateLocalInertia(build.Mass, inertia);

    _body = std::make_unique<btRigidBody>(build.Mass, nullptr, _shape.get(), inertia);
    _body->setUserPointer(this);
    // Otherwise adding the body to the world would set the world's gravity on it; TakeMotion sets
    // its own.
    _body->setFlags(BT_DISABLE_WORLD_GRAVITY);
    _body->setSleepingThresholds(0.3f * Thickness(), 0.2f);
    TakePlace();
    // A trigger has a body for its place but never enters the world, so nothing bumps into it.
    if (!build.IsTrigger)
        _world.addRigidBody(_body.get(), int(LayerMask::Of(build.Layer).Bits), int(build.Mask));
}

// Bodies that lay on this one must find out that it is gone.
void PhysicsBody::Withdraw() {
    if (!_body || !_body->isInWorld()) return;
    // This must come before the removal, which discards the contact pairs read here.
    btDispatcher& dispatcher = *_world.getDispatcher();
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& pair = *dispatcher.getManifoldByIndexInternal(i);
        if (pair.getBody0() == _body.get()) pair.getBody1()->activate();
        if (pair.getBody1() == _body.get()) pair.getBody0()->activate();
    }
    _world.removeRigidBody(_body.get());
}

void PhysicsBody::TakeChanges(float seconds) {
    if (!_rigidbody) _rigidbody = _collider.SceneObject().Component<Rigidbody>();
    const Build wanted = WantedBuild();
    // A body with mass is placed only when something else moved the object, or its own motion
    // would be overwritten; one without mass is placed at each step.
    if (!_body || !wanted.Fits(_build))
        Make(wanted);
    else if (_collider.Transform().Version() != _knownVersion || _build.Mass == 0)
        TakePlace();

    // The simulation multiplies the values of both sides.
    _body->setFriction(std::sqrt(std::max(_collider.Material.Friction, 0.f)));
    // Surfaces of 0.9 and 0.4 so meet with sqrt(0.9) * sqrt(0.4) = 0.6, their geometric mean.
    // Negative values count as 0.
    _body->setRestitution(std::sqrt(std::max(_collider.Material.Bounciness, 0.f)));
    if (_build.Mass > 0) TakeMotion(*_rigidbody.Target(), seconds);
    // Taken after any placing, so that Glide doesn't sweep a moved object across from where it
    // was.
    _before = _body->getWorldTransform();
    _velocity = FromBullet(_body->getLinearVelocity());
}

void PhysicsBody::TakePlace() {
    const Transform& transform = _collider.Transform();
    const auto [x, y, z, w] = transform.Rotation().Normalized();
    _body->setCenterOfMassTransform(
        btTransform({x, y, z, w}, ToBullet(transform.TransformPoint(_collider.Center))));
    _knownVersion = transform.Version();
    if (_rigidbody) _rigidbody->WakeUp();
}

void PhysicsBody::TakeMotion(Rigidbody& rigidbody, float seconds) {
    if (!rigidbody._isSleeping && !_body->isActive()) _body->activate();
    if (!_body->isActive()) return;

    _body->setGravity(ToBullet(PhysicsWorld::Gravity * rigidbody.GravityScale));
    // A Drag of 60 over 0.02 seconds would give 1 - 1.2; the floor of 0 stops the body instead of
    // reversing it.
    _body->setLinearVelocity(ToBullet(rigidbody._velocity * std::max(1 - rigidbody.Drag * seconds, 0.f)));
    _body->setAngularVelocity(
        ToBullet(rigidbody._angularVelocity * std::max(1 - rigidbody.AngularDrag * seconds, 0.f)));
    // Pushes are emptied as they are applied, so each counts once, and they follow the drag, which
    // doesn't weaken them.
    _body->applyCentralImpulse(ToBullet(std::exchange(rigidbody._impulse, {})));
    _body->applyTorqueImpulse(ToBullet(std::exchange(rigidbody._angularImpulse, {})));
    const btVector3 spin = _body->getAngularVelocity();
    if (spin.length() > rigidbody.MaxAngularVelocity)
        _body->setAngularVelocity(spin.normalized() * rigidbody.MaxAngularVelocity);
}

void PhysicsBody::GiveResults() {
    if (_build.Mass == 0) return;
    _rigidbody->_velocity = FromBullet(_body->getLinearVelocity());
    _rigidbody->_angularVelocity = FromBullet(_body->getAngularVelocity());
    _rigidbody->_isSleeping = !_body->isActive();
    if (_body->isActive()) _isShown = false;
}

// An object that somebody else has moved or frozen meanwhile stays where they want it.
void PhysicsBody::Glide(float fraction) {
    Transform& transform = _collider.Transform();
    if (_isShown || !_rigidbody || _rigidbody->IsKinematic || transform.Version() != _knownVersion) return;
    // A body that has fallen asleep gets one last placing at its exact end, then is left alone
    // until it moves again.
    _isShown = !_body->isActive();

    const btTransform& after = _body->getWorldTransform();
    const auto rotationOf = [](const btTransform& place) {
        const btQuaternion q = place.getRotation();
        return Quaternion{q.x(), q.y(), q.z(), q.w()};
    };
    if (_isShown) fraction = 1;
    transform.SetRotation(Slerp(rotationOf(_before), rotationOf(after), fraction));
    // The rotation is set first, because it turns the offset of Center.
    transform.SetPosition(FromBullet(_before.getOrigin().lerp(after.getOrigin(), fraction)) -
                          transform.LocalToWorld().TransformVector(_collider.Center));
    _knownVersion = transform.Version();
}

bool PhysicsBody::Meets(const PhysicsBody& other) const {
    return LayerMask{_build.Mask}.Has(other._build.Layer) && LayerMask{other._build.Mask}.Has(_build.Layer);
}

float PhysicsBody::Thickness() const {
    return std::min({_build.HalfSize.x, _build.HalfSize.y, _build.HalfSize.z});
}

}  // namespace Vantle
