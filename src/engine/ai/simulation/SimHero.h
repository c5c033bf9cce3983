/*
 * Declares a hero that exists only inside a simulation. As a BaseHero it takes the calls of the
 * rules, and as a SimChangeStack it can save, restore, compare and score what they did to it. What
 * changes in the hero itself lies in one small struct, while its creature and its pacts are
 * separate objects that it owns and that keep their own state.
 */
#pragma once

#include "engine/ai/simulation/SimCreature.h"
#include "engine/ai/simulation/SimHeroPactManager.h"
#include "engine/creatures/BaseHero.h"

namespace Veskaran::QuorvelEngine {

// Declared and not included, because SimPlayer.h includes this header to hold a SimHero by value.
class SimPlayer;

// Counted from the start of the simulation, whatever the hero in play owns.
struct SimHeroState {
    int SettlementCount = 0;
    // Can hold fractions, and is scored with the same weight as the counted settlements.
    float EstimatedSettlementCount = 0;
    bool HasWonGame = false;
};

// The copy of a hero. It scores settlements, a victory, and how near it has come to its player's goal.
class SimHero final : public BaseHero, public SimChangeStack<SimHeroState, SimHeroChange> {
public:
    SimHero(NewAIPlayer& aiPlayerOwner, QuorvelEngine::SimPlayer& simPlayer, Hero& hero, TurnState turnState,
            const NewAIConfig& aiConfig);

    Hero& RealHero() const { return _realHero; }
    QuorvelEngine::SimPlayer& SimPlayer() const { return _simPlayer; }
    QuorvelEngine::SimCreature& SimCreature() const { return *_simCreature; }

    QuorvelEngine::BaseCreature* BaseCreature() const override { return _simCreature.get(); }
    QuorvelEngine::BasePlayer* BasePlayer() const override;
    SimHeroPactManager* BaseHeroPactManager() const override { return _pactManager.get(); }

    // Gives the count within the simulation: a hero who owns 4 settlements in play still starts at
    // 0 here.
    int ActualSettlementCount() const override { return _state.SettlementCount; }
    void SetActualSettlementCount(int count) override { _state.SettlementCount = count; }
    void CaptureSettlement(Tile* tile, SettlementOwnerChangeSource source,
                           TransactionPtr captureTransaction) override;
    void Banish(QuorvelEngine::BaseCreature* target, TransactionPtr completeBanishTransaction) override;
    void Explore(Tile* tile, TileEncounter* tileEncounter, PhaseType phase,
                 std::function<void()> onComplete) override;
    void EncounterQuest(Quest*, std::function<void()> onComplete) override { onComplete(); }
    void FickleSwap(Card* fickleCard, std::vector<Hero*> adjacentHeroes,
                    TransactionPtr fickleSwapTransaction) override;

private:
    void CopyLiveState() override {}
    void SaveState(SimHeroState& state) const override { state = _state; }
    void RestoreState(const SimHeroState& state) override { _state = state; }
    SimHeroChange ChangeSince(const SimHeroState& state) const override;
    void Redo(const SimHeroChange& change, Tile* tile) override;
    void FillOwnScore(SimScore& score) const override;

    Hero& _realHero;
    QuorvelEngine::SimPlayer& _simPlayer;
    // Destroyed after _pactManager, whose pacts are created in this creature's Objects().
    std::unique_ptr<QuorvelEngine::SimCreature> _simCreature;
    std::unique_ptr<SimHeroPactManager> _pactManager;
    SimHeroState _state;
};

}  // namespace Veskaran::QuorvelEngine
