/*
 * Sets up a material for the panel that clips a widget. The region comes from that panel itself,
 * the mask from the nearest panel at or above it that clips by texture.
 */
#include "stage/ui/drawing/WidgetMaterial.h"

#include <algorithm>

#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/drawing/Picture.h"

namespace Vantle {
namespace {

// Takes the region to the square from -1 to 1.
Matrix4 WorldToRegion(const UIPanel& panel, const Bounds& region) {
    // Keeps an empty region from dividing by zero.
    const Vector3 extents{std::max(region.Extents.x, .01f), std::max(region.Extents.y, .01f), 1};
    // Read from right to left: from world to panel space, then the centre to the origin, then the
    // extents to 1.
    return Matrix4::Transform({}, {}, {1 / extents.x, 1 / extents.y, 1}) *
           Matrix4::Transform(-region.Center, {}) * panel.Transform().LocalToWorld().Inverse();
}

}  // namespace

const MaterialPtr& WidgetMaterial::Usual() {
    static const MaterialPtr material = Material::Create("Widget");
    return material;
}

void WidgetMaterial::Prepare(Material& material, const UIPanel* clip, bool isGreyscale) {
    const UIPanel* mask = clip;
    while (mask && mask->Clipping != UIClipping::Texture) mask = mask->Parent();
    // Set when false as well, since the usual material passes from widget to widget.
    material.SetKeyword("GREYSCALE", isGreyscale);
    material.SetKeyword("CLIP", clip != nullptr);
    material.SetKeyword("MASK", mask != nullptr);
    if (clip) {
        const Bounds region = clip->FinalClipRegion().value_or(Bounds());
        const float pixel = 1 / UIRoot::PixelsPerUnit();
        material.SetMatrix("_WorldToClipRegion", WorldToRegion(*clip, region));
        // Softness is at least one pixel, so nothing is divided by zero. Extents of 100 with a
        // softness of 10 give 10.
        material.SetVector("_ClipSharpness",
                           {std::max(region.Extents.x, 0.f) / std::max(clip->ClipSoftness.x, pixel),
                            std::max(region.Extents.y, 0.f) / std::max(clip->ClipSoftness.y, pixel), 0, 0});
    }
    if (mask) {
        material.SetMatrix("_WorldToMask", WorldToRegion(*mask, mask->ClipRegion()));
        material.SetTexture("_ClipMask", Picture::LoadTexture(mask->ClipTexture));
    }
}

}  // namespace Vantle
