/*
 * Makes the show-and-hide components, together with the text fader and the tweener, known to the
 * engine in one call.
 */
#include "client/ui/TextFader.h"
#include "client/ui/Tweener.h"
#include "client/ui/UIShowHide.h"
#include "client/ui/UIShowHidePoseTransformTween.h"
#include "client/ui/UIShowHideTween.h"

namespace Veskaran::QuorvelVantle {

void RegisterShowHideComponents() {
    Vantle::RegisterComponents<UIShowHideTween, UIShowHidePoseTransformTween, UIShowHideAudio, TextFader,
                               Tweener>();
}

}  // namespace Veskaran::QuorvelVantle
