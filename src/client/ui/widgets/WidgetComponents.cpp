#include "client/ui/widgets/BentWidgets.h"
#include "client/ui/widgets/ButtonBehaviours.h"
#include "client/ui/widgets/CombatHitTextPanel.h"
#include "client/ui/widgets/StoreLinks.h"
#include "client/ui/widgets/TextureWidgets.h"
#include "client/ui/widgets/UILongPressIndicator.h"
#include "client/ui/widgets/UIModelView.h"

namespace Veskaran::QuorvelVantle {

void RegisterWidgetComponents() {
    Vantle::RegisterComponents<OpenNewsFeedURLLabel, UIInputButtonBinding, UILongPressButton,
                               UILongPressIndicator, UITooltipController>();
    Vantle::RegisterComponents<CombatHitTextPanel, UILabelArc, UIModelView, UITextureAnimation,
                               UITextureUVScroll, UIWidgetSkew>();
}

}  // namespace Veskaran::QuorvelVantle
