/*
 * Finds slots on the hero shelf and the cards in them, using only the list that the shelf's
 * component returns from Slots. SlotToFill builds on FreeSlot, and the two functions for card
 * widgets build on Slot, so a slot that isn't there comes back as null all the way up.
 */
#include "client/hud/cards/ICardShelf.h"

#include <algorithm>
#include <tuple>

#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

ICardShelf* ICardShelf::Find() { return Vantle::World::Find<ICardShelf>(); }

UICardSlot* ICardShelf::FreeSlot(QuorvelEngine::CardAction kind) const {
    const std::vector<UICardSlot*> slots = Slots(kind);
    const auto free = std::ranges::find_if(slots, &UICardSlot::IsFree);
    return free == slots.end() ? nullptr : *free;
}

UICardSlot* ICardShelf::SlotToFill(QuorvelEngine::CardAction kind) const {
    if (UICardSlot* free = FreeSlot(kind)) return free;
    const std::vector<UICardSlot*> slots = Slots(kind);
    // Slots compare by clinginess, then treasure, then cost, and false sorts before true. A plain
    // card of cost 3 therefore goes before a treasure of cost 1. Among equals the first slot wins.
    const auto least = std::ranges::min_element(slots, {}, [](const UICardSlot* slot) {
        const QuorvelEngine::Card* card = slot->UICard() ? slot->UICard()->Card() : nullptr;
        // A slot that isn't free yet holds no card is awaiting one; it gets the highest flags, so
        // that it is rarely chosen.
        const bool isOnItsWay = !card;
        return std::tuple(isOnItsWay || card->Clingy(),
                          isOnItsWay || card->Type() == QuorvelEngine::CardType::Treasure,
                          isOnItsWay ? 0 : card->Cost().Value);
    });
    return least == slots.end() ? nullptr : *least;
}

UICardSlot* ICardShelf::Slot(QuorvelEngine::CardAction kind, int index) const {
    const std::vector<UICardSlot*> slots = Slots(kind);
    // A negative index turns into a huge size_t, so this one comparison covers both ends.
    return size_t(index) < slots.size() ? slots[size_t(index)] : nullptr;
}

UICardController* ICardShelf::GetCardControllerInSlot(QuorvelEngine::CardAction kind, int index) const {
    const UICardSlot* slot = Slot(kind, index);
    return slot ? slot->UICard() : nullptr;
}

UICardController* ICardShelf::TakeCardControllerFromSlot(QuorvelEngine::CardAction kind, int index) const {
    UICardSlot* slot = Slot(kind, index);
    return slot ? slot->TakeUICard() : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
