#pragma once

#include <string>

#include "engine/Forward.h"
#include "engine/creatures/stats/StatChangeInfo.h"

namespace Veskaran::QuorvelEngine {

// Why a stat changes, and who or what does it.
struct StatChangeCause {
    CreatureHealthChangeSource HealthSource{};      // for Health
    CreatureResourceChangeSource ResourceSource{};  // for every other stat, and for Health that is a price
    BaseCreatureStats* Effecter = nullptr;          // null when no creature does it
    QuorvelEngine::Card* Card = nullptr;
    const QuorvelEngine::LoadoutItem* LoadoutItem = nullptr;
    bool TriggersDeath = true;  // whether the loss of the last Health kills at once
};

// The report of one change of one creature's stat: what changed, why, and who or what did it.
class CreatureStatsChange {
public:
    CreatureStatsChange(BaseCreatureStats* affected, const QuorvelEngine::StatChangeInfo& info,
                        const StatChangeCause& cause)
        : _affected(affected), _info(info), _cause(cause) {}

    const QuorvelEngine::StatChangeInfo& StatChangeInfo() const { return _info; }
    CreatureStatsType Type() const { return _info.Type; }
    // The change of the modified value.
    int Change() const { return _info.Change; }
    int UnclampedChange() const { return _info.UnclampedChange; }

    CreatureHealthChangeSource HealthChangeSource() const { return _cause.HealthSource; }
    CreatureResourceChangeSource ResourceChangeSource() const { return _cause.ResourceSource; }
    QuorvelEngine::Card* Card() const { return _cause.Card; }
    const QuorvelEngine::LoadoutItem* LoadoutItem() const { return _cause.LoadoutItem; }

    BaseCreatureStats* AffectedBaseStats() const { return _affected; }
    BaseCreature* AffectedBaseCreature() const;
    Creature* AffectedCreature() const;
    // Null when no creature caused the change.
    BaseCreatureStats* EffecterBaseStats() const { return _cause.Effecter; }
    BaseCreature* EffecterBaseCreature() const;
    Creature* EffecterCreature() const;

    bool AffectsLocalPlayer() const;

    std::string ToString() const;

private:
    BaseCreatureStats* _affected;
    QuorvelEngine::StatChangeInfo _info;
    StatChangeCause _cause;
};

}  // namespace Veskaran::QuorvelEngine
