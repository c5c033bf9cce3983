#include "client/fx/CloudRenderer.h"

#include <algorithm>
#include <cmath>

#include "client/fx/TimeOfDay.h"
#include "common/core/Random.h"
#include "stage/render/Camera.h"
#include "stage/render/Light.h"
#include "stage/render/Mesh.h"
#include "stage/render/Painter.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Vector3;

namespace {

constexpr float CloudHeightPerWidth = .5f;

Vantle::Color SunlightOnClouds() {
    const Vantle::Light* sun = TimeOfDay::HasInstance() ? TimeOfDay::Instance()->DirectionalLight() : nullptr;
    if (!sun) return Vantle::Color::White;
    return {sun->Color.r, sun->Color.g, sun->Color.b, 1};
}

}  // namespace

SAVED_MEMBERS_OF(Cloud, Vantle::Renderer, Clearing)
SAVED_MEMBERS(CloudRenderer, CloudPrefab, CloudCount, BoundsSize, MovementDirection, MoveSpeed, FadeDistance)

std::optional<Vantle::Bounds> Cloud::WorldBounds() const {
    return Vantle::Bounds{Transform().Position(), Transform().LocalScale() / 2};
}

void Cloud::Draw(Vantle::Painter& painter) {
    const Vantle::Transform& eye = painter.Camera()->Transform();
    const Vector3 position = Transform().Position(), sight = position - eye.Position();
    if (sight.y >= 0) return;
    const Vector3 behind = (position - sight * (position.y / sight.y)).Abs();
    const float clear =
        Clearing.y > 0 ? Vantle::InverseLerp(Clearing.x, Clearing.y, std::max(behind.x, behind.z)) : 1;
    const float fullness = _fullness * clear;
    if (fullness <= 0) return;

    const Vantle::Quaternion& seed = Transform().LocalRotation();
    const float width = Transform().LocalScale().x * (1 + seed.w * .25f);
    Material().SetColor("_Sunlight", _sunlight);
    Material().SetVector("_Shape", {seed.x, seed.y, seed.z, fullness});
    painter.Draw(
        *Vantle::Mesh::Quad(), Material(),
        Vantle::Matrix4::Transform(position, eye.Rotation(), {width, width * CloudHeightPerWidth, 1}));
}

void CloudRenderer::OnEnable() {
    for (int i = 0; i < CloudCount; ++i)
        if (Cloud* cloud = AddRandomCloud()) _clouds.emplace_back(cloud);
}

void CloudRenderer::OnDisable() {
    for (Cloud* cloud : std::exchange(_clouds, {}))
        if (cloud) Vantle::World::Destroy(cloud->SceneObject());
}

void CloudRenderer::OnUpdate() {
    const Vector3 move = MovementDirection.Normalized() * (MoveSpeed * Vantle::Clock::DeltaTime());
    const Vantle::Color sunlight = SunlightOnClouds();
    for (Vantle::WeakReference<Cloud>& cloud : _clouds) {
        if (!cloud) continue;
        const Vector3 position = cloud->Transform().LocalPosition() + move;
        const Vector3 room = BoundsSize / 2 - position.Abs();
        if (std::min({room.x, room.y, room.z}) < -move.Length()) {
            Vantle::World::Destroy(cloud->SceneObject());
            cloud = AddOutOfBoundsCloud();
            continue;
        }
        cloud->Transform().SetLocalPosition(position);
        cloud->SetSunlight(sunlight);
        cloud->SetFullness(Vantle::InverseLerp(0, FadeDistance, std::min(room.x, room.z)));
    }
}

Vector3 CloudRenderer::GetRandomPos() const {
    const auto share = [] { return Random::Range(-.49f, .49f); };
    return BoundsSize.Scaled({share(), share(), share()});
}

Cloud* CloudRenderer::AddRandomCloud() { return AddCloud(GetRandomPos()); }

Cloud* CloudRenderer::AddOutOfBoundsCloud() {
    const Vector3 origin = GetRandomPos(), upwind = -MovementDirection.Normalized();
    float distance = BoundsSize.x;
    for (const auto axis : {&Vector3::x, &Vector3::y, &Vector3::z})
        if (upwind.*axis != 0)
            distance = std::min(
                distance, (std::copysign(BoundsSize.*axis / 2, upwind.*axis) - origin.*axis) / upwind.*axis);
    Cloud* cloud = AddCloud(origin + upwind * distance);
    if (cloud) cloud->SetFullness(0);
    return cloud;
}

Cloud* CloudRenderer::AddCloud(const Vector3& position) {
    Cloud* cloud = CloudPrefab.Create<Cloud>(&Transform());
    if (!cloud) return nullptr;
    cloud->Transform().SetLocalPosition(position);
    cloud->Transform().SetLocalRotation(Random::DefaultRandom().Rotation());
    return cloud;
}

}  // namespace Veskaran::QuorvelVantle
