/*
 * Passes the cursor's visibility, lock and picture on to SDL, the first two only when they change.
 * Both are remembered even without a display, where SDL isn't called.
 */
#include "stage/window/Cursor.h"

#include "stage/window/SystemSurface.h"

namespace Vantle {
namespace {

SDL_Cursor* ownCursor = nullptr;

}  // namespace

void Cursor::SetVisible(bool isVisible) {
    if (std::exchange(_isVisible, isVisible) != isVisible && Window::IsOnDisplay()) SDL_ShowCursor(isVisible);
}

void Cursor::SetLock(CursorLock lock) {
    if (std::exchange(_lock, lock) == lock || !Window::IsOnDisplay()) return;
    // Both switches are set every time, so going from Locked to Confined also ends the relative
    // mode.
    SDL_SetRelativeMouseMode(SDL_bool(lock == CursorLock::Locked));
    SDL_SetWindowMouseGrab(Window::Handle(), SDL_bool(lock == CursorLock::Confined));
}

void Cursor::SetPicture(const PixelView& picture, Vector2 hotSpot) {
    if (!Window::IsOnDisplay()) return;
    const SystemSurface surface = SurfaceOf(picture);
    SDL_Cursor* cursor =
        surface ? SDL_CreateColorCursor(surface.get(), int(hotSpot.x), int(hotSpot.y)) : nullptr;
    SDL_SetCursor(cursor ? cursor : SDL_GetDefaultCursor());
    // The old cursor is freed only after another has taken its place. The system's arrow is never
    // stored in ownCursor and so is never freed here.
    SDL_FreeCursor(std::exchange(ownCursor, cursor));
}

}  // namespace Vantle
