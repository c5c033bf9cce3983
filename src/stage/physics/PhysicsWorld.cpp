/*
 * Simulates the colliders with Bullet and notifies their objects when a pair begins or stops
 * touching. A step lets the bodies take changes, moves the world in substeps, hands the results
 * back and sends the notices last. The one shared Simulation keeps the touches of the last step,
 * and what differs from them in this one becomes an enter or exit notice.
 */
#include "stage/physics/PhysicsWorld.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "stage/physics/PhysicsBody.h"
#include "stage/physics/PhysicsCollider.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Vantle {
namespace {

// Two colliders that touch; the collision is as the first sees it.
struct Touch {
    // Weak, since a collider may be destroyed between the step that finds a touch and the one that
    // reports its end.
    WeakReference<PhysicsCollider> First, Second;
    bool IsTrigger;
    Collision Meeting{};

    bool IsOf(const PhysicsCollider* a, const PhysicsCollider* b) const {
        return (First.Target() == a && Second.Target() == b) || (First.Target() == b && Second.Target() == a);
    }
};

struct OverlapTest : btCollisionWorld::ContactResultCallback {
    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                             const btCollisionObjectWrapper*, int, int) override {
        Overlaps |= point.getDistance() <= 0;
        return 0;
    }
    bool Overlaps = false;
};

// The usual 4,096 take four megabytes, and more than these are made when they are needed.
struct FewPairs : btDefaultCollisionConstructionInfo {
    FewPairs() { m_defaultMaxPersistentManifoldPoolSize = m_defaultMaxCollisionAlgorithmPoolSize = 256; }
};

class Simulation {
public:
    static Simulation& Present() {
        // Left alive until the process ends, so that colliders destroyed late can still be
        // removed.
        static Simulation& simulation = *new Simulation;
        return simulation;
    }

    void Add(PhysicsCollider& collider) {
        _bodies.push_back(std::make_unique<PhysicsBody>(collider, _world));
    }
    void Remove(PhysicsCollider& collider) {
        std::erase_if(_bodies, [&](const auto& body) { return &body->Collider() == &collider; });
    }

    void Step(float seconds) {
        // Must come before SubstepsFor, which asks the bodies for their speed.
        for (const auto& body : _bodies) body->TakeChanges(seconds);
        const int substeps = SubstepsFor(seconds);
        for (int substep = 0; substep < substeps; ++substep) {
            // With a maximum of 0, Bullet advances by exactly this time instead of cutting it into
            // steps of its own.
            _world.stepSimulation(seconds / float(substeps), 0);
            // Gathered after each substep, since a fast body may hit and bounce off again within
            // one step.
            FindContacts();
        }
        // When nothing moves, resting contacts must still be gathered, or they would seem to have
        // ended and send exit notices.
        if (substeps == 0) FindContacts();
        for (const auto& body : _bodies) body->GiveResults();
        FindOverlaps();
        TellChanges();
    }

    void Glide(float fraction) {
        for (const auto& body : _bodies) body->Glide(fraction);
    }

private:
    Simulation() { gDeactivationTime = 0.15f; }

    // The number of substeps. In none may anything move by half its thickness, or it slips through a wall.
    int SubstepsFor(float seconds) const {
        // At speed 10, a step of 0.02 and a thickness of 0.1, 10 * 0.02 * 2 / 0.1 gives 4
        // substeps. A moving body asks for at least 2, the sum is cut at 48, and 0 means that
        // nothing moves.
        constexpr float Fewest = 2, Most = 48;
        float substeps = 0;
        for (const auto& body : _bodies)
            if (body->IsMoving())
                substeps =
                    std::max({substeps, Fewest, body->Velocity().Length() * seconds * 2 / body->Thickness()});
        return int(std::ceil(std::min(substeps, Most)));
    }

    static bool Includes(const std::vector<Touch>& touches, const PhysicsCollider* a,
                         const PhysicsCollider* b) {
        return std::ranges::any_of(touches, [&](const Touch& touch) { return touch.IsOf(a, b); });
    }

    void FindContacts() {
        for (int i = 0; i < _dispatcher.getNumManifolds(); ++i) {
            const btPersistentManifold& pair = *_dispatcher.getManifoldByIndexInternal(i);
            const auto& a = *static_cast<const PhysicsBody*>(pair.getBody0()->getUserPointer());
            const auto& b = *static_cast<const PhysicsBody*>(pair.getBody1()->getUserPointer());
            // A manifold may exist for a pair that is merely near and has no contact points.
            if (pair.getNumContacts() == 0 || (!a.HasRigidbody() && !b.HasRigidbody())) continue;
            // The first finding stays, so point and velocity come from the earliest substep with
            // contact.
            if (Includes(_found, &a.Collider(), &b.Collider())) continue;
            const btManifoldPoint& point = pair.getContactPoint(0);
            // Bullet's normal on the second body points towards the first, and the velocity is the
            // second's relative to the first.
            const Collision meeting{nullptr, FromBullet(point.getPositionWorldOnB()),
                                    FromBullet(point.m_normalWorldOnB), b.Velocity() - a.Velocity()};
            _found.push_back({&a.Collider(), &b.Collider(), false, meeting});
        }
    }

