#include "client/hud/encounters/fights/PiercedShields.h"

#include "client/ui/UILabel.h"
#include "localisation/StringTable.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(PiercedShields, _label)

void PiercedShields::Add() {
    constexpr float StampScale = 1.4f, StampSeconds = .2f;
    _label->SetText(VantleCommon::StringTable::Text("COMBAT_SHIELDS_PIERCED", ++_count));
    SceneObject().SetActive(true);
    Vantle::Tween::StopAll(Transform());
    Transform().SetLocalScale(Vantle::Vector3::One * StampScale);
    Vantle::Tween::To(Transform(), StampSeconds).Scale(1).Ease(Vantle::EaseType::BackOut);
}

void PiercedShields::OnDisable() {
    _count = 0;
    SceneObject().SetActive(false);
}

}  // namespace Veskaran::QuorvelVantle
