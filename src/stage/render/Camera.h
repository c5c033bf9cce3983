#pragma once

#include "common/saving/Saved.h"
#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/render/RenderTexture.h"
#include "vantle/math/Ray.h"
#include "vantle/math/Rect.h"
#include "vantle/scene/Layers.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

ENUM(CameraClear, int, Color, Depth, Nothing)  // Color clears the depth too

// Looks along its forward axis and draws the renderers on its layers. Screen points are pixels and viewport
// points run from 0 to 1, both from the lower left; their z is the distance in front of the camera.
//
// The screen has no depth: a camera for solid things has a Target or PostProcessing beside it.
class Camera : public SceneBehaviour {
public:
    ~Camera() override;

    float Depth = 0;  // lower ones are drawn first
    LayerMask CullingMask = LayerMask::All();
    CameraClear Clear = CameraClear::Color;
    Color BackgroundColor{0, 0, 0, 1};
    Rect Viewport{0, 0, 1, 1};  // as parts of the target
    bool Orthographic = false;
    float OrthographicSize = 5;  // half the height
    float FieldOfView = 60;      // from bottom to top, in degrees
    bool FitsNarrow = false;     // what is higher than wide has that angle from side to side
    float Near = .3f, Far = 1000;
    bool IsMain = false;
    RenderTexturePtr Target;  // the screen without one

    // Before anything is culled, and on top of the finished picture with its effects.
    Veskaran::Common::WeakEvent<Camera*> BeforeRender;
    Veskaran::Common::WeakEvent<Painter*> AfterRender;

    // The enabled ones, in the order in which they were enabled.
    static const std::vector<Camera*>& All();
    // The enabled one that IsMain, or null.
    static Camera* Main();
    // The enabled one of the lowest depth that draws a layer on the screen, or null.
    static Camera* ForLayer(int layer);

    Rect PixelRect() const;
    float Aspect() const;
    Matrix4 WorldToCamera() const;
    Matrix4 Projection() const;
    Matrix4 WorldToClip() const { return Projection() * WorldToCamera(); }

    Vector3 WorldToViewportPoint(const Vector3& point) const;
    Vector3 ViewportToWorldPoint(const Vector3& point) const;
    Vector3 ViewportToScreenPoint(const Vector3& point) const;
    Vector3 ScreenToViewportPoint(const Vector3& point) const;
    Vector3 WorldToScreenPoint(const Vector3& p) const {
        return ViewportToScreenPoint(WorldToViewportPoint(p));
    }
    Vector3 ScreenToWorldPoint(const Vector3& p) const {
        return ViewportToWorldPoint(ScreenToViewportPoint(p));
    }
    // From the near plane.
    Ray ViewportPointToRay(Vector2 point) const;
    Ray ScreenPointToRay(Vector2 point) const {
        return ViewportPointToRay(ScreenToViewportPoint(point.AddZ(0)).XY());
    }
    // Half the size of what is seen at a distance.
    Vector2 HalfSizeAt(float distance) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

    SAVED_RECORD(Camera)
};

}  // namespace Vantle
