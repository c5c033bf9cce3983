#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "vantle/math/Matrix4.h"

namespace Vantle {

class SceneObject;

// The place of a scene object: below its parent and in space.
class Transform {
public:
    explicit Transform(Vantle::SceneObject& object) : _sceneObject(object) {}
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    Vantle::SceneObject& SceneObject() const { return _sceneObject; }
    const std::string& Name() const;

    Transform* Parent() const { return _parent; }
    const std::vector<Transform*>& Children() const { return _children; }
    // Moves to the end of the parent's children; null makes a root. The local place stays the same. An object
    // can't be put below itself.
    void SetParent(Transform* parent);

    const Vector3& LocalPosition() const { return _localPosition; }
    const Quaternion& LocalRotation() const { return _localRotation; }
    const Vector3& LocalScale() const { return _localScale; }
    void SetLocalPosition(const Vector3& position) { _localPosition = position; }
    void SetLocalRotation(const Quaternion& rotation) { _localRotation = rotation; }
    void SetLocalScale(const Vector3& scale) { _localScale = scale; }
    void FromMatrix4x4(const Matrix4& matrix);
    void SetIdentity();

    Matrix4 LocalToWorld() const;
    Vector3 Position() const { return LocalToWorld().Position(); }
    Quaternion Rotation() const;

    // The child with this name; "body/head" goes down a path of names.
    Transform* FindChild(std::string_view path) const;
    // This node or the first below it with this name, each node before its children.
    Transform* Search(std::string_view name);
    // The descendant with this name, looking at each node's own children before it goes deeper.
    Transform* FindFirstChildRecursive(std::string_view path) const;
    // All descendants whose names begin so, each before its children.
    std::vector<Transform*> FindChildrenStartingWith(std::string_view prefix) const;
    // The names from below the root down to this node, such as "body/head"; empty for a root.
    std::string GetPath() const;

private:
    friend class SceneObject;

    // Leaves its parent and its children behind.
    void Detach();
    void AddChildrenStartingWith(std::string_view prefix, std::vector<Transform*>& found) const;

    Vantle::SceneObject& _sceneObject;
    Transform* _parent = nullptr;
    std::vector<Transform*> _children;
    Vector3 _localPosition;
    Quaternion _localRotation;
    Vector3 _localScale = Vector3::One;
};

}  // namespace Vantle
