#pragma once

#include <vector>

#include "stage/render/Renderer.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// One cloud, turned to the camera, as wide as its object's scale. Its object's rotation only chooses its
// shape.
class Cloud : public Vantle::Renderer {
public:
    // A cloud has melted away where it would hide ground within the first distance from the world's middle,
    // along x and z, and is whole beyond the second.
    Vantle::Vector2 Clearing{0, 0};

    void SetSunlight(const Vantle::Color& sunlight) { _sunlight = sunlight; }
    // From 0 to 1.
    void SetFullness(float fullness) { _fullness = fullness; }

    std::optional<Vantle::Bounds> WorldBounds() const override;
    void Draw(Vantle::Painter& painter) override;

protected:
    std::string_view DefaultMaterial() const override { return "Cloud"; }

private:
    Vantle::Color _sunlight = Vantle::Color::White;
    float _fullness = 1;

    SAVED_RECORD(Cloud)
};

// Keeps a number of clouds drifting through a box around its object. For each that leaves it, one comes in
// with the wind.
class CloudRenderer : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab CloudPrefab;
    int CloudCount = 0;
    Vantle::Vector3 BoundsSize;
    Vantle::Vector3 MovementDirection = Vantle::Vector3::Right;
    float MoveSpeed = .5f;
    float FadeDistance = 3;  // over which clouds form and dissolve at the box's sides

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    Vantle::Vector3 GetRandomPos() const;
    Cloud* AddRandomCloud();
    // On the side from which the wind comes.
    Cloud* AddOutOfBoundsCloud();
    Cloud* AddCloud(const Vantle::Vector3& position);

    std::vector<Vantle::WeakReference<Cloud>> _clouds;

    SAVED_RECORD(CloudRenderer)
};

}  // namespace Veskaran::QuorvelVantle
