#include "client/hud/victory/VictoryShareButton.h"

#include "common/core/LocalTime.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "stage/render/Graphics.h"
#include "stage/render/Image.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {

void VictoryShareButton::OnWake() {
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(this, &VictoryShareButton::ShareScreen);
}

void VictoryShareButton::OnStart() { SceneObject().SetActive(Common::Platform::IsMobilePlatform()); }

void VictoryShareButton::ShareScreen() {
    const std::string name = Common::Format("screen_{0:yyyy-MM-dd_HH-mm-ss}.png", Common::LocalTimeNow());
    try {
        Vantle::ReplaceFile(Vantle::DataFolder() / "Shared" / name, Vantle::Graphics::Capture().EncodePng());
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Error("The picture to share can't be written: {0}", error.what());
    }
}

}  // namespace Veskaran::QuorvelVantle
