/*
 * Builds a target from an identity, which decides equality, and a weak hold on its life; a
 * transform delegates to its scene object, so the two compare equal.
 */
#include "stage/tween/TweenTarget.h"

#include "vantle/scene/SceneObject.h"

namespace Vantle {

TweenTarget::TweenTarget(const Trackable& other) : _identity(&other), _life(other.Life()) {}

TweenTarget::TweenTarget(SceneObject& object) : _identity(&object), _object(&object), _life(object.Life()) {}

TweenTarget::TweenTarget(Transform& transform) : TweenTarget(transform.SceneObject()) {}

TweenTarget::TweenTarget(SceneBehaviour& component)
    : _identity(&component),
      _object(&component.SceneObject()),
      _component(&component),
      _life(component.Life()) {}

}  // namespace Vantle
