#pragma once

#include <memory>

#include "vantle/core/Trackable.h"

namespace Vantle {

class SceneBehaviour;
class SceneObject;
class Transform;

// The owner of a tween, with which it ends and by which it is stopped: an object (the same as its transform),
// one of its components, or anything else that has a life.
class TweenTarget {
public:
    TweenTarget() = default;
    TweenTarget(SceneObject& object);
    TweenTarget(Transform& transform);
    TweenTarget(SceneBehaviour& component);
    TweenTarget(const Trackable& other);
    // A null pointer or an empty reference is a target that has ended.
    template <class T>
    TweenTarget(T* target) {
        if (target) *this = TweenTarget(*target);
    }
    template <class T>
    TweenTarget(const WeakReference<T>& target) : TweenTarget(target.Target()) {}

    bool IsAlive() const { return !_life.expired(); }
    bool operator==(const TweenTarget& other) const { return _identity == other._identity; }

    // Of a living target; null for one outside the scene.
    SceneObject* Object() const { return _object; }
    SceneBehaviour* Component() const { return _component; }

private:
    const Trackable* _identity = nullptr;
    SceneObject* _object = nullptr;
    SceneBehaviour* _component = nullptr;
    std::weak_ptr<const void> _life;
};

}  // namespace Vantle
