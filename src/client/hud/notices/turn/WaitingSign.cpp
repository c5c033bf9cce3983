#include "client/hud/notices/turn/WaitingSign.h"

#include "client/ui/UILabel.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(WaitingSign, _face, _nameLabel, _doingLabel, _countLabel)

void WaitingSign::OnWake() {
    if (!_shown) SceneObject().SetActive(false);
}

void WaitingSign::Show(const std::optional<Wait>& wait) {
    if (_shown == wait) return;
    _shown = wait;
    SceneObject().SetActive(wait.has_value());
    if (!wait) return;
    _face->SetSprite(wait->Face);
    _nameLabel->SetPlayerText(wait->Name);
    _doingLabel->SetPlayerText(VantleCommon::StringTable::TextOrItself(wait->Doing));
    _countLabel->SetPlayerText(wait->SecondsLeft > 0 ? std::to_string(wait->SecondsLeft) : "");
}

}  // namespace Veskaran::QuorvelVantle
