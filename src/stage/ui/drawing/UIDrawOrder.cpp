/*
 * Walks the trees below the panels without a parent and turns them into flat lists from back to
 * front. Visit gathers entries in _open and sorts each widget's or panel's part of the tree into
 * one block; a lifted panel then moves its block to _finished and marks it as a sheet. HandOut
 * orders the sheets and gives out widgets and numbers. One static object keeps the lists, so
 * Refresh has to empty _finished and _sheets before each walk.
 */
#include "stage/ui/drawing/UIDrawOrder.h"

#include <algorithm>
#include <typeinfo>
#include <unordered_map>

#include "stage/ui/UIPanel.h"
#include "stage/ui/UITree.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/events/PickCollider.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {
namespace {

enum class Role { None, Widget, Panel, Collider, Renderer };

// Asked once for each class, since casts are slow.
Role RoleOf(SceneBehaviour* component) {
    static std::unordered_map<const std::type_info*, Role> roles;
    const auto [known, isNew] = roles.try_emplace(&typeid(*component));
    if (isNew)
        known->second = dynamic_cast<UIWidget*>(component)       ? Role::Widget
                        : dynamic_cast<UIPanel*>(component)      ? Role::Panel
                        : dynamic_cast<PickCollider*>(component) ? Role::Collider
                        : dynamic_cast<Renderer*>(component)     ? Role::Renderer
                                                                 : Role::None;
    return known->second;
}

bool isKept = false;
HoldCounter keepers([](bool) { isKept = false; });

}  // namespace

// The enabled components of one object.
struct UIDrawOrder::Parts {
    UIWidget* Widget = nullptr;
    UIPanel* Panel = nullptr;
    PickCollider* Collider = nullptr;
    Vantle::Renderer* Renderer = nullptr;

    // When two enabled components share a role, the later one wins.
    explicit Parts(const SceneObject& object) {
        for (const auto& component : object.Components())
            switch (component->Enabled() ? RoleOf(component.get()) : Role::None) {
                case Role::Widget: Widget = static_cast<UIWidget*>(component.get()); break;
                case Role::Panel: Panel = static_cast<UIPanel*>(component.get()); break;
                case Role::Collider: Collider = static_cast<PickCollider*>(component.get()); break;
                case Role::Renderer: Renderer = static_cast<Vantle::Renderer*>(component.get()); break;
                case Role::None: break;
            }
    }
};

Hold UIDrawOrder::Keep() { return keepers.Take(); }

void UIDrawOrder::Refresh() {
    // Without a hold isKept stays untouched, and each call works anew. Under one, the first call
    // finds false, sets it and goes on, and later calls return here.
    if (keepers.IsHeld() && std::exchange(isKept, true)) return;
    static UIDrawOrder order;
    order._finished.clear();
    order._sheets.clear();
    for (UIPanel* panel : UIPanel::AllPanels()) {
        // Panels that aren't lifted are emptied too, since HandOut only appends.
        panel->_batches->Items.clear();
        if (!panel->Parent()) order.Visit(panel->Transform(), {});
    }
    order.HandOut();
}

void UIDrawOrder::Visit(const Transform& node, Inherited state) {
    SceneObject& object = node.SceneObject();
    const Parts parts(object);
    if (parts.Widget) state.Alpha *= parts.Widget->Alpha();

    const size_t first = _open.size(), sheet = _sheets.size();
    UIPanel* panel = parts.Panel;
    // A panel of depth 0 in the same layer as the lifted panel above it stays part of that one's
    // sheet. With no lifted panel above, it is lifted in any case.
    const bool isLifted = panel && (panel->Depth() != 0 || !state.Lifted ||
                                    state.Lifted->SceneObject().Layer() != object.Layer());
    if (panel) {
        state.Alpha *= panel->Alpha();
        state.PanelDepth += panel->Depth();
        if (panel->Clipping != UIClipping::None) state.Clip = panel;
    }
    if (isLifted) {
        state.Lifted = panel;
        // Pushed before the children's sheets, so that at equal depth a nested panel comes in
        // front of this one. Depths add up: 2 below 3 gives 5.
        _sheets.push_back({panel, state.PanelDepth});
    }

    AddOwnEntries(parts, state);
    for (const Transform* child : node.Children())
        if (child->SceneObject().ActiveSelf()) Visit(*child, state);
    // The widget's own entry has depth 0, so it lies behind children of depth 1 and in front of
    // those of depth -1. Objects with neither widget nor panel leave their children to compete one
    // level up.
    if (parts.Widget || panel) SortFrom(first, parts.Widget ? parts.Widget->Depth() : 0);

    if (!isLifted) return;
    // By index, since nested panels may have made the vector grow. They have already moved their
    // own blocks out of _open, so this one is unbroken.
    _sheets[sheet].First = _finished.size();
    _finished.insert(_finished.end(), _open.begin() + long(first), _open.end());
    _sheets[sheet].End = _finished.size();
    _open.resize(first);
}

void UIDrawOrder::AddOwnEntries(const Parts& parts, const Inherited& state) {
    UIWidget* shown = state.Alpha > UITree::InvisibleAlpha ? parts.Widget : nullptr;
    if (shown || parts.Collider || parts.Renderer)
        _open.push_back(
            {0, int(_open.size()), {shown, state.Alpha, state.Clip}, parts.Collider, parts.Renderer});
}

// From here on these entries stay together, at one depth among their neighbours.
void UIDrawOrder::SortFrom(size_t first, int depth) {
    const std::span entries = std::span(_open).subspan(first);
    const auto place = [](const Entry& entry) { return std::pair(entry.Depth, entry.Sequence); };
    // Sequence rises with the index here, so ordered depths are enough to skip the sort. Otherwise
    // it breaks the ties, as this sort isn't stable.
    if (!std::ranges::is_sorted(entries, {}, &Entry::Depth)) std::ranges::sort(entries, {}, place);
    for (int sequence = int(first); Entry & entry : entries) {
        entry.Depth = depth;
        entry.Sequence = sequence++;
    }
}

void UIDrawOrder::HandOut() {
    // An insertion sort: it is stable without allocating, and there are few.
    for (auto next = _sheets.begin(); next != _sheets.end(); ++next)
        std::rotate(std::ranges::upper_bound(_sheets.begin(), next, next->Depth, {}, &Sheet::Depth), next,
                    next + 1);

    // Both count on across sheets: a panel with two renderers takes 1, 2 and 3, and the next panel
    // 4.
    int sortingOrder = 0, pickOrder = 0;
    for (const Sheet& sheet : _sheets) {
        sheet.Panel->SortingOrder = ++sortingOrder;
        for (const Entry& entry : std::span(_finished).subspan(sheet.First, sheet.End - sheet.First)) {
            if (entry.Item.Widget) sheet.Panel->_batches->Items.push_back(entry.Item);
            if (entry.Collider) entry.Collider->_order = ++pickOrder;
            if (entry.Renderer) entry.Renderer->SortingOrder = ++sortingOrder;
        }
    }
}

}  // namespace Vantle
