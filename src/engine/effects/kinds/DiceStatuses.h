#pragma once

#include "engine/effects/SpecialStatus.h"

// The statuses that change a creature's dice.
namespace Veskaran::QuorvelEngine {

// Mountains and fortified settlements give their defender a shield.
class HigherGround : public SpecialStatusKind<HigherGround, SpecialStatusType::HigherGround> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void SettlementFortifiedChanged() override { UpdateActive(); }
    void BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) override;

    SAVED_CLASS(HigherGround)
};

// An intimidated creature rolls a die less.
class Intimidated : public SpecialStatusKind<Intimidated, SpecialStatusType::Intimidated> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    void BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) override;

    SAVED_CLASS(Intimidated)
};

}  // namespace Veskaran::QuorvelEngine
