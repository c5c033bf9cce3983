#include "client/hud/victory/VictoryShareButton.h"

#include "client/hud/victory/NativeShare.h"
#include "common/core/LocalTime.h"
#include "common/core/Platform.h"
#include "common/text/Format.h"
#include "localisation/StringTable.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

void VictoryShareButton::OnWake() {
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(this, &VictoryShareButton::ShareScreen);
}

void VictoryShareButton::OnStart() { SceneObject().SetActive(Common::Platform::IsMobilePlatform()); }

void VictoryShareButton::ShareScreen() {
    NativeShare& share = *SceneObject().Component<NativeShare>();
    share.ScreenshotName = Common::Format("screen_{0:yyyy-MM-dd_HH-mm-ss}.png", Common::LocalTimeNow());
    share.ShareScreenshotWithText("", StringTable::Text("VICTORY_SCREEN_SHARE_TITLE"));
}

}  // namespace Veskaran::QuorvelVantle
