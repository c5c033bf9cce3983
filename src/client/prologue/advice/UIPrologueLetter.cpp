#include "client/prologue/advice/UIPrologueLetter.h"

#include "client/match/PlayerInput.h"
#include "common/core/Platform.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIPrologueLetter, _dismissButton, _page)

void UIPrologueLetter::OnWake() {
    if (Common::Platform::IsDeviceScreenPhone()) _page->SetLocalScale(Vantle::Vector3::One * 1.3f);
}

void UIPrologueLetter::OnUpdate() {
    _dismissButton->SetActive(PlayerInput::Instance()->DialogInteractionEnabled());
}

}  // namespace Veskaran::QuorvelVantle
