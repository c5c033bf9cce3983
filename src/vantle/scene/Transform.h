#pragma once

#include <memory>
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
    // The life of its object, so that a WeakReference can refer to it.
    std::weak_ptr<const void> Life() const;

    Transform* Parent() const { return _parent; }
    const std::vector<Transform*>& Children() const { return _children; }
    // Moves to the end of the parent's children; null makes a root. The local place stays the same. An object
    // can't be put below itself.
    void SetParent(Transform* parent);
    // Moves the object likewise, but keeps its place in the world.
    void SetParentKeepingPose(Transform* parent);

    const Vector3& LocalPosition() const { return _localPosition; }
    const Quaternion& LocalRotation() const { return _localRotation; }
    const Vector3& LocalScale() const { return _localScale; }
    void SetLocalPosition(const Vector3& position) { Change(_localPosition, position); }
    void SetLocalRotation(const Quaternion& rotation) { Change(_localRotation, rotation); }
    void SetLocalScale(const Vector3& scale) { Change(_localScale, scale); }
    void FromMatrix4x4(const Matrix4& matrix);
    void SetIdentity();

    const Matrix4& LocalToWorld() const {
        if (_isStale) Refresh();
        return _localToWorld;
    }
    Matrix4 WorldToLocal() const { return LocalToWorld().Inverse(); }
    // Another number whenever the place in the world has changed, for those who keep what follows from it.
    unsigned Version() const {
        if (_isStale) Refresh();
        return _version;
    }

    Vector3 Position() const { return LocalToWorld().Position(); }
    Quaternion Rotation() const;
    Vector3 WorldScale() const { return LocalToWorld().Scale(); }
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void LookAt(const Vector3& point, const Vector3& upwards = Vector3::Up);
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    Vector3 TransformPoint(const Vector3& local) const { return LocalToWorld().TransformPoint(local); }
    Vector3 InverseTransformPoint(const Vector3& world) const { return WorldToLocal().TransformPoint(world); }
    // True of itself too.
    bool IsBelow(const Transform& other) const;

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

    template <class T>
    void Change(T& member, const T& value) {
        if (member == value) return;
        member = value;
        MarkStale();
    }
    // Whatever lies below a stale node is stale too.
    void MarkStale();
    void Refresh() const;
    // Leaves its parent and its children behind.
    void Detach();
    void AddChildrenStartingWith(std::string_view prefix, std::vector<Transform*>& found) const;

    Vantle::SceneObject& _sceneObject;
    Transform* _parent = nullptr;
    std::vector<Transform*> _children;
    Vector3 _localPosition;
    Quaternion _localRotation;
    Vector3 _localScale = Vector3::One;
    mutable Matrix4 _localToWorld;
    mutable unsigned _version = 0;
    mutable bool _isStale = true;
};

}  // namespace Vantle
