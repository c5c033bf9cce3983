#include "engine/cards/PlayedCardData.h"

#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

Creature* PlayedCardData::SourceCreature() const { return dynamic_cast<Creature*>(SourceBaseCreature); }
Creature* PlayedCardData::TargetCreature() const { return dynamic_cast<Creature*>(TargetBaseCreature); }

}  // namespace Veskaran::QuorvelEngine
