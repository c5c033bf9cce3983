/*
 * Lets the player choose one of several texts: the button shows the current one, and a click opens
 * a list built from prefabs at the top of the interface. Activate creates that list, AddRows fills
 * it and hands a row's height to PlaceList, which sizes and places it. A click on a row comes back
 * through OnRowClicked, which closes the list and then sets the value. The rows carry no data of
 * their own: a row's place among the children is the index of its item.
 */
#include "stage/ui/controls/UIPopupList.h"

#include <algorithm>

#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/controls/UIToggle.h"
#include "stage/ui/events/UIEventListener.h"

namespace Vantle {

SAVED_MEMBERS_OF(UIPopupList, UIButton, _value, Items, List, Row, MostRowsShown, ListPadding)

void UIPopupList::OnWake() {
    UIButton::OnWake();
    // Set directly, so the first item taken as a default doesn't raise Changed.
    if (_value.empty() && !Items.empty()) _value = Items.front();
    if (!_value.empty()) SetText(_value);
}

void UIPopupList::OnDisable() {
    UIButton::OnDisable();
    Close();
}

void UIPopupList::SetValue(std::string_view value) {
    if (_value == value) return;
    _value = value;
    SetText(_value);
    Changed.Raise();
}

// The first match counts, so of two equal items the second is never reported.
int UIPopupList::Index() const {
    const auto found = std::ranges::find(Items, _value);
    return found == Items.end() ? -1 : int(found - Items.begin());
}

void UIPopupList::Close() {
    // The reference is emptied before the object is destroyed, so IsOpen is already false by then,
    // and a second Close does nothing.
    if (Vantle::SceneObject* list = std::exchange(_list, nullptr)) World::Destroy(*list);
}

void UIPopupList::Activate() {
    UIButton::Activate();
    UIPanel* top = UIPanel::Of(Transform());
    // A click while the list is open closes it. Leaving on empty Items also keeps the remainder
    // below from dividing by zero.
    if (IsOpen() || Items.empty() || !top) return Close();
    // With three items, index 2 leads to 3 % 3 = 0, the first. A value that isn't among them has
    // index -1 and leads to 0 too.
    if (UIEvents::Scheme == PointerScheme::Controller)
        return SetValue(std::string(Items[size_t(Index() + 1) % Items.size()]));
    // At the top of the interface nothing clips the list.
    while (top->Parent()) top = top->Parent();
    _list = List.Instantiate(&top->Transform());
    UIScrollView* view = _list ? _list->ComponentBelow<UIScrollView>() : nullptr;
    if (!view) return;
    _list->SetLayer(SceneObject().Layer());
    if (Vantle::Transform* outside = _list->Transform().FindChild("Outside"))
        UIEventListener::Of(outside->SceneObject()).Clicked.Add(this, &UIPopupList::OnOutsideClicked);
    // The order matters: the list gets its size, the layouts place the rows, and only then can the
    // chosen row's bounds tell how far to scroll.
    PlaceList(AddRows(*view->Content));
    UILayout::ArrangeAll();
    if (Index() >= 0) view->ScrollIntoView(*view->Content->Children().at(Index()));
}

float UIPopupList::AddRows(Vantle::Transform& content) {
    const float width = SceneObject().Component<UIWidget>()->Width() - 2 * ListPadding;
    float height = 0;
    for (const std::string& item : Items) {
        UIToggle* row = Row.Create<UIToggle>(&content);
        UIWidget* face = row ? row->SceneObject().Component<UIWidget>() : nullptr;
        if (!face) break;
        face->SetWidth(width);
        height = face->Height();
        row->SetText(item);
        // Marks the current item without raising the row's own Changed.
        row->ShowValue(item == _value);
        UIEventListener::Of(row->SceneObject()).Clicked.Add(this, &UIPopupList::OnRowClicked);
    }
    return height;
}

// Below the button, or above it where there is no room.
void UIPopupList::PlaceList(float rowHeight) const {
    const UIWidget& own = *SceneObject().Component<UIWidget>();
    const Bounds button = TransformBounds(
        _list->Transform().Parent()->WorldToLocal() * Transform().LocalToWorld(), own.LocalBounds());
    // With 20 items, 7 shown, rows 30 high and a padding of 6, this is 7 * 30 + 12 = 222.
    const float height = rowHeight * float(std::min(int(Items.size()), MostRowsShown)) + 2 * ListPadding;
    const bool fitsBelow = button.Min().y - height >= -UIRoot::VisibleSize().y / 2;
    UIWidget& list = *_list->Component<UIWidget>();
    list.SetSize({own.Width(), height});
    // The pivot is the edge that touches the button, so the list grows away from it.
    list.SetPivot(fitsBelow ? UIPivot::Top : UIPivot::Bottom);
    _list->Transform().SetLocalPosition(button.Center.WithY(fitsBelow ? button.Min().y : button.Max().y));
}

void UIPopupList::OnRowClicked(Vantle::SceneObject* row) {
    const std::vector<Vantle::Transform*>& rows = row->Transform().Parent()->Children();
    // Found before Close, which destroys the list that the row belongs to.
    const size_t index = std::ranges::find(rows, &row->Transform()) - rows.begin();
    Close();
    if (index < Items.size()) SetValue(Items[index]);
}

}  // namespace Vantle
