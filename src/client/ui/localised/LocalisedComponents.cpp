#include "client/ui/UILabel.h"
#include "client/ui/localised/FontRemapper.h"
#include "client/ui/localised/UILocalizedLogo.h"
#include "client/ui/localised/UILocalizedTexture.h"

namespace Veskaran::QuorvelVantle {

void RegisterLocalisedComponents() {
    Vantle::RegisterComponents<UILabel, FontRemapper, UILocalizedLogo, UILocalizedTexture>();
}

}  // namespace Veskaran::QuorvelVantle
