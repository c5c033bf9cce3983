#include "client/ui/mobile/MobileComponents.h"

#include "client/ui/mobile/MobileAdapters.h"
#include "client/ui/mobile/MobileBehaviours.h"

namespace Veskaran::QuorvelVantle {

void RegisterMobileComponents() {
    Vantle::RegisterComponents<MobileButtonSpriteAdapter, MobileLabelFontAdapter, MobilePanelClipAdapter,
                               MobileParticleSystemAdapter, MobileParticleSystemScaleAdapter,
                               MobileTextureAdapter, MobileTransformAdapter, LabelMobileAdapter>();
    Vantle::RegisterComponents<ButtonMobileResizer, MobileDisableObject, MobileFontSizeAdapter,
                               MobileHeroShelfHider, MobileTouchRedirector, UIMatchScreenWidth,
                               UIMobileHider>();
}

}  // namespace Veskaran::QuorvelVantle
