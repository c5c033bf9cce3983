#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/effects/SpecialStatus.h"

// The statuses of hero powers that build something up and spend it.
namespace Veskaran::QuorvelEngine {

// Every spell adds 1 Fight until the end of the hero's next turn, or until it is used in a combat.
class Scarcasting : public SpecialStatusKind<Scarcasting, SpecialStatusType::Scarcasting> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    int CurrentFightBonus() const { return _currentFightBonus; }

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    int GetTemporaryStatChange(CreatureStatsType type) const override;
    void OnTurnStart() override;
    void OnTurnEnd() override;
    void BeginDeath() override { ClearBonus(); }
    void EndCombat() override { ClearBonus(); }
    bool GrowsBy(const Card& card) const override;
    void Grow() override;
    SpecialStatusCounts SimCounts() const override { return {_bonusOfThisTurn, _bonusOfNextTurn}; }
    float GetScore(const NewAIConfig& aiConfig) const override {
        return float(_currentFightBonus) * SpecialStatus::GetScore(aiConfig);
    }

private:
    void ClearBonus();
    void BuffUpdated();
    void SetSimCounts(const SpecialStatusCounts& counts) override;

    int _bonusOfThisTurn = 0;  // runs out at the end of the hero's turn
    int _bonusOfNextTurn = 0;  // gained since the hero's turn started
    int _currentFightBonus = 0;

    SAVED_CLASS(Scarcasting)
};

// Trickery by day strengthens the clan's bonus until the night is over.
class StreetQueen : public SpecialStatusKind<StreetQueen, SpecialStatusType::StreetQueen> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    int ClanAffinityBonus() const { return _clanAffinityBonus; }

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void OnPhaseStart(PhaseType phase) override;
    void OnPhaseEnd(PhaseType phase) override;
    bool GrowsBy(const Card& card) const override;
    void Grow() override;
    SpecialStatusCounts SimCounts() const override { return {_clanAffinityBonus}; }

private:
    void SetSimCounts(const SpecialStatusCounts& counts) override { _clanAffinityBonus = counts[0]; }

    int _clanAffinityBonus = 0;

    SAVED_CLASS(StreetQueen)
};

// Between its turns, a hero that has hunkered down shoots whoever moves next to it.
class Cannoneer : public SpecialStatusKind<Cannoneer, SpecialStatusType::Cannoneer> {
public:
    static constexpr int Damage = 1;

    using SpecialStatusKind::SpecialStatusKind;

    bool ShouldActivate(const QuorvelEngine::BaseCreature* creature, CreatureMoveType moveType,
                        const Tile* moveTile) const;
    void PreActivate();
    void Activate(QuorvelEngine::BaseCreature* creature);

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void OnTurnStart() override { StandUp(); }
    void ApplyEndTurnEffects(bool turnInterrupted, const TransactionPtr& applyTransaction) override;
    void BeginMove() override { StandUp(); }
    void BeginDeath() override { StandUp(); }
    SpecialStatusCounts SimCounts() const override { return {_hunkered}; }

private:
    void StandUp();
    void SetSimCounts(const SpecialStatusCounts& counts) override { _hunkered = counts[0] > 0; }

    bool _hunkered = false;

    SAVED_CLASS(Cannoneer)
};

// On its turn the hero may devour spells; their symbols are brewed into a new card when the turn ends.
class CauldronCrone : public SpecialStatusKind<CauldronCrone, SpecialStatusType::CauldronCrone> {
public:
    static constexpr int DevourMagicCost = 1;

    using SpecialStatusKind::SpecialStatusKind;

    const std::vector<DiceSymbol>& BrewedSymbols() const { return _brewedSymbols; }
    bool Takes(const Card& card) const;
    void DevourCard(const Card* card);

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void OnTurnStart() override { UpdateActive(); }
    void ApplyEndTurnEffects(bool turnInterrupted, const TransactionPtr& applyTransaction) override;

private:
    void Brew(const TransactionPtr& brewTransaction);

    std::vector<DiceSymbol> _brewedSymbols;

    SAVED_CLASS(CauldronCrone)
};

}  // namespace Veskaran::QuorvelEngine
