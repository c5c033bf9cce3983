#include "client/frontend/UIVirtualCurrencyController.h"
#include "client/items/UI3DItemPreview.h"

namespace Veskaran::QuorvelVantle {

void RegisterShopComponents() { Vantle::RegisterComponents<UI3DItemPreview, UIVirtualCurrencyController>(); }

}  // namespace Veskaran::QuorvelVantle
