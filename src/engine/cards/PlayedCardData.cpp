#include "engine/cards/PlayedCardData.h"

namespace Veskaran::QuorvelEngine {

Creature* PlayedCardData::SourceCreature() const { return nullptr; }
Creature* PlayedCardData::TargetCreature() const { return nullptr; }

}  // namespace Veskaran::QuorvelEngine
