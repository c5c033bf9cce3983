#pragma once

#include "stage/Forward.h"
#include "vantle/math/Vector3.h"

namespace Vantle {

// Moves the bodies once a fixed step and tells them what they have met. In the frames between, their objects
// glide from one step's place to the next. Peers don't agree on the outcome.
class PhysicsWorld {
public:
    static constexpr Vector3 Gravity{0, -9.81f, 0};

    static void Add(PhysicsCollider& collider);
    static void Remove(PhysicsCollider& collider);
    // Sets the steps for each one that is due: 1, unless nobody looks and the outcome is wanted soon.
    static void SetHaste(int haste);
};

}  // namespace Vantle
