/*
 * Keeps the tree of transforms and their cached world matrices. MarkStale spreads downwards, and
 * Refresh builds a matrix anew from the parent's. The setters for world space convert into the
 * parent's space and end in the local setters. SetParent keeps both sides of a link in step and
 * then refreshes activity, so script handlers can run inside it.
 */
#include "vantle/scene/Transform.h"

#include "vantle/scene/SceneObject.h"

namespace Vantle {

const std::string& Transform::Name() const { return _sceneObject.Name(); }
std::weak_ptr<const void> Transform::Life() const { return _sceneObject.Life(); }

bool Transform::IsBelow(const Transform& other) const {
    return this == &other || (_parent && _parent->IsBelow(other));
}

void Transform::SetParent(Transform* parent) {
    // IsBelow counts the transform itself, so neither it nor anything beneath it can become its
    // parent. A cycle would make the recursive walks endless.
    if (parent && parent->IsBelow(*this)) return;
    // Setting the same parent again moves the transform to the end of its siblings.
    if (_parent) std::erase(_parent->_children, this);
    _parent = parent;
    if (_parent) _parent->_children.push_back(this);
    MarkStale();
    // Last, so that handlers find the links complete.
    _sceneObject.RefreshActivation();
}

void Transform::SetParentKeepingPose(Transform* parent) {
    if (parent && parent->IsBelow(*this)) return;
    // Read before the setters below change the local values from which they come.
    const Vector3 position = Position(), scale = WorldScale();
    const Vector3 outer = parent ? parent->WorldScale() : Vector3::One;
    // A world scale of 6 under a parent of scale 2 becomes 3. Under a scale of 0 no quotient
    // exists, so the value stays whole.
    const auto within = [](float whole, float outer) { return outer == 0 ? whole : whole / outer; };
    SetLocalRotation(parent ? parent->Rotation().Inverse() * Rotation() : Rotation());
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
    SetLocalScale({within(scale.x, outer.x), within(scale.y, outer.y), within(scale.z, outer.z)});
    // Handlers may wake in here, and by now the local values fit the new parent.
    SetParent(parent);
}

void Transform::Detach() {
    // Cuts the links both ways without a refresh, so no handler runs while the object ends.
    if (_parent) std::erase(_parent->_children, this);
    _parent = nullptr;
    for (Transform* child : _children) child->_parent = nullptr;
    _children.clear();
}

void Transform::FromMatrix4x4(const Matrix4& matrix) {
    SetLocalPosition(matrix.Position());
    SetLocalRotation(matrix.Rotation());
    SetLocalScale(matrix.Scale());
}

void Transform::SetIdentity() { FromMatrix4x4(Matrix4()); }

void Transform::MarkStale() {
    // Whatever is below a stale transform is stale already, since a child's Refresh asks for its
    // parent's matrix first.
    if (std::exchange(_isStale, true)) return;
    for (Transform* child : _children) child->MarkStale();
}

void Transform::Refresh() const {
    const Matrix4 local = Matrix4::Transform(_localPosition, _localRotation, _localScale);
    _localToWorld = _parent ? _parent->LocalToWorld() * local : local;
    _isStale = false;
    ++_version;
}

void Transform::SetPosition(const Vector3& position) {
    SetLocalPosition(_parent ? _parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(const Quaternion& rotation) {
    // Takes the parent's turn out: if it is turned by 90 degrees and 120 about the same axis are
    // wanted, 30 remain.
    SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::LookAt(const Vector3& point, const Vector3& upwards) {
    SetRotation(Quaternion::LookRotation(point - Position(), upwards));
}

Quaternion Transform::Rotation() const {
    return _parent ? _parent->Rotation() * _localRotation : _localRotation;
}

Transform* Transform::FindChild(std::string_view path) const {
    const size_t slash = path.find('/');
    for (Transform* child : _children) {
        // Without a slash, substr takes the whole path as the name.
        if (child->Name() != path.substr(0, slash)) continue;
        if (slash == path.npos) return child;
        // If the rest isn't found here, the loop goes on: for "Arm/Hand", a second Arm is tried
        // when the first has no Hand.
        if (Transform* found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Transform* Transform::Search(std::string_view name) {
    // Unlike FindChild, this can return the transform itself.
    if (Name() == name) return this;
    for (Transform* child : _children)
        if (Transform* found = child->Search(name)) return found;
    return nullptr;
}

Transform* Transform::FindFirstChildRecursive(std::string_view path) const {
    // A match from here wins over one that starts deeper, even in an earlier branch.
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
        // Goes on below a match as well, so results can lie within each other.
        child->AddChildrenStartingWith(prefix, found);
    }
}

std::string Transform::GetPath() const {
    // The root adds nothing: Hand below Body below Root gives "Body/Hand", the form that FindChild
    // takes on the root.
    if (!_parent) return "";
    const std::string above = _parent->GetPath();
    return above.empty() ? Name() : above + "/" + Name();
}

}  // namespace Vantle
