#pragma once

#include <array>
#include <optional>

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/render/Material.h"
#include "stage/templates/Component.h"
#include "stage/ui/UIPivot.h"
#include "stage/ui/drawing/UIGeometry.h"
#include "stage/ui/layout/UILayout.h"
#include "vantle/math/Bounds.h"

namespace Vantle {

// A rectangle of the interface, drawn by the panel above it. This class itself shows nothing: it is a frame
// to anchor to, to click on, or to fade a group with, since a widget's alpha holds for all below it too.
//
// Widgets are drawn in the order of the tree, a parent before its children. Depth changes that order within
// the next widget or panel above: higher is in front, and below 0 is behind that parent itself.
class UIWidget : public SceneBehaviour {
public:
    // May bend the quads whenever they have been made anew.
    Veskaran::Common::WeakEvent<UIGeometry*> Filled;

    // A side that is set to 0 is as long as the picture's or the text's own content.
    virtual Vector2 Size() const { return _size; }
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    void SetSize(Vector2 size) { Change(_size, size); }
    void SetWidth(float width) { SetSize({width, _size.y}); }
    void SetHeight(float height) { SetSize({_size.x, height}); }

    // The point of the rectangle that lies at the object's position.
    UIPivot Pivot() const { return _pivot; }
    void SetPivot(UIPivot pivot) { Change(_pivot, pivot); }

    const Vantle::Color& Color() const { return _color; }
    void SetColor(const Vantle::Color& color);
    // Leaves the alpha as it is.
    void SetTint(const Vantle::Color& color) { SetColor({color.r, color.g, color.b, _color.a}); }
    float Alpha() const { return _color.a; }
    void SetAlpha(float alpha) { _color.a = alpha; }

    int Depth() const { return _depth; }
    void SetDepth(int depth) { _depth = depth; }
    bool IsGreyscale() const { return _isGreyscale; }
    void SetGreyscale(bool isGreyscale) { Change(_isGreyscale, isGreyscale); }

    // The widget's own copy of the material that the template names; null while it shares the usual one with
    // its neighbours. A shader for widgets includes lib/Widget.glsl.
    const MaterialPtr& Material();
    void SetMaterial(MaterialPtr material);

    Bounds LocalBounds() const;
    // Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;
    // The nearest one above, or null.
    UIPanel* Panel() const;
    // Enabled, not faded out, and not wholly clipped away.
    bool IsVisible() const;

    // The quads for a screen that has so many pixels to a unit; made anew only after a change.
    const UIGeometry& Geometry(float pixelsPerUnit);
    void MarkAsChanged();
    // Differs after each change, and between any two widgets.
    unsigned Revision() const { return _revision; }
    // Whether its origin is to lie on a row of pixels.
    virtual bool SnapsToPixels() const { return false; }

protected:
    virtual void Fill(UIGeometry&, float /*pixelsPerUnit*/) {}
    virtual void OnChanged() {}
    void OnEnable() override { UILayout::Invalidate(); }
    void OnDisable() override { UILayout::Invalidate(); }

    Vector2 GivenSize() const { return _size; }
    UIGeometry::Span Place() const;
    Vantle::Color Tint() const { return {_color.r, _color.g, _color.b, 1}; }

    template <class T>
    void Change(T& field, const std::type_identity_t<T>& value) {
        if (field == value) return;
        field = value;
        StartOver();
    }
    // After a change that may affect its size.
    void StartOver();

private:
    Vector2 _size;
    UIPivot _pivot = UIPivot::Center;
    Vantle::Color _color = Vantle::Color::White;
    int _depth = 0;
    bool _isGreyscale = false;
    std::string _materialName;

    MaterialPtr _material;
    UIGeometry _geometry;
    float _filledDensity = 0;  // 0 while the geometry is out of date
    inline static unsigned _lastRevision = 0;
    unsigned _revision = ++_lastRevision;

    SAVED_RECORD(UIWidget)
};

}  // namespace Vantle
