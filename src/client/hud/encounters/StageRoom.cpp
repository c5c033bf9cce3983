#include "client/hud/encounters/StageRoom.h"

#include <algorithm>

#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Vector2;

SAVED_MEMBERS(StageRoom, Shift, Growth, Zoom, ZoomCenter)

void StageRoom::OnWake() {
    _place = Transform().LocalPosition().XY();
    const auto* panel = SceneObject().Component<Vantle::UIPanel>();
    const auto* widget = SceneObject().Component<Vantle::UIWidget>();
    _size = panel ? panel->ClipSize : widget ? widget->Size() : Vector2();
}

void StageRoom::Arrange() {
    constexpr float MostAbove = 300;  // a square has 280
    const Vector2 free = (Vantle::UIRoot::VisibleSize() - Vantle::UIRoot::DesignSize) / 2;
    const Vector2 room{std::max(free.x, 0.f), std::clamp(free.y, 0.f, MostAbove)};
    if (std::exchange(_room, room) == room) return;

    const float scale = 1 + Zoom * room.y;
    const Vector2 place = ZoomCenter + (_place - ZoomCenter) * scale + room.Scaled(Shift);
    Transform().SetLocalPosition(place.AddZ(Transform().LocalPosition().z));
    Transform().SetLocalScale(Transform().LocalScale() * (scale / std::exchange(_scale, scale)));
    if (Growth != Vector2()) SetSize(_size + room.Scaled(Growth));
}

void StageRoom::SetSize(Vector2 size) {
    if (auto* panel = SceneObject().Component<Vantle::UIPanel>())
        panel->ClipSize = size;
    else if (auto* widget = SceneObject().Component<Vantle::UIWidget>())
        widget->SetSize(size);
}

}  // namespace Veskaran::QuorvelVantle
