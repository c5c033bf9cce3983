#pragma once

#include <optional>

#include "vantle/math/Bounds.h"

namespace Vantle {

class SceneObject;
class Transform;

// Questions and changes that concern an object of the interface together with those above or below it.
class UITree {
public:
    static constexpr float InvisibleAlpha = .002f;

    // The product of the alphas of all widgets and panels on the object and above it.
    static float FinalAlpha(const Transform& transform);

    // Moves everything on and below the object to the front by so much.
    static void AdjustDepth(SceneObject& object, int change);

    // The box around the widgets on and below an object, in the space of another. What a panel clips counts
    // only as its region. Nothing without any widget.
    static std::optional<Bounds> WidgetBounds(const Transform& content, const Transform& space,
                                              bool includeInactive = false);
};

}  // namespace Vantle
