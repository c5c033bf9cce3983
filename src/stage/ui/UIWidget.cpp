/*
 * Keeps a widget's rectangle, colour and material, and caches the quads that derived classes make
 * in Fill. A change through StartOver invalidates the layout, marks the quads as out of date and
 * gives a new revision. Geometry fills them again when they are next asked for.
 */
#include "stage/ui/UIWidget.h"

#include <algorithm>

#include "stage/ui/UIPanel.h"
#include "stage/ui/UITree.h"

namespace Vantle {

SAVED_MEMBERS(UIWidget, _size, _pivot, _color, _depth, _isGreyscale, _materialName)

void UIWidget::SetColor(const Vantle::Color& color) {
    // Alpha is taken over before the comparison, so a change of alpha alone doesn't remake the
    // quads, whose Tint has an alpha of 1.
    _color.a = color.a;
    if (_color == color) return;
    _color = color;
    MarkAsChanged();
}

const MaterialPtr& UIWidget::Material() {
    if (!_material && !_materialName.empty()) _material = Vantle::Material::Load(_materialName)->Copy();
    return _material;
}

void UIWidget::SetMaterial(MaterialPtr material) {
    _materialName.clear();
    Change(_material, material);
}

UIGeometry::Span UIWidget::Place() const {
    // With a size of 100 by 40 and a pivot offset of (.5, .5) the corner is (-50, -20).
    const Vector2 size = Size(), corner = -size.Scaled(PivotOffset(_pivot));
    return {corner, corner + size};
}

Bounds UIWidget::LocalBounds() const {
    const UIGeometry::Span place = Place();
    return Bounds::FromCorners(place.Min.AddZ(0), place.Max.AddZ(0));
}

std::array<Vector3, 4> UIWidget::WorldCorners() const {
    const UIGeometry::Span place = Place();
    const Matrix4 toWorld = Transform().LocalToWorld();
    const auto corner = [&](float x, float y) { return toWorld.TransformPoint(place.At({x, y}).AddZ(0)); };
    return {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
}

UIPanel* UIWidget::Panel() const { return UIPanel::Of(Transform()); }

bool UIWidget::IsVisible() const {
    const UIPanel* panel = Panel();
    return IsActiveAndEnabled() && panel && UITree::FinalAlpha(Transform()) > UITree::InvisibleAlpha &&
           panel->IsVisible(*this);
}

const UIGeometry& UIWidget::Geometry(float pixelsPerUnit) {
    const auto isGone = [](const UIGeometry::Run& run) { return run.Texture.expired(); };
    if (_filledDensity != pixelsPerUnit || std::ranges::any_of(_geometry.Runs, isGone)) {
        // Set before filling, so that a change marked during Fill or Filled resets it to 0 and the
        // next call fills again.
        _filledDensity = pixelsPerUnit;
        _geometry.Clear();
        Fill(_geometry, pixelsPerUnit);
        if (Filled) _geometry.Solid.reset();
        Filled.Raise(&_geometry);
    }
    return _geometry;
}

void UIWidget::StartOver() {
    OnChanged();
    UILayout::Invalidate();
    MarkAsChanged();
}

void UIWidget::MarkAsChanged() {
    _filledDensity = 0;
    _revision = ++_lastRevision;
}

}  // namespace Vantle
