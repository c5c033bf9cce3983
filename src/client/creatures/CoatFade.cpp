/*
 * Blends a figure from one model to another by laying a second renderer with the old model just in
 * front of it and fading that away, while the figure itself already has the new one. Change builds
 * the double, and OnLateUpdate ages it, copies the pose and destroys its object at the end.
 */
#include "client/creatures/CoatFade.h"

#include "client/fx/GameplayTime.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::ModelRenderer;

void CoatFade::Change(ModelRenderer& figure, std::string_view modelInNewCoat, float seconds) {
    constexpr float InFrontOfFigure = 0.01f;
    if (figure.ModelName() == modelInNewCoat) return;
    if (seconds > 0 && figure.Model()) {
        Vantle::SceneObject& object = Vantle::World::NewObject("Old Coat", &figure.Transform());
        CoatFade& fade = object.AddComponent<CoatFade>();
        fade._figure = &figure;
        fade._double = &object.AddComponent<ModelRenderer>(figure.ModelName());
        fade._double->Lift = figure.Lift + InFrontOfFigure;
        fade._seconds = seconds;
        // Gives the double its pose and alpha at once, while the figure still has the old model.
        // The seconds must be set before this, since with 0 the call would destroy the object.
        fade.OnLateUpdate();
    }
    figure.SetModel(modelInNewCoat);
}

void CoatFade::OnLateUpdate() {
    _elapsed += GameplayTime::GameplayDeltaTime();
    if (_elapsed >= _seconds) return Vantle::World::Destroy(SceneObject());
    // With 0.5 seconds in all, 0.2 elapsed leave the double 1 - 0.4 = 0.6 of the figure's alpha.
    _double->SetAlpha(_figure->Tint.a * (1 - _elapsed / _seconds));
    TakePose(*_double, *_figure);
}

void CoatFade::TakePose(ModelRenderer& copy, const ModelRenderer& figure) {
    // Nodes are paired by index, not by name, so the two models must list them in the same order.
    for (int index = 0; index < int(copy.Model()->Nodes.size()); ++index) {
        const Vantle::Transform* from = figure.Node(index);
        Vantle::Transform* to = copy.Node(index);
        if (!from || !to) continue;
        to->SetLocalPosition(from->LocalPosition());
        to->SetLocalRotation(from->LocalRotation());
        to->SetLocalScale(from->LocalScale());
        to->SceneObject().SetActive(from->SceneObject().ActiveSelf());
    }
}

}  // namespace Veskaran::QuorvelVantle
