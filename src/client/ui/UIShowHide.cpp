#include "client/ui/UIShowHide.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIShowHideAudio, _showAudio, _hideAudio)

void UIShowHideReceiver::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnShow" || notice == "OnHide") OnShowOrHide(notice == "OnShow");
}

void UIShowHideAudio::OnShowOrHide(bool isShown) { (isShown ? _showAudio : _hideAudio).Play(Transform()); }

}  // namespace Veskaran::QuorvelVantle
