#include "client/hud/cards/ICardShelf.h"

#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

ICardShelf* ICardShelf::Find() { return Vantle::World::Find<ICardShelf>(); }

UICardSlot* ICardShelf::Slot(QuorvelEngine::CardAction kind, int index) const {
    const std::vector<UICardSlot*> slots = Slots(kind);
    return size_t(index) < slots.size() ? slots[size_t(index)] : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
