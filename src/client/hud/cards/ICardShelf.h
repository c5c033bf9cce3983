#pragma once

#include <functional>
#include <vector>

#include "engine/Forward.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UICardController;
class UICardSlot;

// What cards need of the hero shelf, whose component derives from this. Where a scene has none, nothing can
// be equipped by hand, and what the rules equip isn't shown.
class ICardShelf {
public:
    // Held while a card of the hand is raised: the gamepad's buttons are for that.
    inline static Vantle::HoldCounter RaisedCards{nullptr};

    // The widget that is to fly into its slot when the rules equip its card.
    Vantle::WeakReference<UICardController> CardWaitingToEquip;

    // Null in a scene without one.
    static ICardShelf* Find();

    // From the moment at which it begins to open.
    virtual bool IsOpen() const = 0;
    virtual bool ShowingLocalPlayerCreature() const = 0;
    virtual bool IsShowingInventory() const = 0;
    // The slots for followers or for equipment, by their index.
    virtual std::vector<UICardSlot*> Slots(QuorvelEngine::CardAction kind) const = 0;

    // Both show the local hero's inventory at full distance: the first by itself, the second only to be
    // watched.
    virtual void OpenForDraggedCard() = 0;
    virtual void OpenForPresentation(std::function<void()> onOpen) = 0;
    virtual void Close() = 0;
    virtual void OnShelfPressedOrDragged() = 0;

    // The first in which no card lies, and for which none is under way. Null if there is none.
    UICardSlot* FreeSlot(QuorvelEngine::CardAction kind) const;
    // The slot to fill with a new card: a free one, or else the one whose card would be missed least. Null if
    // there are none at all.
    UICardSlot* SlotToFill(QuorvelEngine::CardAction kind) const;
    // Null for an index that has none.
    UICardSlot* Slot(QuorvelEngine::CardAction kind, int index) const;
    // Null where no card lies. The widget that is taken is the caller's.
    UICardController* GetCardControllerInSlot(QuorvelEngine::CardAction kind, int index) const;
    UICardController* TakeCardControllerFromSlot(QuorvelEngine::CardAction kind, int index) const;

protected:
    ~ICardShelf() = default;
};

}  // namespace Veskaran::QuorvelVantle
