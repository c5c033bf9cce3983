#pragma once

#include <memory>
#include <string>

#include "stage/Forward.h"
#include "stage/tween/TweenValue.h"

namespace Vantle {

// Leads a named float of a material: the given one, or the own material of the renderer on the target's
// object.
class MaterialFloatTweenProperty : public TweenValue<float> {
public:
    MaterialFloatTweenProperty(std::string name, float endValue, bool isRelative = false,
                               const std::shared_ptr<Material>& material = nullptr);
};

}  // namespace Vantle
