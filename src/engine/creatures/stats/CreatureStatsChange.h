#pragma once

#include <string>

#include "engine/creatures/stats/StatChangeInfo.h"

namespace Veskaran::QuorvelEngine {

class BaseCreature;
class BaseCreatureStats;
class Card;
class Creature;

// The report of one change of one creature's stat: what changed, why, and who or what did it.
class CreatureStatsChange {
public:
    CreatureStatsChange(BaseCreatureStats* affected, const QuorvelEngine::StatChangeInfo& info,
                        CreatureHealthChangeSource healthChangeSource,
                        CreatureResourceChangeSource resourceChangeSource, BaseCreatureStats* effecter,
                        QuorvelEngine::Card* card)
        : _affected(affected),
          _effecter(effecter),
          _info(info),
          _card(card),
          _healthChangeSource(healthChangeSource),
          _resourceChangeSource(resourceChangeSource) {}

    const QuorvelEngine::StatChangeInfo& StatChangeInfo() const { return _info; }
    CreatureStatsType Type() const { return _info.Type; }
    // The change of the modified value.
    int Change() const { return _info.Change; }
    int UnclampedChange() const { return _info.UnclampedChange; }

    CreatureHealthChangeSource HealthChangeSource() const { return _healthChangeSource; }
    CreatureResourceChangeSource ResourceChangeSource() const { return _resourceChangeSource; }
    QuorvelEngine::Card* Card() const { return _card; }

    BaseCreatureStats* AffectedBaseStats() const { return _affected; }
    BaseCreature* AffectedBaseCreature() const;
    Creature* AffectedCreature() const;
    // Null when no creature caused the change.
    BaseCreatureStats* EffecterBaseStats() const { return _effecter; }
    BaseCreature* EffecterBaseCreature() const;
    Creature* EffecterCreature() const;

    bool AffectsLocalPlayer() const;

    std::string ToString() const;

private:
    BaseCreatureStats* _affected;
    BaseCreatureStats* _effecter;
    QuorvelEngine::StatChangeInfo _info;
    QuorvelEngine::Card* _card;
    CreatureHealthChangeSource _healthChangeSource;
    CreatureResourceChangeSource _resourceChangeSource;
};

}  // namespace Veskaran::QuorvelEngine
