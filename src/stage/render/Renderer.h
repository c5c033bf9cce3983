#pragma once

#include <optional>

#include "common/saving/Saved.h"
#include "stage/Forward.h"
#include "stage/render/Material.h"
#include "vantle/math/Bounds.h"
#include "vantle/math/Rect.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

class FieldCheck;

// Something that the cameras of its object's layer draw while it is enabled. First come the opaque queues
// without a SortingOrder, from near to far; then all others by SortingOrder, by queue, and from far to near.
//
// A subclass that overrides OnEnable or OnDisable calls these too.
class Renderer : public SceneBehaviour {
public:
    ~Renderer() override;

    std::string MaterialName;
    int SortingOrder = 0;

    // The enabled ones, in the order in which they were enabled.
    static const std::vector<Renderer*>& All();

    // The material for reading; other renderers may be using it.
    const Vantle::Material& SharedMaterial() const;
    void SetSharedMaterial(MaterialPtr material);
    // This renderer's own copy of the material, which may be changed. It is made on first use.
    Vantle::Material& Material() { return *OwnMaterial(); }
    const MaterialPtr& OwnMaterial();

    virtual int Queue() const { return SharedMaterial().State.Queue; }
    // A camera that doesn't see them passes it over. Without any it is always drawn.
    virtual std::optional<Bounds> WorldBounds() const { return std::nullopt; }
    // Adds the pixels of the painter's viewport that it will paint over wholly, whatever has been drawn
    // there.
    virtual void AddCovers(const Painter& /*painter*/, std::vector<Rect>& /*covers*/) {}
    // Only reads the scene.
    virtual void Draw(Painter& painter) = 0;

    void CheckFields(FieldCheck& check) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    // For when MaterialName is empty.
    virtual std::string_view DefaultMaterial() const { return "Unlit"; }

private:
    mutable MaterialPtr _material;
    bool _ownsMaterial = false;
    bool _isListed = false;

    SAVED_RECORD(Renderer)
};

// The box along the axes around a box that has been moved.
Bounds TransformBounds(const Matrix4& matrix, const Bounds& bounds);

}  // namespace Vantle
