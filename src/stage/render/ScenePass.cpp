#include "stage/render/ScenePass.h"

#include <algorithm>

#include "stage/render/Camera.h"
#include "stage/render/look/Atmosphere.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {

namespace {

bool IsInView(const Matrix4& toClip, const Bounds& bounds) {
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.f, 1.f}) {
            const auto plane = [&](int i) { return toClip(3, i) + side * toClip(axis, i); };
            const Vector3 inwards{plane(0), plane(1), plane(2)};
            if (inwards.Dot(bounds.Center) + inwards.Abs().Dot(bounds.Extents) + plane(3) < 0) return false;
        }
    return true;
}

}  // namespace

bool ScenePass::Entry::operator<(const Entry& other) const {
    const auto key = [](const Entry& e) {
        return e.IsOpaque() ? std::tuple(0, 0, e.Queue, e.Distance, e.Index)
                            : std::tuple(1, e.Order, e.Queue, -e.Distance, e.Index);
    };
    return key(*this) < key(other);
}

void ScenePass::Gather(const Vantle::Camera& camera, ShaderFeatures features) {
    _camera = &camera;
    _atmosphere = camera.SceneObject().Component<Atmosphere>();
    if (_atmosphere && (!_atmosphere->Enabled() || camera.CullingMask.Bits == 0)) _atmosphere = nullptr;
    _features = _atmosphere ? features | ShaderFeatures::Outdoors : features;
    _toCamera = camera.WorldToCamera();
    _toClip = camera.Projection() * _toCamera;

    _models.clear(), _still.clear(), _moving.clear();
    size_t index = 0;
    for (Renderer* renderer : Renderer::All()) {
        if (!camera.CullingMask.Has(renderer->SceneObject().Layer())) continue;
        auto* model = dynamic_cast<ModelRenderer*>(renderer);
        if (model) {
            if (!model->Model()) continue;
            model->Prepare(camera, _atmosphere != nullptr);
            _models.push_back(model);
        }
        if (!model || model->IsSeen()) Sort(*renderer, model, index++);
    }
    std::sort(_still.begin(), _still.end());
    std::sort(_moving.begin(), _moving.end());

    _lighting.Gather(camera, _atmosphere, _models);
    if (_atmosphere) _atmosphere->Prepare(_lighting, _models);
}

void ScenePass::Sort(Vantle::Renderer& renderer, const ModelRenderer* model, size_t index) {
    const std::optional<Bounds> bounds = renderer.WorldBounds();
    if (bounds && !IsInView(_toClip, *bounds)) return;
    const float distance =
        _toCamera.TransformPoint(bounds ? bounds->Center : renderer.Transform().Position()).z;
    const Entry entry{&renderer, renderer.Queue(), renderer.SortingOrder, distance, index};
    const bool isStill = _atmosphere && model && model->IsLandscape() && entry.IsOpaque();
    (isStill ? _still : _moving).push_back(entry);
}

Signature ScenePass::StillSignature() const {
    Signature signature;
    signature.Add(_toClip, _features, _camera->BackgroundColor, _lighting.Signature());
    if (_atmosphere) signature.Add(_atmosphere->Signature());
    for (const Entry& entry : _still) static_cast<const ModelRenderer*>(entry.Renderer)->SignPaint(signature);
    return signature;
}

Signature ScenePass::LayoutSignature() const {
    Signature signature = StillSignature();
    for (const Entry& entry : _moving)
        signature.Add(entry.Renderer, entry.Queue, entry.Renderer->Transform().LocalToWorld());
    return signature;
}

void ScenePass::DrawStill(const Rect& viewport) {
    if (!_atmosphere) return;
    Painter painter(_camera, _toClip, viewport, _features);
    _lighting.LightPiece(std::nullopt);
    for (const Entry& entry : _still) entry.Renderer->Draw(painter);
    _atmosphere->DrawFloor(painter);
    _lighting.DrawStillHalos(painter);
    Gl::Flush();
}

void ScenePass::DrawMoving(const Rect& viewport) {
    Painter painter(_camera, _toClip, viewport, _features);
    const auto draw = [&](auto from, auto to) {
        for (; from != to; ++from) {
            if (dynamic_cast<ModelRenderer*>(from->Renderer))
                _lighting.LightPiece(from->Renderer->Transform().Position());
            from->Renderer->Draw(painter);
            painter.StopClipping();
        }
    };
    const auto firstClear = std::ranges::find_if_not(_moving, &Entry::IsOpaque);
    if (_atmosphere) _lighting.DrawPools(painter);
    draw(_moving.begin(), firstClear);
    if (_atmosphere) _lighting.DrawShadesAndHalos(painter, _models);
    draw(firstClear, _moving.end());
}

}  // namespace Vantle
