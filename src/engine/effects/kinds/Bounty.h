#pragma once

#include "engine/Forward.h"
#include "engine/effects/SpecialStatus.h"

namespace Veskaran::QuorvelEngine {

// The price on a hero's head.
class Bounty : public SpecialStatusKind<Bounty, SpecialStatusType::Bounty> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    BountyLevel Level() const { return _level; }
    void SetLevel(BountyLevel level);
    // The turn in which the hero last became wanted.
    int ActiveTurnIndex() const { return _activeTurnIndex; }

    // Raises the level to this one at least, unless the hero is immune.
    void Apply(BountyLevel startLevel);
    // Whether that would change anything.
    bool CanRiseTo(BountyLevel startLevel) const;
    void Intensify();
    // Pays the claimer and ends the bounty.
    void Claim(BaseHero* claimer);
    void Clear() { SetLevel(BountyLevel::None); }

    // Status effects, phase and place play no part.
    bool IsAvailable(PhaseType, Tile*) const override { return _level > BountyLevel::None; }
    SpecialStatusCounts SimCounts() const override { return {int(_level)}; }

private:
    void HandleActiveChanged() override;
    void SetSimCounts(const SpecialStatusCounts& counts) override;

    BountyLevel _level = BountyLevel::None;
    int _activeTurnIndex = 0;

    SAVED_CLASS(Bounty)
};

}  // namespace Veskaran::QuorvelEngine
