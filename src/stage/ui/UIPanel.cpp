/*
 * Keeps the list of enabled panels and derives a panel's depth and clip region from the enabled
 * panels above it. Parents are looked up in the tree at each call, so moving or disabling a panel
 * needs no update here. Visibility tests bring the point or widget into the panel's space and
 * overlap it with the final region. Drawing is left to the batches, which are emptied when the
 * panel is disabled.
 */
#include "stage/ui/UIPanel.h"

#include <algorithm>

#include "stage/ui/UIWidget.h"
#include "stage/ui/drawing/UIBatches.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {
namespace {

std::vector<UIPanel*> enabledPanels;

// Negative extents mean that nothing is left.
Bounds Overlap(const Bounds& a, const Bounds& b) {
    // Spans of 0 to 4 and 6 to 8 give a minimum of 6 and a maximum of 4, hence an extent of -1.
    const Vector3 min{std::max(a.Min().x, b.Min().x), std::max(a.Min().y, b.Min().y), 0};
    const Vector3 max{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y), 0};
    return {(min + max) / 2, (max - min) / 2};
}

// Zero still counts, so that a point, which has no extents, passes inside the region and on its
// edge.
bool IsAnythingLeft(const Bounds& overlap) { return overlap.Extents.x >= 0 && overlap.Extents.y >= 0; }

}  // namespace

SAVED_MEMBERS(UIPanel, _alpha, _depth, Clipping, ClipSize, ClipCenter, ClipSoftness, ClipTexture)

UIPanel::UIPanel() : _batches(std::make_unique<UIBatches>()) {}

// Defined here because the unique_ptr needs the complete UIBatches to delete it.
UIPanel::~UIPanel() = default;

const std::vector<UIPanel*>& UIPanel::AllPanels() { return enabledPanels; }

void UIPanel::OnEnable() {
    Renderer::OnEnable();
    enabledPanels.push_back(this);
}

void UIPanel::OnDisable() {
    Renderer::OnDisable();
    std::erase(enabledPanels, this);
    *_batches = {};
}

UIPanel* UIPanel::Of(const Vantle::Transform& transform) {
    for (const Vantle::Transform* node = &transform; node; node = node->Parent()) {
        UIPanel* panel = node->SceneObject().Component<UIPanel>();
        if (panel && panel->Enabled()) return panel;
    }
    return nullptr;
}

// The search starts one object higher, or it would find this panel itself.
UIPanel* UIPanel::Parent() const { return Transform().Parent() ? Of(*Transform().Parent()) : nullptr; }

int UIPanel::FinalDepth() const {
    const UIPanel* parent = Parent();
    return _depth + (parent ? parent->FinalDepth() : 0);
}

Bounds UIPanel::ClipRegion() const {
    // ClipCenter shifts the region in either case. With neither a size nor a widget, the region
    // shrinks to that one point.
    const UIWidget* frame = ClipSize == Vector2::Zero ? SceneObject().Component<UIWidget>() : nullptr;
    Bounds region = frame ? frame->LocalBounds() : Bounds{{}, (ClipSize / 2).AddZ(0)};
    region.Center += ClipCenter.AddZ(0);
    return region;
}

std::optional<Bounds> UIPanel::FinalClipRegion() const {
    std::optional<Bounds> region;
    for (const UIPanel* panel = this; panel; panel = panel->Parent()) {
        if (panel->Clipping == UIClipping::None) continue;
        Bounds own = panel->ClipRegion();
        if (panel != this)
            own = TransformBounds(Transform().LocalToWorld().Inverse() * panel->Transform().LocalToWorld(),
                                  own);
        // Once an overlap is negative it stays so, since further panels can only raise the minimum
        // and lower the maximum.
        region = region ? Overlap(*region, own) : own;
    }
    return region;
}

bool UIPanel::IsVisible(const Vector3& worldPoint) const {
    const std::optional<Bounds> region = FinalClipRegion();
    if (!region) return true;
    return IsAnythingLeft(
        Overlap(*region, {Transform().LocalToWorld().Inverse().TransformPoint(worldPoint), {}}));
}

bool UIPanel::IsVisible(const UIWidget& widget) const {
    const std::optional<Bounds> region = FinalClipRegion();
    if (!region) return true;
    const Matrix4 toPanel = Transform().LocalToWorld().Inverse() * widget.Transform().LocalToWorld();
    return IsAnythingLeft(Overlap(*region, TransformBounds(toPanel, widget.LocalBounds())));
}

void UIPanel::AddCovers(const Painter& painter, std::vector<Rect>& covers) {
    _batches->AddCovers(painter, covers);
}

void UIPanel::Draw(Painter& painter) { _batches->Draw(painter); }

}  // namespace Vantle
