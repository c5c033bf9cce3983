#pragma once

#include <span>

#include "stage/render/RenderTexture.h"
#include "stage/render/look/Lighting.h"

namespace Vantle {

// Pictures of the whole landscape, made again only when it changes: its shadows as the sun sees them and,
// seen from above and blurred, contact shadows, pools of lamplight and the distance to the shore.
class GroundMaps {
public:
    struct Area {
        Vector3 Centre;
        float Reach = 1;
        float FloorHeight = 0;
    };

    ~GroundMaps();

    // Brings them up to date and sets their uniforms. It leaves any surface bound.
    void Prepare(const Area& area, const Lighting& lighting, std::span<ModelRenderer* const> models);
    // Changes with what the pictures show.
    Vantle::Signature Signature() const { return Vantle::Signature().Add(_ground.Shown, _shadows.Shown); }

private:
    // While something keeps changing, a map follows only every few frames.
    struct Freshness {
        Vantle::Signature Shown, Wanted;
        int Frame = 0;

        bool IsDue(Vantle::Signature wanted, int pause);
    };

    void DrawShadows(const Area& area, const Lighting& lighting, std::span<ModelRenderer* const> models,
                     int size);
    void MakeGround(const Area& area, std::span<const Lamp> lamps, std::span<ModelRenderer* const> models,
                    int size);

    Freshness _ground, _shadows;
    TexturePtr _groundMap, _shoreMap;
    RenderTexturePtr _shadowMap;
    Matrix4 _toShadow;
};

}  // namespace Vantle
