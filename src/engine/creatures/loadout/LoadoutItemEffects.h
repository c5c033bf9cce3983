#pragma once

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// Applies the effects of the loadout items that a creature is given. They last; nothing here takes them back.
class LoadoutItemEffects {
public:
    explicit LoadoutItemEffects(BaseCreature* creature) : _creature(creature) {}

    void EquipLoadoutItemEffect(const LoadoutItem* loadoutItem);

private:
    BaseCreature* _creature;
};

}  // namespace Veskaran::QuorvelEngine
