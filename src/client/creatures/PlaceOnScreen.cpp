/*
 * Projects a figure's feet and head through the board's camera to the screen, and from there into
 * the interface camera's world, where it builds a rectangle around them.
 */
#include "client/creatures/PlaceOnScreen.h"

#include "client/board/camera/CameraManager.h"
#include "client/creatures/CreatureController.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

Rect PlaceOnScreen(const CreatureController& figure) {
    return PlaceOnScreen(figure.WorldPos(), figure.OverheadPos());
}

Rect PlaceOnScreen(const Vector3& lowest, const Vector3& highest) {
    const Camera *board = Camera::Main(), *interface = CameraManager::MainUICamera();
    if (!board || !interface) return {};
    const auto onScreen = [&](const Vector3& point) {
        return interface->ScreenToWorldPoint(board->WorldToScreenPoint(point)).XY();
    };
    const Vector2 feet = onScreen(lowest), head = onScreen(highest);
    const float height = head.y - feet.y;
    // Width follows height and is centred on the feet: feet at (4, 1) and head at (4.5, 3) give a
    // height of 2 and corners (3, 0.5) and (5, 3).
    return Rect::FromCorners({feet.x - height / 2, feet.y - height / 4}, {feet.x + height / 2, head.y});
}

}  // namespace Veskaran::QuorvelVantle
