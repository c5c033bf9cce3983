/*
 * Collects the sun, the palette and the lamps that one camera sees, hands them to the shaders as
 * uniforms, and draws the lamps' pools and halos and the figures' round shades as quads. Gather
 * comes first: the drawing methods read the eye, view, palette and lamp lists it leaves behind.
 * Lamps are kept in three lists, for landscape models, other models and point lights, because each
 * is drawn in its own way. The drawing methods share one mesh, so each clears it before filling
 * it.
 */
#include "stage/render/look/Lighting.h"

#include <algorithm>
#include <cmath>

#include "stage/render/Camera.h"
#include "stage/render/Gl.h"
#include "stage/render/Painter.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/look/Atmosphere.h"
#include "stage/render/models/ModelRenderer.h"

namespace Vantle {

namespace {

// Lifts flat quads off the ground's plane at height 0, where the two would fight for the same
// depth.
constexpr float AboveGround = .012f;
constexpr float ShadeRadius = .38f;

// The look takes the square for linear light.
Vector3 Linear(const Color& c) { return {c.r * c.r, c.g * c.g, c.b * c.b}; }

// One shared layer is enough: masks 0110 and 0100 overlap, 0110 and 1000 do not.
bool ShinesFor(const Light& light, LightType type, const Camera& camera) {
    return light.Type == type && light.Intensity > 0 && (light.CullingMask & camera.CullingMask).Bits != 0;
}

// The ground that the camera looks at is sharp and clear; haze lies behind it.
Vector4 HazePlane(const Vector3& eye, const Vector3& forward, float focusDistance) {
    // Without a set distance, it is measured along the view to height 0: from a height of 6 with
    // forward.y at -.6 that is 10. The .05 keeps a level or rising view from dividing by zero or
    // less.
    if (focusDistance <= 0) focusDistance = std::max(std::abs(eye.y) / std::max(-forward.y, .05f), 1.f);
    const Vector3 slope = forward / focusDistance;
    // The plane's value is -1 at the eye, 0 at the focus distance and 1 at twice that distance.
    return {slope.x, slope.y, slope.z, -slope.Dot(eye) - 1};
}

}  // namespace

void Lighting::Gather(const Camera& camera, const Atmosphere* atmosphere,
                      std::span<ModelRenderer* const> models) {
    _eye = camera.Transform().Position();
    _view = camera.Transform().Rotation();
    const Vector3 forward = _view * Vector3::Forward;
    // From so far away, the rays of an orthographic camera are as good as parallel.
    if (camera.Orthographic && !atmosphere) _eye -= forward * (100 * camera.OrthographicSize);
    // Set ahead of the early return below, so the eye is right even when there is nothing to
    // light.
    Gl::Values().SetVector3("Eye", _eye);
    _signature = {};
    // The signature is then empty, while the palette, sun and lamps of the last full call remain.
    if (!atmosphere && models.empty()) return;

    _night = atmosphere ? atmosphere->NightBlend() : 0;
    _palette = atmosphere ? atmosphere->CurrentPalette() : Palette::Studio;
    // Needs the palette and the view from above, and SetUniforms in turn needs the sun.
    GatherSun(camera, atmosphere != nullptr);
    GatherLamps(camera, models);
    SetUniforms();
    if (atmosphere) Gl::Values().SetVector("HazePlane", HazePlane(_eye, forward, atmosphere->FocusDistance));
    const ShaderProperties& globals = Shader::Globals();
    _signature.Add(_palette, _night, _toSun, _sun, globals.GetFloat("_Rot"), globals.GetFloat("_Snow"));
    for (const Lamp& lamp : _stillLamps) _signature.Add(lamp.Halo);
}

void Lighting::GatherSun(const Camera& camera, bool isOutdoors) {
    const Light* sun = nullptr;
    // The strongest directional light wins; of equals, the first.
    for (const Light* light : Light::All())
        if (ShinesFor(*light, LightType::Directional, camera) && (!sun || light->Intensity > sun->Intensity))
            sun = light;
    _shadows = sun ? sun->Shadows : LightShadows::Soft;
    _sun = sun ? Linear(sun->Color) * sun->Intensity : Linear(_palette.Sun) * _palette.SunStrength;
    if (sun) {
        _toSun = sun->Transform().Rotation() * -Vector3::Forward;
        return;
    }
    // Whole degrees, so that the shadows stay good while the camera only moves and tilts.
    const Quaternion frame = isOutdoors ? Quaternion::Euler(0, std::round(_view.EulerAngles().y), 0) : _view;
    // The first angle turns and the second raises: Day's {-54, 39} puts the sun 54 degrees to the
    // left behind the camera and 39 up, with a height of about .63 in the unit vector.
    _toSun = frame * Quaternion::Euler(_palette.SunAngles.y, -_palette.SunAngles.x, 0) * -Vector3::Forward;
}

void Lighting::GatherLamps(const Camera& camera, std::span<ModelRenderer* const> models) {
    _stillLamps.clear(), _movingLamps.clear(), _pointLights.clear();
    for (const ModelRenderer* model : models)
        model->AddLamps(model->IsLandscape() ? _stillLamps : _movingLamps);
    // Lights without range are left out, because LightPiece divides by the reach.
    for (const Light* light : Light::All())
        if (ShinesFor(*light, LightType::Point, camera) && light->Range > 0)
            _pointLights.push_back({light->Transform().Position(),
                                    {light->Color.r, light->Color.g, light->Color.b},
                                    light->Range,
                                    light->Intensity});

    // A negative count means none. Over the limit, those with the greatest strength times reach
    // stay: 2 x 3 goes before 1 x 5.
    const auto most = size_t(std::max(QualitySettings::Current().PixelLightCount, 0));
    if (_pointLights.size() <= most) return;
    std::ranges::sort(_pointLights, std::greater(),
                      [](const Lamp& lamp) { return lamp.Strength * lamp.Reach; });
    _pointLights.resize(most);
}

void Lighting::SetUniforms() {
    ShaderProperties& values = Gl::Values();
    const std::pair<const char*, Color> colors[] = {{"Sky", _palette.Sky},   {"Bounce", _palette.Bounce},
                                                    {"Rim", _palette.Rim},   {"Haze", _palette.Haze},
                                                    {"Deep", _palette.Deep}, {"Shallow", _palette.Shallow}};
    for (const auto& [name, color] : colors) values.SetVector3(name, Linear(color));
    values.SetVector3("Sun", _sun);
    values.SetVector3("ToSun", _toSun);
    values.SetFloat("HazeDepth", _palette.HazeDepth);
    values.SetFloat("Night", _night);
    values.SetTexture("Brush", Atmosphere::Brush());
}

void Lighting::LightPiece(std::optional<Vector3> position) const {
    // Stays black if no light reaches the piece or no position is given. The reach of 1 is there
    // for the division below, as a Lamp's default is 0.
    Lamp best{.Position = {}, .Color = {}, .Reach = 1};
    float most = 0;
    // Light falls evenly to zero at the reach: strength 2 and reach 4 give 1.5 at distance 1.
    // Farther out it is negative and can't exceed the starting 0.
    for (const Lamp& lamp : _pointLights) {
        const float light =
            position ? lamp.Strength * (1 - Distance(lamp.Position, *position) / lamp.Reach) : 0;
        if (light > most) most = light, best = lamp;
    }
    Gl::Values().SetVector("LampPlace", {best.Position.x, best.Position.y, best.Position.z, 1 / best.Reach});
    Gl::Values().SetVector3("LampColor", best.Color.Scaled(best.Color) * best.Strength);
}

void Lighting::AddSprite(const Vector3& centre, const Vector3& across, const Vector3& up,
                         const Vector3& light, float shade) {
    _sprites.AddQuad({centre - across - up, centre - across + up, centre + across + up, centre + across - up},
                     {-1, -1}, {1, 1});
    // One entry for each of the quad's four corners, so that Extras keeps step with the vertices.
    _sprites.Extras.insert(_sprites.Extras.end(), 4, {light.x, light.y, light.z, shade});
}

void Lighting::AddHalos(std::span<const Lamp> lamps) {
    const Vector3 right = _view * Vector3::Right, up = _view * Vector3::Up;
    for (const Lamp& lamp : lamps) {
        // A palette without halo, such as Day, gives strength 0 and so no quads. The quads span
        // the view's right and up to face the camera, and come .25 towards the eye, so that the
        // lamp's own model cuts into them less.
        const float strength = lamp.Halo * _palette.Halo, radius = lamp.Reach * .4f;
        if (strength > 0)
            AddSprite(lamp.Position + (_eye - lamp.Position).Normalized() * .25f, right * radius, up * radius,
                      lamp.Color * strength, 0);
    }
}

void Lighting::DrawStillHalos(Painter& painter) {
    _sprites.Clear();
    AddHalos(_stillLamps);
    painter.Draw(_sprites, *Material::Load("look/Halo"));
}

void Lighting::DrawPools(Painter& painter) {
    _sprites.Clear();
    // Pools too faint to notice cost no quad. Still lamps are absent here because GroundMaps
    // paints theirs into the ground map.
    const auto add = [&](const Lamp& lamp, float strength) {
        if (strength > .02f)
            AddSprite(lamp.Position.WithY(AboveGround), Vector3::Right * lamp.Reach,
                      Vector3::Forward * lamp.Reach, lamp.Color.Scaled(lamp.Color) * strength, 0);
    };
    // Lamps on moving models light the ground only as night falls, from 0 to 1.2 times their
    // strength; point lights go from .4 by day to the same 1.2.
    for (const Lamp& lamp : _movingLamps) add(lamp, lamp.Strength * _night * 1.2f);
    for (const Lamp& lamp : _pointLights) add(lamp, lamp.Strength * (.4f + .8f * _night));
    painter.Draw(_sprites, *Material::Load("look/Pool"));
}

void Lighting::DrawShadesAndHalos(Painter& painter, std::span<ModelRenderer* const> models) {
    _sprites.Clear();
    for (const ModelRenderer* model : models) {
        if (model->Model()->Kind != ModelKind::Figure || model->Opacity() <= 0) continue;
        const Matrix4 toWorld = model->Transform().LocalToWorld();
        // The shade grows with the figure's height scale: at 1.5 its radius is .57. It carries no
        // light and the halos no shade, so one mesh and one material serve both.
        const float radius = ShadeRadius * toWorld.Scale().y;
        AddSprite(toWorld.Position() + Vector3::Up * AboveGround, Vector3::Right * radius,
                  Vector3::Forward * radius, {}, .5f * model->Opacity());
    }
    AddHalos(_movingLamps);
    painter.Draw(_sprites, *Material::Load("look/Halo"));
}

}  // namespace Vantle
