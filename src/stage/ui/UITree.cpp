/*
 * Walks the object tree to combine what its widgets and panels hold: alphas are multiplied on the
 * way up, depths shifted and boxes merged on the way down. Components are looked up anew at each
 * node, and nothing is kept between calls.
 */
#include "stage/ui/UITree.h"

#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {
namespace {

void IncludeWidgets(const Transform& node, const Matrix4& toSpace, bool includeInactive,
                    std::optional<Bounds>& all) {
    const auto include = [&](const Bounds& local) {
        const Bounds bounds = TransformBounds(toSpace, local);
        all = all ? all->Union(bounds) : bounds;
    };
    const UIPanel* panel = node.SceneObject().Component<UIPanel>();
    // The descent ends here, so a widget on the panel's own object isn't measured either.
    if (panel && panel->Clipping != UIClipping::None) return include(panel->ClipRegion());
    const UIWidget* widget = node.SceneObject().Component<UIWidget>();
    if (widget && (widget->Enabled() || includeInactive)) include(widget->LocalBounds());
    for (const Transform* child : node.Children())
        if (child->SceneObject().ActiveSelf() || includeInactive)
            IncludeWidgets(*child,
                           toSpace * Matrix4::Transform(child->LocalPosition(), child->LocalRotation(),
                                                        child->LocalScale()),
                           includeInactive, all);
}

}  // namespace

float UITree::FinalAlpha(const Transform& transform) {
    float alpha = 1;
    for (const Transform* node = &transform; node; node = node->Parent()) {
        const UIWidget* widget = node->SceneObject().Component<UIWidget>();
        const UIPanel* panel = node->SceneObject().Component<UIPanel>();
        // A disabled widget or panel counts as if its alpha were 1. Alphas of .5 and .5 give .25.
        if (widget && widget->Enabled()) alpha *= widget->Alpha();
        if (panel && panel->Enabled()) alpha *= panel->Alpha();
    }
    return alpha;
}

void UITree::AdjustDepth(SceneObject& object, int change) {
    // Stops at the first panel or widget on a branch, the panel first if an object has both.
    // Widgets below are ordered within it, so shifting them too would change their order against
    // it.
    if (UIPanel* panel = object.Component<UIPanel>())
        panel->SetDepth(panel->Depth() + change);
    else if (UIWidget* widget = object.Component<UIWidget>())
        widget->SetDepth(widget->Depth() + change);
    else
        for (Transform* child : object.Transform().Children()) AdjustDepth(child->SceneObject(), change);
}

std::optional<Bounds> UITree::WidgetBounds(const Transform& content, const Transform& space,
                                           bool includeInactive) {
    // Directly related objects are measured rightly even while something above them is scaled to nothing.
    Matrix4 toSpace;
    const Transform* node = &content;
    for (; node && node != &space; node = node->Parent())
        toSpace =
            Matrix4::Transform(node->LocalPosition(), node->LocalRotation(), node->LocalScale()) * toSpace;
    // The climb passed the root without meeting space, so toSpace leads to the world by now and
    // has to be brought back into space.
    if (!node) toSpace = space.LocalToWorld().Inverse() * toSpace;

    std::optional<Bounds> all;
    IncludeWidgets(content, toSpace, includeInactive, all);
    return all;
}

}  // namespace Vantle
