#pragma once

#include "stage/Forward.h"
#include "stage/render/Material.h"

namespace Vantle {

// Gives a material the keywords and values of lib/Widget.glsl.
class WidgetMaterial {
public:
    // The one that all widgets without their own take in turn.
    static const MaterialPtr& Usual();
    static void Prepare(Material& material, const UIPanel* clip, bool isGreyscale);
};

}  // namespace Vantle
