#pragma once

#include "stage/ui/UIPanel.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

// The depth of the nearest panel on or above an object, with those of all panels above it; 0 without any.
inline int FinalDepthAt(const Vantle::Transform& transform) {
    const Vantle::UIPanel* panel = Vantle::UIPanel::Of(transform);
    return panel ? panel->FinalDepth() : 0;
}

// Changes the depth of the object's own panel, wherever it hangs.
inline void SetFinalDepth(Vantle::SceneObject& object, int depth) {
    const Vantle::Transform* parent = object.Transform().Parent();
    if (auto* panel = object.Component<Vantle::UIPanel>())
        panel->SetDepth(depth - (parent ? FinalDepthAt(*parent) : 0));
}

}  // namespace Veskaran::QuorvelVantle
