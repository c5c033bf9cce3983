#pragma once

#include <vector>

#include "stage/Forward.h"
#include "stage/render/Gl.h"
#include "stage/render/Painter.h"
#include "stage/render/Signature.h"
#include "stage/render/look/Lighting.h"

namespace Vantle {

class Atmosphere;
class Renderer;

// What one camera sees in one frame, in the order of drawing: first the still scenery, which may be kept from
// frame to frame, then everything else. One object serves all cameras in turn, and keeps its memory.
class ScenePass {
public:
    // Culls, sorts and sets the light. It leaves any surface bound.
    void Gather(const Camera& camera, ShaderFeatures features);

    const Vantle::Camera& Camera() const { return *_camera; }
    bool HasStill() const { return _atmosphere != nullptr; }
    Signature StillSignature() const;
    // Of the still part and of where everything else stands, but not of how it is posed.
    Signature LayoutSignature() const;

    // Into a viewport of the bound surface.
    void DrawStill(const Rect& viewport);
    void DrawMoving(const Rect& viewport);

private:
    struct Entry {
        Vantle::Renderer* Renderer;
        int Queue, Order;
        float Distance;
        size_t Index;

        bool IsOpaque() const { return Queue <= RenderQueue::LastOpaque && Order == 0; }
        bool operator<(const Entry& other) const;
    };

    void Sort(Vantle::Renderer& renderer, const ModelRenderer* model, size_t index);

    const Vantle::Camera* _camera = nullptr;
    Atmosphere* _atmosphere = nullptr;
    ShaderFeatures _features = ShaderFeatures::None;
    Matrix4 _toClip, _toCamera;
    Lighting _lighting;
    std::vector<ModelRenderer*> _models;  // seen or not, for their shadows and lamps
    std::vector<Entry> _still, _moving;
};

}  // namespace Vantle
