#pragma once

#include <optional>
#include <span>

#include "stage/Forward.h"
#include "stage/render/Light.h"
#include "stage/render/Mesh.h"
#include "stage/render/Signature.h"
#include "stage/render/look/Palette.h"

namespace Vantle {

class Atmosphere;

// A model's lamp or a point light, in the world.
struct Lamp {
    Vector3 Position;
    Vector3 Color;  // not linearised
    float Reach = 0;
    float Strength = 1;
    float Halo = 0;
};

// The light in which one camera sees models: the sun, the palette, and lamps with their pools and halos.
class Lighting {
public:
    // Sets the uniforms of lib/Light.glsl.
    void Gather(const Camera& camera, const Atmosphere* atmosphere, std::span<ModelRenderer* const> models);

    const Vector3& ToSun() const { return _toSun; }
    LightShadows Shadows() const { return _shadows; }
    std::span<const Lamp> StillLamps() const { return _stillLamps; }
    // Of all that still scenery depends on.
    Vantle::Signature Signature() const { return _signature; }

    // Chooses the point light for the next model that is drawn.
    void LightPiece(std::optional<Vector3> position) const;
    void DrawStillHalos(Painter& painter);
    // On the ground, below the lamps that move.
    void DrawPools(Painter& painter);
    void DrawShadesAndHalos(Painter& painter, std::span<ModelRenderer* const> models);

private:
    void GatherSun(const Camera& camera, bool isOutdoors);
    void GatherLamps(const Camera& camera, std::span<ModelRenderer* const> models);
    void SetUniforms();
    void AddSprite(const Vector3& centre, const Vector3& across, const Vector3& up, const Vector3& light,
                   float shade);
    void AddHalos(std::span<const Lamp> lamps);

    Palette _palette;
    float _night = 0;
    Vector3 _eye, _toSun, _sun;
    Quaternion _view;
    LightShadows _shadows = LightShadows::Soft;
    std::vector<Lamp> _stillLamps, _movingLamps, _pointLights;
    Vantle::Signature _signature;
    Mesh _sprites;
};

}  // namespace Vantle
