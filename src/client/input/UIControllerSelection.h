#pragma once

#include <optional>

#include "client/input/InputEnums.h"
#include "common/messaging/MessageRegister.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UIControllerSelectionItem;

ENUM(UIControllerSelectionMode, int, None, Vertical, Horizontal, Advanced)
ENUM(UIControllerSelectionInputType, int, DPad = 1, AnalogLeftStick = 2, AnalogRightStick = 4, Bumpers = 8,
     VitaBumpers = 16, DPadAndLeftStick = DPad | AnalogLeftStick)
ENUM_FLAGS(UIControllerSelectionInputType)
ENUM(UIControllerDirection, int, None, Left, Right, Up, Down)

// Lets the gamepad walk the items of a menu and click them. Navigation is off until the menu's owner turns it
// on.
class UIControllerSelection : public Vantle::SceneBehaviour {
public:
    using Item = UIControllerSelectionItem;

    // Held by whoever needs the sticks for itself, as the board's free camera does.
    inline static Vantle::HoldCounter SticksTaken{nullptr};

    UIControllerSelectionMode Mode = UIControllerSelectionMode::None;
    UIControllerSelectionInputType InputType = UIControllerSelectionInputType::DPad;
    // Every move also clicks, as for tabs.
    bool SendOnClickMessage = false;
    UIControllerDirection LastDirection = UIControllerDirection::None;

    // Enabled is about navigation, not about whether the component runs.
    bool Enabled() const { return _isNavigating; }
    void SetEnabled(bool enabled);
    // Stops reading the gamepad, and keeps the selection, or takes it back from what lay over the menu.
    void SetInputEnabled(bool enabled);

    void AddItem(Item& item);
    void ClearItems();
    Item* CurrentItem() const { return _currItem; }
    Item* StartItem() const { return _startItem; }

    // An item of another menu resets the selection.
    void SetSelection(Item* item);
    void SetSelection(int index);
    void ResetSelection();

    // Whether the selection moved: not to an item that is missing, disabled, inactive or selected already.
    bool Move(Item* item);
    // Both wrap around.
    bool MoveNext() { return MoveAlong(1); }
    bool MovePrevious() { return MoveAlong(-1); }
    void MoveNow(Item& item);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnControlSchemesChanged();
    bool IsSteering() const;
    void TakeSelection();
    void Select(Item& item);
    void ForgetEndedItems();
    std::optional<int> IndexOf(const Item* item) const;
    bool MoveAlong(int step);
    bool MoveTowards(UIControllerDirection direction);
    std::optional<Vantle::Vector2> ReadRequest();
    void ReadSelectButton();
    // Items that the right stick goes through are only explained, and none is until the stick asks for it.
    bool IsForReading() const { return InputType == UIControllerSelectionInputType::AnalogRightStick; }
    void EndReading() const;

    std::vector<Vantle::WeakReference<Item>> _items;  // in their order
    Vantle::WeakReference<Item> _startItem, _currItem;
    int _bumperRepeatCount = 0;
    float _bumperValue = 0;
    bool _isNavigating = false;  // "IsNavigating": true for a menu that is walked whenever it shows
    bool _checkInput = true;
    uint64_t _tickWasEnabled = 0;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIControllerSelection)
};

}  // namespace Veskaran::QuorvelVantle
