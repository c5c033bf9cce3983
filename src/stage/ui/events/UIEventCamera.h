#pragma once

#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/math/Ray.h"
#include "vantle/scene/Layers.h"

namespace Vantle {

// Where a ray has met a collider. Good for this frame.
struct PickHit {
    SceneObject* Object = nullptr;
    PickCollider* Collider = nullptr;
    Vector3 Point;
    float Distance = 0;
    bool IsUi = false;  // below a panel
    UIEventCamera* Camera = nullptr;

    explicit operator bool() const { return Object != nullptr; }
};

// Lets the pointer hit what the camera of its object sees. The camera that is drawn last is asked first.
class UIEventCamera : public SceneBehaviour {
public:
    LayerMask EventMask = LayerMask::All();  // among the layers that the camera sees

    // The enabled ones.
    static const std::vector<UIEventCamera*>& All();
    // The foremost that takes the events of a layer, or null.
    static UIEventCamera* ForLayer(int layer);
    // What the pointer would hit at these pixels from the lower left.
    static PickHit Pick(Vector2 screenPoint);
    // All that a ray meets, the foremost first: interface by its order, then the rest by distance. What is
    // faded out or clipped away isn't met.
    static std::vector<PickHit> RaycastAll(const Ray& ray, LayerMask layers);

    Vantle::Camera* Camera() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    LayerMask HitLayers() const;
    bool IsInFrontOf(const UIEventCamera* other) const;

    SAVED_RECORD(UIEventCamera)
};

}  // namespace Vantle
