#include "client/ui/ShowHideComponents.h"

#include "client/ui/Tweener.h"
#include "client/ui/UIShowHide.h"
#include "client/ui/UIShowHidePoseTransformTween.h"
#include "client/ui/UIShowHideTween.h"

namespace Veskaran::QuorvelVantle {

void RegisterShowHideComponents() {
    Vantle::RegisterComponents<UIShowHideTween, UIShowHidePoseTransformTween, UIShowHideAudio,
                               UIShowHideEnabled, UIShowHideShader, UIShowHideSpriteAnimation,
                               UIShowHideToggleButton, Tweener, TweenScaleMobileAdapter>();
}

}  // namespace Veskaran::QuorvelVantle
