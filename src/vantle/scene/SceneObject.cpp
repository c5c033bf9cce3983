#include "vantle/scene/SceneObject.h"

#include "vantle/scene/World.h"

namespace Vantle {

bool SceneObject::ActiveInHierarchy() const {
    const Vantle::Transform* parent = _transform.Parent();
    return _isLive && _activeSelf && (!parent || parent->SceneObject().ActiveInHierarchy());
}

void SceneObject::SetActive(bool active) {
    _activeSelf = active;
    RefreshActivation();
}

void SceneObject::SurviveSceneLoads() {
    Vantle::Transform* root = &_transform;
    while (root->Parent()) root = root->Parent();
    root->SceneObject()._survivesSceneLoads = true;
}

void SceneObject::Adopt(std::unique_ptr<SceneBehaviour> component) {
    SceneBehaviour& added = *component;
    added._sceneObject = this;
    _components.push_back(std::move(component));
    if (_isLive) added.RefreshActivation();
}

void SceneObject::RefreshActivation() {
    if (!_isLive) return;
    // Handlers may add components and move children.
    for (size_t i = 0; i < _components.size(); ++i) _components[i]->RefreshActivation();
    const std::vector<Vantle::Transform*> children = _transform.Children();
    for (const Vantle::Transform* child : children) child->SceneObject().RefreshActivation();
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
    _transform.Detach();
    for (const auto& component : _components) component->EndLife();
    EndLife();
}

}  // namespace Vantle
