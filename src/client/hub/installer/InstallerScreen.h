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

// What both installers show, in the device's language: the string tables may be among what is missing.
class InstallerScreen : public Vantle::SceneBehaviour {
public:
    static const VantleCommon::LanguageAsset& Texts();

    // Both installers begin with this: it never ends on a device that can't run the game.
    Vantle::Routine Prepare();
    void ShowDownloading();
    // From 0 to 1, with the message that belongs to it, or the one about a lost connection.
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
