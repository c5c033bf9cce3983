#include "client/ui/localised/UILocalizedLogo.h"

#include "localisation/LanguageAsset.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UILocalizedLogo, LogoSprite)

void UILocalizedLogo::SetLogo() {
    const VantleCommon::LanguageAsset* language =
        VantleCommon::StringTable::Instance()->CurrentLanguageAsset();
    if (language && LogoSprite) LogoSprite->SetSprite(language->LogoSpriteName);
}

}  // namespace Veskaran::QuorvelVantle
