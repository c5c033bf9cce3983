#include "vantle/scene/Transform.h"

#include "vantle/scene/SceneObject.h"

namespace Vantle {

const std::string& Transform::Name() const { return _sceneObject.Name(); }

void Transform::SetParent(Transform* parent) {
    for (const Transform* above = parent; above; above = above->_parent)
        if (above == this) return;
    if (_parent) std::erase(_parent->_children, this);
    _parent = parent;
    if (_parent) _parent->_children.push_back(this);
    _sceneObject.RefreshActivation();
}

void Transform::Detach() {
    if (_parent) std::erase(_parent->_children, this);
    _parent = nullptr;
    for (Transform* child : _children) child->_parent = nullptr;
    _children.clear();
}

void Transform::FromMatrix4x4(const Matrix4& matrix) {
    _localPosition = matrix.Position();
    _localRotation = matrix.Rotation();
    _localScale = matrix.Scale();
}

void Transform::SetIdentity() { FromMatrix4x4(Matrix4()); }

Matrix4 Transform::LocalToWorld() const {
    const Matrix4 local = Matrix4::Transform(_localPosition, _localRotation, _localScale);
    return _parent ? _parent->LocalToWorld() * local : local;
}

Quaternion Transform::Rotation() const {
    return _parent ? _parent->Rotation() * _localRotation : _localRotation;
}

Transform* Transform::FindChild(std::string_view path) const {
    const size_t slash = path.find('/');
    for (Transform* child : _children) {
        if (child->Name() != path.substr(0, slash)) continue;
        if (slash == path.npos) return child;
        if (Transform* found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Transform* Transform::Search(std::string_view name) {
    if (Name() == name) return this;
    for (Transform* child : _children)
        if (Transform* found = child->Search(name)) return found;
    return nullptr;
}

Transform* Transform::FindFirstChildRecursive(std::string_view path) const {
    if (Transform* found = FindChild(path)) return found;
    for (const Transform* child : _children)
        if (Transform* found = child->FindFirstChildRecursive(path)) return found;
    return nullptr;
}

std::vector<Transform*> Transform::FindChildrenStartingWith(std::string_view prefix) const {
    std::vector<Transform*> found;
    AddChildrenStartingWith(prefix, found);
    return found;
}

void Transform::AddChildrenStartingWith(std::string_view prefix, std::vector<Transform*>& found) const {
    for (Transform* child : _children) {
        if (child->Name().starts_with(prefix)) found.push_back(child);
        child->AddChildrenStartingWith(prefix, found);
    }
}

std::string Transform::GetPath() const {
    if (!_parent) return "";
    const std::string above = _parent->GetPath();
    return above.empty() ? Name() : above + "/" + Name();
}

}  // namespace Vantle
