#pragma once

#include <any>
#include <string>
#include <vector>

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIControllerSelectionItem;

// A one-line picker: two arrows step through named values and wrap around, as a gamepad does sideways while
// it has selected the picker. Names may be keys. Values are of any type with ==, and are found only by a
// value of the same type. What isn't listed changes nothing.
class UISideScrollingList : public Vantle::SceneBehaviour {
public:
    // After a step, and not after any of the setters.
    Common::WeakEvent<> OnSelectPrevious, OnSelectNext;

    Vantle::WeakReference<Vantle::UIText> Label;
    Vantle::WeakReference<Vantle::UIButton> PreviousButton, NextButton;
    Vantle::WeakReference<UIControllerSelectionItem> ControllerSelectionItem;
    Vantle::Color EnabledColor = Vantle::Color::White, DisabledColor{.5f, .5f, .5f, 1};

    int ItemCount() const { return int(_items.size()); }
    void AddItem(std::string name, std::any item);
    void ClearItems();
    void RemoveItem(int index);
    void RemoveName(std::string_view name) { RemoveItem(IndexOfName(name)); }
    template <class T>
    void RemoveValue(const T& value) {
        RemoveItem(IndexOfValue(value));
    }

    bool ContainsName(std::string_view name) const { return IndexOfName(name) >= 0; }
    template <class T>
    bool ContainsValue(const T& value) const {
        return IndexOfValue(value) >= 0;
    }
    std::string GetItemName(int index) const { return Has(index) ? _items[size_t(index)].Name : ""; }
    template <class T>
    T GetItemValue(int index) const {
        return ValueAt<T>(index) ? *ValueAt<T>(index) : T();
    }
    template <class T>
    void SetItemName(std::string name, const T& item) {
        Rename(IndexOfValue(item), std::move(name));
    }

    int GetCurrentItemIndex() const { return _currentIndex; }
    std::string GetCurrentItemName() const { return GetItemName(_currentIndex); }
    template <class T>
    T GetCurrentItemValue() const {
        return GetItemValue<T>(_currentIndex);
    }
    void SetCurrentIndex(int index);
    void SetCurrentItem(std::string_view name) { SetCurrentIndex(IndexOfName(name)); }
    template <class T>
    void SetCurrentItemForValue(const T& value) {
        SetCurrentIndex(IndexOfValue(value));
    }

    void SetInteractionEnabled(bool enabled);
    void OnClickPreviousButton() { Step(-1); }
    void OnClickNextButton() { Step(1); }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    struct Item {
        std::string Name;
        std::any Value;
    };

    bool Has(int index) const { return index >= 0 && index < ItemCount(); }
    template <class T>
    const T* ValueAt(int index) const {
        return Has(index) ? std::any_cast<T>(&_items[size_t(index)].Value) : nullptr;
    }
    // Both give -1 for none.
    int IndexOfName(std::string_view name) const;
    template <class T>
    int IndexOfValue(const T& value) const {
        for (int i = 0; i < ItemCount(); ++i)
            if (const T* listed = ValueAt<T>(i); listed && *listed == value) return i;
        return -1;
    }
    void Rename(int index, std::string name);
    void Step(int direction);

    std::vector<Item> _items;
    int _currentIndex = 0;
    bool _interactionEnabled = true;

    SAVED_RECORD(UISideScrollingList)
};

}  // namespace Veskaran::QuorvelVantle
