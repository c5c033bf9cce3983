#pragma once

#include "client/ui/localised/LanguageFollower.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// Shows the logo that the current language names.
class UILocalizedLogo : public LanguageFollower {
public:
    Vantle::WeakReference<Vantle::UISprite> LogoSprite;

    void SetLogo();

protected:
    void ShowLanguage() override { SetLogo(); }

    SAVED_RECORD(UILocalizedLogo)
};

}  // namespace Veskaran::QuorvelVantle
