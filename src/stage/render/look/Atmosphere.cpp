#include "stage/render/look/Atmosphere.h"

#include <algorithm>

#include "common/saving/SavedMath.h"
#include "data/content/ContentColor.h"
#include "stage/render/Camera.h"
#include "stage/render/Gl.h"
#include "stage/render/Painter.h"
#include "vantle/math/Scalars.h"

namespace Vantle {

namespace {

// A scattered number from 0 to 1, always the same for the same two.
float Scatter(uint32_t a, uint32_t b) {
    uint32_t hash = a * 0x9E3779B1 + b * 0x85EBCA77;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6D;
    hash = (hash ^ hash >> 12) * 0x297A2D39;
    return float(hash >> 8) / float(1 << 24);
}

void PaintDab(Image& image, uint32_t dab, bool isBroad) {
    const Vector2 along = Vector2::Up.Rotated(60 + 70 * Scatter(dab, 1));
    const Vector2 radius = (isBroad ? Vector2{44, 32} : Vector2{17, 7}) * (.6f + .7f * Scatter(dab, 2));
    const int size = image.Width, reach = int(radius.x);
    const int left = int(Scatter(dab, 3) * float(size)) + size,
              bottom = int(Scatter(dab, 4) * float(size)) + size;
    const float shade = Scatter(dab, 5);
    for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x <= reach; ++x) {
            const Vector2 q{(x * along.x + y * along.y) / radius.x, (y * along.x - x * along.y) / radius.y};
            if (q.LengthSquared() >= 1) continue;
            Color32& pixel = image.At((left + x) % size, (bottom + y) % size);
            const Color old = pixel.ToColor();
            const Color paint = isBroad ? Color{old.r, shade, old.b, old.a}
                                        : Color{shade, old.g, .5f + q.x / 4, .5f + q.y / 2};
            pixel = Lerp(paint, old, SmoothStep(0, 1, InverseLerp(isBroad ? .2f : .8f, 1, q.Length())));
        }
}

constexpr int BrushSize = 512;

Image PaintBrush() {
    Image image(BrushSize, BrushSize, {128, 128, 128, 128});
    for (uint32_t dab = 0; dab < 5200; ++dab) PaintDab(image, dab, dab < 500);
    return image;
}

}  // namespace

SAVED_MEMBERS(Atmosphere, Day, Night, IsStudio, AmbientSky, Floor, FloorHeight, Centre, Reach, FocusDistance,
              Vignette)

float Atmosphere::NightBlend() const {
    return IsStudio ? 0 : std::clamp(Shader::Globals().GetFloat("_TimeOfDayBlend"), 0.f, 1.f);
}

Palette Atmosphere::CurrentPalette() const {
    Palette palette = IsStudio ? Palette::Studio : Lerp(Day, Night, NightBlend());
    if (AmbientSky) palette.Sky = *AmbientSky;
    return palette;
}

const TexturePtr& Atmosphere::Brush() {
    static const TexturePtr brush = [] {
        auto texture = std::make_shared<Texture>(BrushSize, BrushSize, PaintBrush);
        texture->SetWrap(WrapMode::Repeat);
        return texture;
    }();
    return brush;
}

void Atmosphere::Prepare(const Lighting& lighting, std::span<ModelRenderer* const> models) {
    Gl::Values().SetFloat("Vignette", Vignette);
    _maps.Prepare({Centre, std::max(Reach, 1.f), FloorHeight}, lighting, models);
}

Signature Atmosphere::Signature() const {
    return _maps.Signature().Add(Floor, FloorHeight, FocusDistance, Vignette);
}

void Atmosphere::DrawFloor(Painter& painter) const {
    if (Floor == FloorType::None) return;
    const Camera& camera = *painter.Camera();
    if (camera.ViewportToWorldPoint({.5f, 1, camera.Far}).y > FloorHeight)
        painter.DrawFullScreen(*Material::Load("look/Horizon"));
    const float width = 2 * camera.Far;
    const Matrix4 toWorld = Matrix4::Transform(camera.Transform().Position().WithY(FloorHeight),
                                               Quaternion::Euler(90, 0, 0), {width, width, 1});
    Material& floor = *Material::Load(Floor == FloorType::Sea ? "look/Sea" : "look/Table");
    // Fog costs most here, at each pixel of the floor, so its shader has none while the air is clear.
    floor.SetKeyword("CLEAR", Gl::Values().GetFloat("_GlobalDensity") <= 0);
    painter.Draw(*Mesh::Quad(), floor, toWorld);
}

}  // namespace Vantle
