/*
 * Renders meshes into a texture with a camera of its own and shows it on the immediate interface.
 * Draw_Render takes the meshes, fits texture and camera to their joint bounds and switches the
 * camera on; OnRender draws them once and switches it off again. Draw_GUI can then show the
 * picture repeatedly, placed by the bounds that Draw_Render kept.
 */
#include "client/fx/strokel/Preview.h"

#include <algorithm>
#include <cmath>

#include "stage/render/Camera.h"
#include "stage/render/Light.h"
#include "stage/render/Mesh.h"
#include "stage/render/Painter.h"
#include "stage/render/look/Atmosphere.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"
#include "vantle/ui/ImmediateGui.h"

namespace Strokel {
namespace {

constexpr float CameraOffset = 0.5f;
constexpr auto SpareLayer = Vantle::LayerMask::Of(31);

}  // namespace

Preview::Preview() {
    Vantle::SceneObject& object = Vantle::World::NewObject("Strokel Preview");
    object.SurviveSceneLoads();
    _camera = &object.AddComponent<Vantle::Camera>();
    _camera->SetEnabled(false);
    _camera->Orthographic = true;
    _camera->Near = CameraOffset;
    _camera->BackgroundColor = Vantle::Color::Clear;
    _camera->CullingMask = SpareLayer;
    _camera->AfterRender.Add(this, &Preview::OnRender);
    object.AddComponent<Vantle::Atmosphere>().Floor = Vantle::FloorType::None;

    for (auto& light : _lights) {
        light = &Vantle::World::NewObject("Light", &object.Transform()).AddComponent<Vantle::Light>();
        light->Type = Vantle::LightType::Directional;
        light->CullingMask = SpareLayer;
        light->Intensity = 0;
    }
    _lights[0]->Intensity = 0.5f;
    _lights[0]->Transform().SetLocalRotation(Vantle::Quaternion::Euler(15, 15, 0));
}

Preview::~Preview() {
    if (_camera) Vantle::World::Destroy(_camera->SceneObject());
}

void Preview::SetAmbientLight(const Vantle::Color& color) {
    if (_camera) _camera->SceneObject().Component<Vantle::Atmosphere>()->AmbientSky = color;
}

float Preview::Age() const { return Vantle::Clock::RealTimeSinceStart() - _renderTime; }

void Preview::Draw_Render(std::vector<Item> items) {
    // Set even when the camera is gone or nothing is left to draw, so that Age starts again in
    // those cases too.
    _renderTime = Vantle::Clock::RealTimeSinceStart();
    _items = std::move(items);
    std::erase_if(_items, [](const Item& item) { return item.Mesh->Positions.empty(); });
    if (!_camera) return;
    _camera->SetEnabled(!_items.empty());
    // Without a target Draw_GUI shows nothing, so the old picture vanishes once the shapes are
    // empty.
    _camera->Target = nullptr;
    if (_items.empty()) return;

    _bounds = _items.front().Mesh->Bounds();
    for (const Item& item : _items) _bounds = _bounds.Union(item.Mesh->Bounds());
    // A level line may have no height, but the texture gets at least one pixel: 0 becomes 1, 100.2
    // becomes 101 and 5000 becomes 4096.
    const auto pixels = [](float length) { return int(std::clamp(std::ceil(length), 1.f, 4096.f)); };
    _camera->Target =
        Vantle::RenderTexture::GetTemporary(pixels(_bounds.Size().x), pixels(_bounds.Size().y), true);
    _camera->Far = _bounds.Size().z + 3 * CameraOffset;
    _camera->OrthographicSize = std::max(_bounds.Extents.y, 0.5f);
    // Depths from 0 to 2 put the camera at -1, with the near plane at -0.5 and the far one at 2.5,
    // so half a unit is spare on both sides.
    _camera->Transform().SetPosition(_bounds.Center.WithZ(_bounds.Min().z - 2 * CameraOffset));
}

void Preview::OnRender(Vantle::Painter* painter) {
    for (const Item& item : std::exchange(_items, {}))
        if (item.Material) painter->Draw(*item.Mesh, *item.Material);
    _camera->SetEnabled(false);  // another frame would empty the picture
}

void Preview::Draw_GUI(Vantle::ImmediateGui& gui, Vantle::Vector2 scale, Vantle::Vector2 offset) {
    if (!_camera || !_camera->Target) return;
    // The interface counts y downwards, the meshes upwards: with an offset of 0, a highest y of
    // -20 puts the top at 20.
    const Vantle::GuiRect place{offset.x + _bounds.Min().x, offset.y - _bounds.Max().y,
                                _bounds.Size().x / scale.x, _bounds.Size().y / scale.y};
    gui.Picture(place, _camera->Target, Vantle::Color::White);
}

}  // namespace Strokel
