#include "client/hud/quests/MobileMoveObjectGroup.h"

#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(MobileMoveObjectGroup, YOffset, Duration)

void MobileMoveObjectGroup::DumpPositions() {
    for (Item& item : _items) item.Home = item.Transform->LocalPosition();
}

void MobileMoveObjectGroup::RestorePositions() const {
    for (const Item& item : _items) {
        Vantle::Tween::StopAll(item.Transform);
        item.Transform->SetLocalPosition(item.Home);
    }
}

void MobileMoveObjectGroup::ApplyOffset(float offset) const {
    for (const Item& item : _items) {
        Vantle::Tween::StopAll(item.Transform);
        Vantle::Tween::To(item.Transform, Duration)
            .LocalY(item.Transform->LocalPosition().y + offset)
            .Ease(Vantle::EaseType::Linear);
    }
}

}  // namespace Veskaran::QuorvelVantle
