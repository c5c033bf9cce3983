#pragma once

#include <vector>

#include "engine/combat/BaseDiceRollConfig.h"

namespace Veskaran::QuorvelEngine {

// The dice pool of a copy: the rules of a live pool without its messages, and an estimate in place of a roll.
class SimDiceRollConfig final : public BaseDiceRollConfig {
public:
    // The number of trial rolls for an estimate.
    static constexpr int CombatSimCount = 50;

    SimDiceRollConfig(QuorvelEngine::BaseCreature* creature, CombatConfig* fighter, PhaseType phase);
    SimDiceRollConfig(QuorvelEngine::BaseCreature* creature, PerilChallenge* perilChallenge, PhaseType phase);

    // How many of the dice come from the stat, and how many from the difference in Rot.
    int StatDiceCount() const { return _statDiceCount; }
    int RotDiceCount() const { return _rotDiceCount; }

    void AddDice(DiceSource source, CombatantType sourceCombatant, int count) override;
    void AddExtraLockedDice(DiceSource source, const std::vector<DiceSymbol>& symbols) override;
    void AddExtraLockedResolutions(DiceSource source,
                                   const std::vector<DiceResolution>& resolutions) override;
    void ResolveBurnDie(Card* card) override;

    // Resolves the unrolled dice of a combat pool as they come up most often. Explode dice aren't rolled.
    void CalculateMostLikelyResults();

private:
    void AddSimResolutions(const std::vector<DiceResolution>& resolutions);

    int _statDiceCount = 0;
    int _rotDiceCount = 0;
};

// For the first, second, third ... hit (or block) of many rolls, how often it was of each kind.
class ResolutionTally {
public:
    void IncrementTotalResults(const std::vector<DiceResolution>& roll);
    // Without the places that most rolls haven't filled at all. Of equally frequent kinds the first counted
    // wins.
    std::vector<DiceResolution> MostLikelyResults() const;

private:
    int _rollCount = 0;
    std::vector<Common::OrderedMap<DiceResolution, int>> _slots;
};

}  // namespace Veskaran::QuorvelEngine