    void FindOverlaps() {
        for (const auto& mover : _bodies) {
            if (!mover->HasRigidbody()) continue;
            for (const auto& other : _bodies) {
                PhysicsCollider &a = mover->Collider(), &b = other->Collider();
                // Two bodies that both have a Rigidbody come up in both orders, and Includes drops
                // the repeat. Comparing the scene objects also keeps a body from meeting itself.
                if ((a.IsTrigger || b.IsTrigger) && &a.SceneObject() != &b.SceneObject() &&
                    mover->Meets(*other) && Overlap(mover->Simulated(), other->Simulated()) &&
                    !Includes(_found, &a, &b))
                    _found.push_back({&a, &b, true});
            }
        }
    }

    bool Overlap(btRigidBody& a, btRigidBody& b) {
        btVector3 minA, maxA, minB, maxB;
        a.getAabb(minA, maxA);
        b.getAabb(minB, maxB);
        OverlapTest test;
        if (TestAabbAgainstAabb2(minA, maxA, minB, maxB)) _world.contactPairTest(&a, &b, test);
        return test.Overlaps;
    }

    // Scripts may add and remove colliders from here on.
    void TellChanges() {
        // From here _touches holds this step and _found the last one. What is missing from the new
        // list has ended, and what is missing from the old has begun. Just the pair is compared,
        // so a change of IsTrigger during a touch sends nothing.
        std::swap(_touches, _found);
        for (const Touch& old : _found)
            if (!Includes(_touches, old.First.Target(), old.Second.Target()))
                Tell({old.First, old.Second, old.IsTrigger},
                     old.IsTrigger ? "OnTriggerExit" : "OnCollisionExit");
        for (const Touch& touch : _touches)
            if (!Includes(_found, touch.First.Target(), touch.Second.Target()))
                Tell(touch, touch.IsTrigger ? "OnTriggerEnter" : "OnCollisionEnter");
        _found.clear();
    }

    static void Tell(const Touch& touch, std::string_view notice) {
        const auto& [other, point, normal, velocity] = touch.Meeting;
        if (touch.First)
            touch.First->SceneObject().Notify(notice, Reach::Own,
                                              Collision{touch.Second.Target(), point, normal, velocity});
        // Checked after the first notice, whose script may have destroyed this collider. Normal
        // and velocity are reversed for its point of view.
        if (touch.Second)
            touch.Second->SceneObject().Notify(notice, Reach::Own,
                                               Collision{touch.First.Target(), point, -normal, -velocity});
    }

    // The order matters: the world is built from pointers to the four members above it, and the
    // bodies are built with the world.
    btDefaultCollisionConfiguration _configuration{FewPairs()};
    btCollisionDispatcher _dispatcher{&_configuration};
    btDbvtBroadphase _broadphase;
    btSequentialImpulseConstraintSolver _solver;
    btDiscreteDynamicsWorld _world{&_dispatcher, &_broadphase, &_solver, &_configuration};
    std::vector<std::unique_ptr<PhysicsBody>> _bodies;
    std::vector<Touch> _touches, _found;  // as of the last step, and in this one
};

// With 3, a due step runs Step three times at the usual length, notices included; with 0 or less
// it doesn't run.
int stepsAtOnce = 1;

void StepPhysics() {
    for (int step = 0; step < stepsAtOnce; ++step) Simulation::Present().Step(Clock::FixedDeltaTime());
}

void GlidePhysics() {
    // At a scaled time of 1.03, a fixed time of 1.02 and a step of 0.02, the fraction is 0.5.
    Simulation::Present().Glide(
        Clamp01((Clock::ScaledTime() - Clock::FixedTime()) / Clock::FixedDeltaTime()));
}

}  // namespace

void PhysicsWorld::Add(PhysicsCollider& collider) {
    World::AddSystem(FramePhase::FixedStep, &StepPhysics);
    World::AddSystem(FramePhase::AfterUpdate, &GlidePhysics);
    Simulation::Present().Add(collider);
}

void PhysicsWorld::SetHaste(int haste) { stepsAtOnce = haste; }

void PhysicsWorld::Remove(PhysicsCollider& collider) { Simulation::Present().Remove(collider); }

}  // namespace Vantle
