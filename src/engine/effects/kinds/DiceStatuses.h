#pragma once

#include "engine/effects/SpecialStatus.h"

// The statuses that change a creature's dice.
namespace Veskaran::QuorvelEngine {

// Mountains and fortified settlements give their defender a shield.
class HigherGround : public SpecialStatusKind<HigherGround> {
public:
    explicit HigherGround(QuorvelEngine::BaseCreature* creature)
        : SpecialStatusKind(SpecialStatusType::HigherGround, creature) {}

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void SettlementFortifiedChanged() override { UpdateActive(); }
    void BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) override;

private:
    HigherGround() = default;
    SAVED_CLASS(HigherGround)
};

// An intimidated creature rolls a die less.
class Intimidated : public SpecialStatusKind<Intimidated> {
public:
    explicit Intimidated(QuorvelEngine::BaseCreature* creature)
        : SpecialStatusKind(SpecialStatusType::Intimidated, creature) {}

    void BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) override;

private:
    Intimidated() = default;
    SAVED_CLASS(Intimidated)
};

}  // namespace Veskaran::QuorvelEngine
