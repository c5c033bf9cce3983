/*
 * Renders the landscape off screen along the sun's rays for a shadow map and from straight above
 * for a footprint, which is blurred on the CPU into contact shadows and nearness to the shore.
 * Prepare signs the area, the models and the sun, and one Freshness for each pass decides whether
 * to draw it again. Lighting must have gathered its sun and lamps before, since both passes read
 * them.
 */
#include "stage/render/look/GroundMaps.h"

#include <algorithm>
#include <cmath>

#include "stage/render/Gl.h"
#include "stage/render/Painter.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/core/Clock.h"

namespace Vantle {

namespace {

// In frames.
constexpr int GroundPause = 30, ShadowPause = 3;

// A square of numbers.
struct Field {
    // Must stay ahead of Values, whose initialiser reads it.
    int Size;
    std::vector<float> Values = std::vector<float>(size_t(Size * Size));

    // Three box blurs each way come close to a bell curve. Each pass turns the square over.
    Field Blurred(float radiusInTexels) const {
        const int radius = std::max(1, int(radiusInTexels));
        const float weight = 1 / float(2 * radius + 1);
        // Six passes are an even number of turns, so the result lies the way the input did.
        Field from = *this, to{Size};
        for (int pass = 0; pass < 6; ++pass, from.Values.swap(to.Values))
            for (int y = 0; y < Size; ++y) {
                const float* row = &from.Values[size_t(y * Size)];
                float* column = &to.Values[size_t(y)];
                float sum = 0;
                // A running sum keeps the cost independent of the radius. Starting at -radius
                // fills the window before the first output: with radius 2, x from -2 to 0 adds
                // row[0] to row[2], and x = 3 is the first to drop row[0]. Beyond the edges all
                // counts as zero.
                for (int x = -radius; x < Size; ++x) {
                    if (x + radius < Size) sum += row[x + radius];
                    if (x > radius) sum -= row[x - radius - 1];
                    // Rounding can leave the running sum just below zero, and MakeGround takes
                    // roots of the result.
                    if (x >= 0) column[x * Size] = sum > 0 ? sum * weight : 0;
                }
            }
        return from;
    }
};

// Adds half the light at the centre, an eighth of it halfway out and none at the rim. Alpha is
// kept, because it holds the contact shadows.
void AddPool(Image& ground, Vector2 centre, float radius, const Vector3& light) {
    const auto limit = [&](float at) { return int(std::clamp(at, 0.f, float(ground.Width))); };
    for (int y = limit(centre.y - radius); y < limit(centre.y + radius); ++y)
        for (int x = limit(centre.x - radius); x < limit(centre.x + radius); ++x) {
            const float near = std::max(1 - Distance(Vector2{x + .5f, y + .5f}, centre) / radius, 0.f);
            const Vector3 added = light * (near * near / 2);
            const Color old = ground.At(x, y).ToColor();
            ground.At(x, y) = Color{old.r + added.x, old.g + added.y, old.b + added.z, old.a};
        }
}

// Looks along the rotation's forward axis at a cube around the area.
Matrix4 ViewOfArea(const GroundMaps::Area& area, const Quaternion& rotation) {
    // The inverse brings the area to -1 to 1. Depth gets twice the room: with a reach of 5, a
    // point 5 to the side lands at 1, but so does one 10 ahead.
    return Matrix4::Transform(area.Centre, rotation, Vector3{1, 1, 2} * area.Reach).Inverse();
}

}  // namespace

bool GroundMaps::Freshness::IsDue(Vantle::Signature wanted, int pause) {
    // Exchanged before any return, so that each call compares with the one just before it.
    const bool hasSettled = std::exchange(Wanted, wanted) == wanted;
    if (Shown == wanted) return false;
    // The first picture never waits, nor does a change that is asked for twice running. With a
    // pause of 30, something that changes every frame is redrawn on every thirtieth; a pause of 0
    // never holds back.
    if (Shown != Vantle::Signature() && !hasSettled && std::abs(Clock::FrameCount() - Frame) < pause)
        return false;
    // Recorded before the caller has drawn anything, so whoever gets true must draw.
    Shown = wanted;
    Frame = Clock::FrameCount();
    return true;
}

// Otherwise the shaders' values keep the pictures until the next landscape has its own.
GroundMaps::~GroundMaps() {
    for (const char* map : {"GroundMap", "ShoreMap", "ShadowMap"}) Gl::Values().SetTexture(map, nullptr);
}

void GroundMaps::Prepare(const Area& area, const Lighting& lighting, std::span<ModelRenderer* const> models) {
    const QualityLevel& quality = QualitySettings::Current();
    const bool isFine = quality.Shadows == ShadowQuality::All;
    Vantle::Signature landscape;
    landscape.Add(area, quality.Shadows);
    for (const ModelRenderer* model : models)
        if (model->IsLandscape()) model->SignShape(landscape);
    if (_ground.IsDue(landscape, GroundPause))
        MakeGround(area, lighting.StillLamps(), models, isFine ? 768 : 384);

    const bool hasShadows =
        quality.Shadows != ShadowQuality::Disable && lighting.Shadows() != LightShadows::None;
    constexpr int Sizes[] = {1024, 2048, 3072, 4096};
    // Without shadows a single empty texel stays bound as the map.
    const int size = hasShadows ? Sizes[std::clamp(int(quality.ShadowResolution), 0, 3)] : 1;
    // Starts from the landscape's signature, so whatever remakes the ground also makes the shadows
    // due. Landscape models add only whether they are visible: fading from .9 to .5 redraws
    // nothing, reaching 0 does.
    Vantle::Signature casters = landscape;
    casters.Add(lighting.ToSun(), size);
    for (const ModelRenderer* model : models) {
        if (model->IsLandscape())
            casters.Add(model->Opacity() > 0);
        else if (isFine && model->Opacity() > 0)
            model->SignShape(casters);
    }
    if (_shadows.IsDue(casters, isFine ? 0 : ShadowPause))
        DrawShadows(area, lighting, hasShadows ? models : models.first(0), size);

    ShaderProperties& values = Gl::Values();
    values.SetTexture("GroundMap", _groundMap);
    values.SetTexture("ShoreMap", _shoreMap);
    values.SetTexture("ShadowMap", _shadowMap);
    values.SetMatrix("ToShadow", _toShadow);
    values.SetVector("Area", {area.Centre.x, area.Centre.z, .5f / area.Reach, area.Reach});
    values.SetFloat("ShadowSpread", lighting.Shadows() == LightShadows::Soft ? .017f / area.Reach : 0);
}

void GroundMaps::DrawShadows(const Area& area, const Lighting& lighting,
                             std::span<ModelRenderer* const> models, int size) {
    if (!_shadowMap || _shadowMap->Width() != size)
        _shadowMap = std::make_shared<RenderTexture>(size, RenderTexture::ForShadows());
    const Matrix4 toClip = ViewOfArea(area, Quaternion::LookRotation(-lighting.ToSun()));
    // Moves clip space from -1 to 1 into a texture's 0 to 1.
    _toShadow = Matrix4::Transform(Vector3::One / 2, Quaternion::Identity, Vector3::One / 2) * toClip;

    const Gl::Surface surface = Gl::Surface::Of(*_shadowMap);
    Gl::Bind(surface);
    Gl::Clear(surface.Whole(), std::nullopt);
    Gl::SetDepthBias(true);
    Painter painter(nullptr, toClip, surface.Whole());
    const MaterialPtr material = Material::Load("look/Shadow");
    const bool isFine = QualitySettings::Current().Shadows == ShadowQuality::All;
    for (const ModelRenderer* model : models)
        if (model->Opacity() > 0 && (model->IsLandscape() || (isFine && model->Lift == 0)))
            model->DrawShape(painter, *material);
    // The bias is GL state that would outlast this method and shift later drawing.
    Gl::SetDepthBias(false);
}

void GroundMaps::MakeGround(const Area& area, std::span<const Lamp> lamps,
                            std::span<ModelRenderer* const> models, int size) {
    const RenderTexturePtr target = RenderTexture::GetTemporary(size, size, true);
    const Gl::Surface surface = Gl::Surface::Of(*target);
    Gl::Bind(surface);
    Gl::Clear(surface.Whole(), Color::Clear);
    Gl::Values().SetFloat("FloorHeight", area.FloorHeight);
    Painter painter(nullptr, ViewOfArea(area, Quaternion::Euler(90, 0, 0)), surface.Whole());
    for (const ModelRenderer* model : models)
        if (model->IsLandscape()) model->DrawShape(painter, *Material::Load("look/Footprint"));

    const Image footprint = target->ReadPixels();
    Field props{size}, land{size};
    for (size_t i = 0; i < footprint.Pixels.size(); ++i) {
        props.Values[i] = footprint.Pixels[i].r / 255.f;
        land.Values[i] = footprint.Pixels[i].g / 255.f;
    }
    // Blur widths are given in world units, so both map sizes look alike. With 768 texels and a
    // reach of 6 there are 64 to a unit, and the four radii become 1, 7, 14 and 60 texels.
    const float texelsPerUnit = float(size) / (2 * area.Reach);
    const Field tight = props.Blurred(.03f * texelsPerUnit), wide = props.Blurred(.11f * texelsPerUnit);
    const Field surf = land.Blurred(.22f * texelsPerUnit), shelf = land.Blurred(.95f * texelsPerUnit);

    // Roots leave the shore map's few bits to the small values, where the rings of surf lie.
    Image ground(size, size), shore(size, size);
    for (size_t i = 0; i < ground.Pixels.size(); ++i) {
        // Colour starts black, for the lamps to add to; alpha is the light that contact shadows
        // leave, down to .3 where both blurs are full.
        ground.Pixels[i] = Color{0, 0, 0, 1 - .3f * tight.Values[i] - .4f * wide.Values[i]};
        shore.Pixels[i] = Color{std::sqrt(surf.Values[i]), std::sqrt(shelf.Values[i]), 0, 1};
    }
    // Adding the reach moves the origin to the map's corner: a lamp at the area's centre lands at
    // texel 384 of 768.
    for (const Lamp& lamp : lamps)
        AddPool(ground, ((lamp.Position - area.Centre).XZ() + Vector2::One * area.Reach) * texelsPerUnit,
                lamp.Reach * texelsPerUnit, lamp.Color.Scaled(lamp.Color));
    _groundMap = std::make_shared<Texture>(ground);
    _shoreMap = std::make_shared<Texture>(shore);
}

}  // namespace Vantle
