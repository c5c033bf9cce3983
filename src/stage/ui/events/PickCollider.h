#pragma once

#include <optional>
#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/math/Bounds.h"

namespace Vantle {

// A shape by which the pointer hits its object, in the interface or on the board, while it is enabled.
class PickCollider : public SceneBehaviour {
public:
    // For so long no click counts that was aimed at what was there before.
    float SecondsToRead = .5f;

    static const std::vector<PickCollider*>& All();

    // How far along the ray the collider is hit.
    std::optional<float> Intersect(const Ray& ray) const;
    virtual Bounds LocalBounds() const = 0;
    // Below a panel, as of the last UIDrawOrder::Refresh: higher is in front.
    int Order() const { return _order; }

protected:
    // For a ray in its object's space.
    virtual std::optional<float> IntersectLocal(const Ray& ray) const { return LocalBounds().Intersect(ray); }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class UIDrawOrder;

    int _order = 0;
    mutable Matrix4 _worldToLocal;
    mutable std::optional<unsigned> _transformVersion;  // of that matrix
    mutable bool _isFlattened = false;
};

// The rectangle of the widget on its object.
class UICollider : public PickCollider {
public:
    Vector2 Padding;  // added on each side

    Bounds LocalBounds() const override;

private:
    mutable WeakReference<UIWidget> _widget;

    SAVED_RECORD(UICollider)
};

class BoxPickCollider : public PickCollider {
public:
    Vector3 Center;
    Vector3 Size = Vector3::One;

    Bounds LocalBounds() const override { return {Center, Size / 2}; }

    SAVED_RECORD(BoxPickCollider)
};

// The convex body around a few points, such as the twelve corners of a tile. They mustn't lie in one plane.
class ConvexPickCollider : public PickCollider {
public:
    void SetPoints(std::vector<Vector3> points);

    Bounds LocalBounds() const override { return _bounds; }

protected:
    std::optional<float> IntersectLocal(const Ray& ray) const override;
    void OnWake() override { FindFaces(); }

private:
    // The body lies where Normal · point is at most Distance.
    struct Face {
        Vector3 Normal;
        float Distance;
    };

    void FindFaces();
    void AddFaceIfOutermost(const Vector3& normal, const Vector3& point);

    std::vector<Vector3> _points;
    std::vector<Face> _faces;
    Bounds _bounds;

    SAVED_RECORD(ConvexPickCollider)
};

}  // namespace Vantle
