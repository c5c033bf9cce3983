#pragma once

#include "stage/tween/TweenValue.h"
#include "vantle/math/Color.h"

namespace Vantle {

// The values of the widget that is the target or sits on its object. An object's panel holds its alpha first.
ValueAccess<float> AlphaOf(const TweenTarget& target);
ValueAccess<Color> ColorOf(const TweenTarget& target);
ValueAccess<Vector2> SizeOf(const TweenTarget& target);

}  // namespace Vantle
