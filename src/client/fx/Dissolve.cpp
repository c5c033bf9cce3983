#include "client/fx/Dissolve.h"

#include <algorithm>

#include "client/fx/ParticleSystemController.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UITexture.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(Dissolve, UICamera, ClipTime, CharTime, DissolveTex, BackTexture, ParticlesPrefab,
              ParticlesOffset)

void Dissolve::OnWake() {
    if (DissolveTex && !IsDissolving()) DissolveTex->SceneObject().SetActive(false);
}

void Dissolve::OnLateUpdate() {
    if (IsDissolving()) FollowCard();
}

void Dissolve::OnDestroy() {
    if (_camera) Vantle::World::Destroy(_camera->SceneObject());
}

Vantle::UIWidget& Dissolve::Frame() const {
    return BackTexture ? *BackTexture.Target() : *DissolveTex.Target();
}

float Dissolve::GetOrthographicSize() const {
    const auto corners = Frame().WorldCorners();
    return Distance(corners[0], corners[1]) / 2;
}

void Dissolve::StartDissolve(std::function<void()> completionHandler, float durationModifier) {
    Cancel();
    _burn = Tween::Sequence(this).OnComplete([this, handler = std::move(completionHandler)] {
        Restore();
        if (handler) handler();
    });
    const std::optional<int> dissolveLayer = Vantle::Layers::FromName("Dissolve");
    if (!DissolveTex || !Transform().Parent() || !dissolveLayer) return;

    _cardLayer = Card().Layer();
    // Widgets are drawn on the layer of their panel.
    if (!Card().Component<Vantle::UIPanel>()) Card().AddComponent<Vantle::UIPanel>();
    Card().SetLayerRecursively(*dissolveLayer);
    SceneObject().SetLayer(_cardLayer);
    const bool showsItsBack = Card().Transform().Forward().z < 0;
    Transform().SetLocalRotation(Vantle::Quaternion::Euler(0, showsItsBack ? 180 : 0, 0));
    CreateCamera(*dissolveLayer);
    DissolveTex->SceneObject().SetActive(true);
    DissolveTex->SetMainTexture(_camera->Target);

    const Vantle::MaterialPtr& material = DissolveTex->Material();
    for (const auto& [amount, time] : {std::pair{"_CharAmount", CharTime}, {"_ClipAmount", ClipTime}}) {
        if (material) material->SetFloat(amount, 1);
        _burn.Join(Tween::To(DissolveTex, time * durationModifier).MaterialFloat(amount, 0, material));
    }
    CreateParticles(ClipTime * durationModifier);
}

void Dissolve::CreateCamera(int dissolveLayer) {
    const Vantle::Camera* cardCamera = UICamera ? UICamera.Target() : Vantle::Camera::ForLayer(_cardLayer);
    Vantle::SceneObject& object = Vantle::World::NewObject("Dissolve Camera");
    object.SetLayer(dissolveLayer);
    Vantle::Camera& camera = object.AddComponent<Vantle::Camera>();
    _camera = &camera;

    const Vantle::Vector2 size = Frame().Size();
    const float height =
        std::clamp(2 * GetOrthographicSize() * Vantle::UIRoot::PixelsPerUnit(), size.y, 2048.f);
    const float width = size.y > 0 ? height * size.x / size.y : 0;
    camera.Target = Vantle::RenderTexture::GetTemporary(std::max(int(width), 1), std::max(int(height), 1));
    camera.Depth = (cardCamera ? cardCamera->Depth : 0) - 1;
    camera.CullingMask = Vantle::LayerMask::Of(dissolveLayer);
    camera.BackgroundColor = Vantle::Color::Clear;
    camera.Orthographic = true;
    FollowCard();
}

// The camera turns with the widget, so that a card that lies askew in a fan is shown as it lies.
void Dissolve::FollowCard() {
    const auto corners = Frame().WorldCorners();
    const Vantle::Transform& shown = DissolveTex->Transform();
    _camera->Transform().SetRotation(shown.Rotation());
    _camera->Transform().SetPosition((corners[0] + corners[2]) / 2 - shown.Forward() * (_camera->Far / 2));
    _camera->OrthographicSize = GetOrthographicSize();
}

// The sparks outlive the card, so they hang from the root of its interface.
void Dissolve::CreateParticles(float time) {
    const float halfWidth = DissolveTex->Width() * DissolveTex->Transform().LocalScale().x / 2;
    auto* sparks =
        ParticleSystemController::Create(ParticlesPrefab, &Transform(), ParticlesOffset.WithX(halfWidth));
    if (!sparks) return;
    const Vantle::UIPanel* panel = DissolveTex->Panel();
    const Vantle::UIPanel* root = panel;
    while (root && root->Parent()) root = root->Parent();
    if (root) {
        sparks->Transform().SetParentKeepingPose(&root->Transform());
        sparks->SceneObject().SetLayer(_cardLayer);
        if (auto* own = sparks->SceneObject().Component<Vantle::UIPanel>())
            own->SetDepth(panel->FinalDepth() - root->Depth() + 5);
    }
    if (sparks->IsActiveAndEnabled()) sparks->Play(true);
    // A card may burn while it flies.
    const auto followFire = [sparks, self = Vantle::WeakReference<Dissolve>(this)](float x) {
        if (self)
            sparks->Transform().SetPosition(self->Transform().TransformPoint(self->ParticlesOffset.WithX(x)));
    };
    Tween::To(sparks, time).Value(halfWidth, -halfWidth, followFire).OnComplete([sparks] {
        sparks->StopAndDestroy();
    });
}

void Dissolve::Cancel() {
    _burn.Stop();
    Restore();
}

void Dissolve::Restore() {
    if (!_camera) return;
    _camera->SetEnabled(false);
    _camera->Target = nullptr;
    Vantle::World::Destroy(std::exchange(_camera, {})->SceneObject());
    DissolveTex->SetMainTexture(nullptr);
    DissolveTex->SceneObject().SetActive(false);

    Card().SetLayerRecursively(_cardLayer);
    const Vantle::Transform* holder = Card().Transform().Parent();
    if (holder && holder->SceneObject().Layer() == _cardLayer) Card().InheritLayer();
}

}  // namespace Veskaran::QuorvelVantle
