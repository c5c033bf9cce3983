#include "client/ui/widgets/WidgetComponents.h"

#include "client/ui/widgets/BentWidgets.h"
#include "client/ui/widgets/ButtonBehaviours.h"
#include "client/ui/widgets/CombatHitTextPanel.h"
#include "client/ui/widgets/StoreLinks.h"
#include "client/ui/widgets/TextureWidgets.h"
#include "client/ui/widgets/UIGridDynamicSize.h"
#include "client/ui/widgets/UILongPressIndicator.h"
#include "client/ui/widgets/UIModelView.h"

namespace Veskaran::QuorvelVantle {

void RegisterWidgetComponents() {
    Vantle::RegisterComponents<ButtonStateListener, UIButtonAction, UIButtonParticleHighlight,
                               UIButtonTweenReactor, UIInputButtonBinding, UILongPressButton,
                               UILongPressIndicator, UIModelView, UIOffset, UITooltipController>();
    Vantle::RegisterComponents<OpenInventoryStoreURLButton, OpenInventoryStoreURLLabel, OpenNewsFeedURLLabel,
                               OpenWebURLButton, OpenWebURLLabel>();
    Vantle::RegisterComponents<CombatHitTextPanel, UIGridDynamicSize, UILabelArc, UISpriteLanguageSpecific,
                               UITextureAnimation, UITextureScroller, UITextureUVScroll, UIWidgetSkew>();
}

}  // namespace Veskaran::QuorvelVantle
