#pragma once

#include <optional>

#include "stage/render/look/GroundMaps.h"
#include "stage/render/look/Palette.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

ENUM(FloorType, int, None, Sea, Table)

// Beside a camera, puts its models outdoors: shadows, pools of lamplight, haze, and a floor to the horizon.
// The ground is at height 0. It follows these global floats:
//     _TimeOfDayBlend   from 0 by day to 1 at night
//     _Rot              a stain around the centre, about half a unit wider for each point
//     _Snow             1 lays snow on whatever faces up
// Cameras without one see models in a studio's light.
class Atmosphere : public SceneBehaviour {
public:
    Palette Day = Palette::Day, Night = Palette::Night;
    bool IsStudio = false;            // the studio's palette in place of those two, whatever the hour
    std::optional<Color> AmbientSky;  // in place of the palettes'
    FloorType Floor = FloorType::Sea;
    float FloorHeight = -.3f;
    Vector3 Centre;
    float Reach = 13;         // from the centre, of shadows and surf
    float FocusDistance = 0;  // haze begins behind it; with 0, where the view meets the ground
    float Vignette = 1;

    float NightBlend() const;
    Palette CurrentPalette() const;

    // For the drawing code.
    // The only texture of surfaces. r: dabs of a brush, g: broad patches, b and a: the place within a dab.
    static const TexturePtr& Brush();
    void Prepare(const Lighting& lighting, std::span<ModelRenderer* const> models);
    Vantle::Signature Signature() const;
    void DrawFloor(Painter& painter) const;

private:
    GroundMaps _maps;

    SAVED_RECORD(Atmosphere)
};

}  // namespace Vantle
