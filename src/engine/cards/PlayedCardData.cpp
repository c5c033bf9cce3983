#include "engine/cards/PlayedCardData.h"

#include <utility>

#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

Creature* PlayedCardData::SourceCreature() const { return dynamic_cast<Creature*>(SourceBaseCreature); }
Creature* PlayedCardData::TargetCreature() const { return dynamic_cast<Creature*>(TargetBaseCreature); }

CardAtWork::CardAtWork(PlayedCardData& play) : _play(play), _before(std::exchange(_current, this)) {
    _messages.Add<CreatureStats::Message::ChangeStats>(this, &CardAtWork::OnChangeStats);
}

void CardAtWork::OnChangeStats(const CreatureStatsChange& change) {
    if (_current == this && IsCauseOf(change)) _play.Changes.push_back(change);
}

}  // namespace Veskaran::QuorvelEngine
