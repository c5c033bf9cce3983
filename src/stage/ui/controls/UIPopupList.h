#pragma once

#include "stage/ui/controls/UIButton.h"

namespace Vantle {

// A button that shows one of several items, and opens a list of all to choose from. A gamepad steps on to the
// next item instead.
class UIPopupList : public UIButton {
public:
    // After every change, by the player or by SetValue.
    Veskaran::Common::WeakEvent<> Changed;

    std::vector<std::string> Items;
    // The list has a widget, a scroll view, and a child "Outside" that covers the screen; a row is a toggle.
    Prefab List, Row;
    int MostRowsShown = 7;
    float ListPadding = 6;

    const std::string& Value() const { return _value; }
    void SetValue(std::string_view value);
    // Of the value among the items, or -1.
    int Index() const;

    bool IsOpen() const { return bool(_list); }
    void Close();

protected:
    void Activate() override;
    void OnWake() override;
    void OnDisable() override;

private:
    // The height of a row.
    float AddRows(Vantle::Transform& content);
    void PlaceList(float rowHeight) const;
    void OnRowClicked(Vantle::SceneObject* row);
    void OnOutsideClicked(Vantle::SceneObject*) { Close(); }

    std::string _value;
    WeakReference<Vantle::SceneObject> _list;

    SAVED_RECORD(UIPopupList)
};

}  // namespace Vantle
