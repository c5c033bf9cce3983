#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "engine/effects/SpecialStatus.h"

namespace Veskaran::QuorvelEngine {

// The positions that a hero sees into, whoever hides there. While in force it covers the hero's surroundings;
// status effects and pacts add others, with or without it.
class Scout : public SpecialStatusKind<Scout, SpecialStatusType::Scout> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    // Each position with the number of sources that cover it.
    const Common::OrderedMap<Pos, int>& ScoutedPositions() const { return _scoutedPositions; }
    bool HasScoutedPos(Pos pos) const { return _scoutedPositions.Contains(pos); }
    bool HasScoutedTile(const Tile* tile) const;
    void ScoutPositionAndAdjacentPositions(Pos pos);
    void UnscoutPositionAndAdjacentPositions(Pos pos);

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void CheckStatus(StatusEffect* effect) override;
    void BeginMove() override;
    void EndMove() override;
    void BeginDeath() override { SetIsActive(false); }
    void EndDeath() override { UpdateActive(); }
    void GainPact(PactEffect* pact) override;
    void LosePact(PactEffect* pact) override;
    void OnCreatureBeginMove(Creature* creature) override;
    void OnCreatureEndMove(Creature* creature) override;
    void RevertSimSpecialStatusChange(const SpecialStatusCounts& countsBefore, bool wasActive) override;

private:
    void HandleActiveChanged() override;
    void ScoutPosition(Pos pos);
    void UnscoutPosition(Pos pos);
    // Whether a pact shows the hero what surrounds that creature.
    bool SeesPartner(const QuorvelEngine::BaseCreature* creature) const;
    // Has what is scouted around a creature follow it: at the start of a move it loses what is left behind,
    // at the end it gains what is new, and what both places share stays scouted.
    void LeaveBehind(const QuorvelEngine::BaseCreature* creature);
    void Follow(const QuorvelEngine::BaseCreature* creature);
    void Cover(const QuorvelEngine::BaseCreature* creature, const std::vector<Pos>& positions);
    void FollowPartner(const PactEffect* pact);

    Common::OrderedMap<Pos, int> _scoutedPositions;
    // The tiles that are scouted around each creature that the hero watches.
    Common::OrderedMap<InstanceId, std::vector<Pos>> _surroundings;

    SAVED_CLASS(Scout)
};

}  // namespace Veskaran::QuorvelEngine
