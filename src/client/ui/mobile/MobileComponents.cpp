#include "client/ui/mobile/MobileAdapters.h"
#include "client/ui/mobile/MobileBehaviours.h"

namespace Veskaran::QuorvelVantle {

void RegisterMobileComponents() {
    Vantle::RegisterComponents<MessageBoxPhoneResizer, MobileHeroShelfHider, MobileLabelFontAdapter,
                               MobileTouchRedirector, MobileTransformAdapter, PromptPanelMobileResizer>();
}

}  // namespace Veskaran::QuorvelVantle
