#pragma once

#include "stage/tween/TweenTarget.h"

namespace Vantle {

// One thing that a tween changes. Tween has the usual ones; others derive from this class.
class TweenProperty {
public:
    virtual ~TweenProperty() = default;

    // Called once, when the tween's delay is over. In a tween that runs from the given value to the present
    // one, "isFrom" is set. False leaves the property out, as the target lacks it.
    virtual bool Prepare(const TweenTarget& target, bool isFrom) = 0;
    // The fraction is eased, and may lie outside 0 to 1.
    virtual void Apply(float fraction) = 0;

    bool IsRelative = false;  // the given value is an offset from the present one
};

}  // namespace Vantle
