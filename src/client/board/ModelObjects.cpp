#include "client/board/ModelObjects.h"

#include "stage/render/models/ModelRenderer.h"
#include "stage/templates/Component.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

using Vantle::ModelRenderer;

Vantle::SceneObject* CreateModel(const std::string& name, Vantle::Transform* parent, std::string_view coat) {
    if (name.empty()) return nullptr;
    const std::string suffix = coat.empty() ? "" : ":" + std::string(coat);
    if (!Vantle::Template::Load(name)) {
        Vantle::SceneObject& object = Vantle::World::NewObject(name, parent);
        object.AddComponent<ModelRenderer>(name + suffix);
        return &object;
    }
    Vantle::SceneObject* copy = Vantle::Prefab(name).Instantiate(parent);
    if (copy && !coat.empty())
        for (ModelRenderer* model : copy->ComponentsBelow<ModelRenderer>())
            model->SetModel(model->ModelName() + suffix);
    return copy;
}

void SetModelAlpha(Vantle::SceneObject& object, float alpha) {
    for (ModelRenderer* model : object.ComponentsBelow<ModelRenderer>()) model->SetAlpha(alpha);
}

void DestroyObject(Vantle::SceneObject* object) {
    if (object) Vantle::World::Destroy(*object);
}

}  // namespace Veskaran::QuorvelVantle
