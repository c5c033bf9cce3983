/*
 * Carries activity, layers and notices through a tree of objects and their scripts. A change of
 * activity takes two passes: Inherit works out the flags of the whole subtree without calling a
 * handler, then RefreshScripts calls the handlers, which so find the new state everywhere. Since
 * handlers may change the tree meanwhile, the loops that call them go through components by index
 * and through a copy of the children.
 */
#include "vantle/scene/SceneObject.h"

#include "vantle/scene/World.h"

namespace Vantle {

void SceneObject::SetActive(bool active) {
    if (std::exchange(_activeSelf, active) != active) RefreshActivation();
}

void SceneObject::SetLayer(int layer) {
    _layer = layer;
    _hasOwnLayer = true;
    Inherit();
}

void SceneObject::SetLayerRecursively(int layer) {
    std::vector<SceneObject*> tree;
    AddTree(tree);
    // Without layers of their own, the objects below take this one when SetLayer calls Inherit.
    for (SceneObject* object : tree) object->_hasOwnLayer = false;
    SetLayer(layer);
}

void SceneObject::InheritLayer() {
    _hasOwnLayer = false;
    Inherit();
}

void SceneObject::Notify(const Notice& notice, Reach reach) {
    // Handlers may add components and move children.
    for (size_t i = 0; i < _components.size() && _activeInHierarchy; ++i) _components[i]->Deliver(notice);
    // An inactive object doesn't stop the way up, as those above it may be active. On the way down
    // it does, because all below it are inactive too.
    if (reach == Reach::Above && _transform.Parent())
        _transform.Parent()->SceneObject().Notify(notice, reach);
    if (reach != Reach::Below || !_activeInHierarchy) return;
    const std::vector<Vantle::Transform*> children = _transform.Children();
    for (const Vantle::Transform* child : children) child->SceneObject().Notify(notice, reach);
}

std::vector<SceneBehaviour*> SceneObject::AllComponentsBelow() const {
    std::vector<SceneObject*> tree;
    // The detour through the transform yields a non-const object, which AddTree needs.
    _transform.SceneObject().AddTree(tree);
    std::vector<SceneBehaviour*> components;
    for (const SceneObject* object : tree)
        for (const auto& component : object->_components) components.push_back(component.get());
    return components;
}

void SceneObject::AddTree(std::vector<SceneObject*>& objects) {
    objects.push_back(this);
    for (const Vantle::Transform* child : _transform.Children()) child->SceneObject().AddTree(objects);
}

void SceneObject::SurviveSceneLoads() {
    Vantle::Transform* root = &_transform;
    while (root->Parent()) root = root->Parent();
    // Only the root is marked, so an object that later leaves the tree doesn't take the mark
    // along.
    root->SceneObject()._survivesSceneLoads = true;
}

void SceneObject::Adopt(std::unique_ptr<SceneBehaviour> component) {
    SceneBehaviour& added = *component;
    // Object and ownership are settled before the refresh, because OnWake may run in it and look
    // for either.
    added._sceneObject = this;
    _components.push_back(std::move(component));
    if (_isLive) added.RefreshActivation();
}

void SceneObject::Inherit() {
    const SceneObject* parent = _transform.Parent() ? &_transform.Parent()->SceneObject() : nullptr;
    // Relies on the parent's flag being up to date, hence the order from top to bottom.
    _activeInHierarchy = _isLive && _activeSelf && (!parent || parent->_activeInHierarchy);
    // An object that becomes a root keeps the layer it had last.
    if (parent && !_hasOwnLayer) _layer = parent->_layer;
    for (const Vantle::Transform* child : _transform.Children()) child->SceneObject().Inherit();
}

void SceneObject::RefreshActivation() {
    Inherit();
    // While a copy is being built its flags may change, but no script hears of it.
    if (_isLive) RefreshScripts();
}

void SceneObject::RefreshScripts() {
    // Handlers may add components and move children.
    for (size_t i = 0; i < _components.size(); ++i) _components[i]->RefreshActivation();
    const std::vector<Vantle::Transform*> children = _transform.Children();
    for (const Vantle::Transform* child : children) child->SceneObject().RefreshScripts();
}

void SceneObject::BringToLife() {
    _isLive = true;
    for (const Vantle::Transform* child : _transform.Children()) child->SceneObject().BringToLife();
}

bool SceneObject::IsDoomed() const {
    const Vantle::Transform* parent = _transform.Parent();
    return _isDoomed || (parent && parent->SceneObject().IsDoomed());
}

void SceneObject::End() {
    _isEnded = true;
    // Only what handlers put there meanwhile is left below it.
    for (const Vantle::Transform* child : _transform.Children()) World::Destroy(child->SceneObject());
    // Comes after the loop, since it empties the list of children.
    _transform.Detach();
    for (const auto& component : _components) component->EndLife();
    EndLife();
}

}  // namespace Vantle
