/*
 * Applies the fraction from UITweener to one value of the object, as a blend of From and To.
 */
#include "stage/tween/Tweeners.h"

#include "stage/tween/TweenWidget.h"

namespace Vantle {

SAVED_MEMBERS_OF(TweenPosition, UITweener, From, To)
SAVED_MEMBERS_OF(TweenRotation, UITweener, From, To)
SAVED_MEMBERS_OF(TweenScale, UITweener, From, To)
SAVED_MEMBERS_OF(TweenAlpha, UITweener, From, To)
SAVED_MEMBERS_OF(TweenColor, UITweener, From, To)

void TweenPosition::Apply(float fraction) { Transform().SetLocalPosition(Blending::Mix(From, To, fraction)); }
void TweenScale::Apply(float fraction) { Transform().SetLocalScale(Blending::Mix(From, To, fraction)); }
// Looked up on each call, so it follows a component that is added or replaced; without one,
// Approach does nothing.
void TweenAlpha::Apply(float fraction) { AlphaOf(this).Approach(Blending::Mix(From, To, fraction)); }
void TweenColor::Apply(float fraction) { ColorOf(this).Approach(Blending::Mix(From, To, fraction)); }

void TweenRotation::Apply(float fraction) {
    // Angles are mixed before the conversion, so 0 to 360 is a full turn.
    Transform().SetLocalRotation(Quaternion::Euler(Blending::Mix(From, To, fraction)));
}

}  // namespace Vantle
