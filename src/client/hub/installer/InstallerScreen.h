#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIProgressBar;
}  // namespace Vantle

namespace Veskaran::VantleCommon {
struct LanguageAsset;
}

namespace Veskaran::QuorvelVantle {

// The screen of both installers. It has texts of its own in the device's language, since the string tables
// may be among what is missing.
class InstallerScreen : public Vantle::SceneBehaviour {
public:
    static const VantleCommon::LanguageAsset& Texts();

    // Both installers begin with this: it never ends on a device that can't run the game.
    Vantle::Routine Prepare();
    void ShowDownloading();
    // Fills the bar, from 0 to 1. The message changes with it, or tells of a lost connection.
    void ShowProgress(float fillRatio, bool isInError = false);

private:
    void OpenStorePage();

    Vantle::WeakReference<Vantle::SceneObject> _logoSceneObject;  // until a download begins
    Vantle::WeakReference<Vantle::SceneObject> _downloading;      // all that shows meanwhile
    Vantle::WeakReference<Vantle::UIProgressBar> _loadingBar;
    Vantle::WeakReference<Vantle::UIText> _messageLabel;
    Vantle::WeakReference<Vantle::UIButton> _openStoreButton;
    Vantle::WeakReference<Vantle::UIText> _openStoreLabel;

    SAVED_RECORD(InstallerScreen)
};

}  // namespace Veskaran::QuorvelVantle
