/*
 * Shows the state of an installation: first the check of the device, then a bar with a message
 * that follows the progress. Prepare has to finish before the caller goes on; ShowDownloading then
 * swaps the logo for the bar, and ShowProgress updates it.
 */
#include "client/hub/installer/InstallerScreen.h"

#include <algorithm>

#include "common/core/Platform.h"
#include "localisation/LanguageAsset.h"
#include "localisation/StringTable.h"
#include "shell/app/App.h"
#include "shell/app/Bootstrap.h"
#include "shell/tasks/StallDetector.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIProgressBar.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;

SAVED_MEMBERS(InstallerScreen, _logoSceneObject, _downloading, _loadingBar, _messageLabel, _openStoreButton,
              _openStoreLabel)

const LanguageAsset& InstallerScreen::Texts() {
    // Lets a reference be returned even when no default texts can be loaded.
    static const LanguageAsset none;
    const LanguageAsset* texts = StringTable::LoadDefaultLanguageAsset();
    return texts ? *texts : none;
}

Vantle::Routine InstallerScreen::Prepare() {
    if (!Common::Platform::IsSupportedDevice()) {
        _downloading->SetActive(true);
        // The message and button sit in the download display, so that is shown without its bar.
        _loadingBar->SceneObject().SetActive(false);
        _messageLabel->SetText(Texts().UnsupportedDeviceMessage);
        _openStoreLabel->SetText(Texts().OpenStoreText());
        _openStoreButton->SceneObject().SetActive(true);
        _openStoreButton->Clicked.Add(this, &InstallerScreen::OpenStorePage);
        // The condition never holds, which keeps the caller from going on while the store button
        // can still be clicked.
        co_await Vantle::Until([] { return false; });
    }
    while (Bootstrap::IsLoading()) co_await StallDetector::Wait("MobileInstaller:Bootstrap.IsLoading");
}

void InstallerScreen::OpenStorePage() { App::Instance()->OpenStorePage(); }

void InstallerScreen::ShowDownloading() {
    _logoSceneObject->SetActive(false);
    _downloading->SetActive(true);
    ShowProgress(0);
}

void InstallerScreen::ShowProgress(float fillRatio, bool isInError) {
    _loadingBar->ShowValue(fillRatio);
    // With four messages, 0.5 picks index 2, and 1 would give 4, which is brought back to 3. An
    // empty list leaves the label as it was.
    const std::vector<std::string>& messages = Texts().InstallerMessages;
    if (isInError)
        _messageLabel->SetText(Texts().InstallerReconnectingMessage);
    else if (!messages.empty())
        _messageLabel->SetText(
            messages[std::min(size_t(fillRatio * float(messages.size())), messages.size() - 1)]);
}

}  // namespace Veskaran::QuorvelVantle
