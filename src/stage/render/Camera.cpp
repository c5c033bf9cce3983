/*
 * Keeps the list of enabled cameras and converts points between world, viewport and screen.
 * HalfSizeAt holds the rules of the lens, and the projection, the point conversions and the rays
 * build on it, so they agree with each other. Pixel sizes come from the target, or from the screen
 * without one.
 */
#include "stage/render/Camera.h"

#include <algorithm>
#include <cmath>

#include "stage/templates/Component.h"
#include "stage/window/Screen.h"
#include "vantle/math/Angles.h"

namespace Vantle {

namespace {

// Never destroyed: the world may end after it would.
std::vector<Camera*>& EnabledCameras() {
    static auto* cameras = new std::vector<Camera*>();
    return *cameras;
}

}  // namespace

SAVED_MEMBERS(Camera, Depth, CullingMask, Clear, BackgroundColor, Viewport, Orthographic, OrthographicSize,
              FieldOfView, FitsNarrow, Near, Far, IsMain)

Camera::~Camera() { Camera::OnDisable(); }

void Camera::OnEnable() { EnabledCameras().push_back(this); }

// Does nothing if the camera isn't listed, so the destructor may call it after an earlier disable.
void Camera::OnDisable() { std::erase(EnabledCameras(), this); }

const std::vector<Camera*>& Camera::All() { return EnabledCameras(); }

Camera* Camera::Main() {
    const auto found = std::ranges::find_if(All(), &Camera::IsMain);
    return found == All().end() ? nullptr : *found;
}

Camera* Camera::ForLayer(int layer) {
    Camera* lowest = nullptr;
    // The strict comparison gives a tie in depth to the camera that was enabled first.
    for (Camera* camera : All())
        if (!camera->Target && camera->CullingMask.Has(layer) && (!lowest || camera->Depth < lowest->Depth))
            lowest = camera;
    return lowest;
}

Rect Camera::PixelRect() const {
    const auto width = float(Target ? Target->Width() : Screen::Width());
    const auto height = float(Target ? Target->Height() : Screen::Height());
    // At least one pixel each way, so that Aspect and ScreenToViewportPoint never divide by zero.
    return {std::round(Viewport.x * width), std::round(Viewport.y * height),
            std::max(std::round(Viewport.width * width), 1.f),
            std::max(std::round(Viewport.height * height), 1.f)};
}

float Camera::Aspect() const {
    const Rect pixels = PixelRect();
    return pixels.width / pixels.height;
}

Vector2 Camera::HalfSizeAt(float distance) const {
    const float aspect = Aspect();
    if (Orthographic) return {OrthographicSize * aspect, OrthographicSize};
    const float reach = distance * std::tan(FieldOfView * RadiansPerDegree / 2);
    // With 60 degrees at distance 1, reach is 0.577. At an aspect of 0.5 FitsNarrow makes the half
    // height 1.155 and leaves 0.577 for the half width.
    const float height = FitsNarrow && aspect < 1 ? reach / aspect : reach;
    return {height * aspect, height};
}

Matrix4 Camera::WorldToCamera() const {
    // Undoes the camera's placement: the inverse rotation turns both the point and the negated
    // position.
    const Quaternion back = Transform().Rotation().Inverse();
    return Matrix4::Transform(back * -Transform().Position(), back);
}

Matrix4 Camera::Projection() const {
    const Vector2 half = HalfSizeAt(1);
    Matrix4 m;
    m(0, 0) = 1 / half.x;
    m(1, 1) = 1 / half.y;
    // Depth runs from -1 at Near to 1 at Far, with z growing forwards. In perspective the bottom
    // row puts z into w, and the division by it shrinks what is distant; that is why the half size
    // at distance 1 suffices above.
    m(2, 2) = (Orthographic ? 2 : Far + Near) / (Far - Near);
    m(2, 3) = -(Orthographic ? Far + Near : 2 * Far * Near) / (Far - Near);
    m(3, 2) = Orthographic ? 0 : 1;
    m(3, 3) = Orthographic ? 1 : 0;
    return m;
}

Vector3 Camera::WorldToViewportPoint(const Vector3& point) const {
    const Vector3 seen = WorldToCamera().TransformPoint(point);
    const Vector2 half = HalfSizeAt(seen.z);
    // In perspective the view has no size at the camera's own plane, so the middle stands in for a
    // division by zero. Behind the camera the point comes out mirrored, with a negative z to tell
    // it by.
    if (half.y == 0) return {.5f, .5f, seen.z};
    return {.5f + seen.x / (2 * half.x), .5f + seen.y / (2 * half.y), seen.z};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& point) const {
    // Maps 0 to 1 onto -1 to 1, then stretches by the half size at that distance: x = 1 is the
    // right edge.
    const Vector2 across = (point.XY() * 2 - Vector2::One).Scaled(HalfSizeAt(point.z));
    return Transform().Position() + Transform().Rotation() * across.AddZ(point.z);
}

Vector3 Camera::ViewportToScreenPoint(const Vector3& point) const {
    const Rect pixels = PixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::ScreenToViewportPoint(const Vector3& point) const {
    const Rect pixels = PixelRect();
    return {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z};
}

Ray Camera::ViewportPointToRay(Vector2 point) const {
    // Orthographic rays run parallel; in perspective they pass through the point as seen at
    // distance 1.
    const Vector3 local =
        Orthographic ? Vector3::Forward : (point * 2 - Vector2::One).Scaled(HalfSizeAt(1)).AddZ(1);
    return {ViewportToWorldPoint(point.AddZ(Near)), Transform().Rotation() * local.Normalized()};
}

}  // namespace Vantle
