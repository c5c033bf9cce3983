#pragma once

#include <vector>

#include "engine/effects/SpecialStatus.h"

namespace Veskaran::QuorvelEngine {

// Conceals its creature from everybody, or by pact from one hero. Once broken it comes back with the end of
// the creature's next move.
class Stealth : public SpecialStatusKind<Stealth, SpecialStatusType::Stealth> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    void BreakStealth();
    // Whether a pact conceals the creature from this one.
    bool IsStealthedAgainstCreature(const QuorvelEngine::BaseCreature* creature) const;

    void OnPhaseStart(PhaseType phase) override;
    void EndMove() override;
    void TileSwitched() override;
    void GainPact(PactEffect* pact) override;
    void LosePact(PactEffect* pact) override;
    SpecialStatusCounts SimCounts() const override { return {_stealthBroken}; }

private:
    void SetSimCounts(const SpecialStatusCounts& counts) override { _stealthBroken = counts[0] > 0; }

    const QuorvelEngine::BaseCreature* ConcealedFrom(PactEffect* pact) const;

    bool _stealthBroken = false;
    std::vector<InstanceId> _stealthedAgainstCreatures;

    SAVED_CLASS(Stealth)
};

}  // namespace Veskaran::QuorvelEngine
