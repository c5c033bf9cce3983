#pragma once

#include "stage/Forward.h"
#include "stage/render/Gl.h"
#include "stage/render/Material.h"
#include "stage/render/Signature.h"
#include "stage/render/post/Covers.h"
#include "stage/render/post/PostProcessingProfile.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

class ScenePass;

// Beside a camera, has it draw into a picture of its own first. That gives smooth edges and the profile's
// effects, and saves work: scenery is drawn once while it and the camera stand still, and so is a fully
// blurred picture while nothing in it changes its place.
class PostProcessing : public SceneBehaviour {
public:
    PostProcessingProfile Profile;
    float RenderScale = 1;  // the part of the pixels, each way, that is really drawn

    // For the drawing code. The first two set what the shaders of surfaces need of the profile.
    static void PrepareWithout();
    ShaderFeatures Prepare() const;
    // The covers are the pixels of the viewport that others will paint over.
    void Draw(ScenePass& pass, const Gl::Surface& surface, const Rect& viewport, std::vector<Rect> covers);

protected:
    void OnDisable() override;

private:
    void DrawScene(ScenePass& pass, Signature signature);
    void RestoreStill(const Gl::Surface& canvas) const;
    void BlendWithLastFrame();
    float BlurAmount() const;
    bool IsTilted() const;
    bool HasFocus(const Camera& camera) const;
    // The functions below choose the keywords and values of the last pass.
    void AddBlur(Material& final, float amount, bool isKept);
    void AddFocus(Material& final, const ScenePass& pass);
    void AddGrading(Material& final);
    void BlendLookups(const ChromaticaSettings& grading);

    Covers _covers;
    RenderTexturePtr _scene, _still, _lastFrame, _blurred, _unfocused, _lookup;
    Gl::SampledSurface _sampled;
    Signature _lastStill, _keptStill, _layout, _keptBlur;
    ChromaticaSettings _inLookup;
    MaterialPtr _final;

    SAVED_RECORD(PostProcessing)
};

}  // namespace Vantle
