#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/Forward.h"
#include "engine/ai/simulation/SimCreatureStats.h"
#include "engine/ai/simulation/SimCreatureStatusEffectManager.h"
#include "engine/ai/simulation/SimSpecialStatusManager.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

class SimDiceRollConfig;

struct SimCreatureState {
    Pos MapPos;
    Pos LastPos;
    size_t ForcedMovementCount;
    float EstimatedOpponentChangeScore;
    size_t BorrowedCount;
};

// The copy of a creature. Where one in play sends an event or waits for the views, it goes on at once; what
// it can't play out (being pushed somewhere, what it does to others) it adds to its score as an estimate.
class SimCreature final : public BaseCreature, public SimChangeStack<SimCreatureState, SimCreatureChange> {
public:
    // The copy of a creature that no player controls, scored by the usual weights.
    SimCreature(NewAIPlayer& aiPlayerOwner, Creature& creature, QuorvelEngine::TurnState turnState);
    // The copy of a hero's creature. Its player's copy brings it up to date.
    SimCreature(NewAIPlayer& aiPlayerOwner, Creature& creature, QuorvelEngine::SimHero* simHero,
                QuorvelEngine::TurnState turnState, const NewAIConfig& aiConfig);

    // The top of this copy's tree, where levels are opened: its player's copy, or else itself.
    Simulatable& Root();
    // The region of the objects that the rules make on the copy's behalf.
    Common::ObjectRegion& Objects() const;
    QuorvelEngine::SimCreatureStats& SimCreatureStats() const { return *_stats; }

    Creature* RealCreature() override { return &_realCreature; }
    // The other creature's copy. Reverting this copy's open level also undoes what happens to that one.
    BaseCreature* Counterpart(BaseCreature* other) override;
    QuorvelEngine::BaseCreatureStats* BaseCreatureStats() const override { return _stats.get(); }
    QuorvelEngine::StatusEffectManager* StatusEffectManager() const override {
        return _statusEffectManager.get();
    }
    QuorvelEngine::BaseSpecialStatusManager* BaseSpecialStatusManager() const override {
        return _specialStatusManager.get();
    }
    QuorvelEngine::BaseHero* BaseHero() const override;
    QuorvelEngine::TurnState TurnState() const override { return _turnState; }
    void SetTurnState(QuorvelEngine::TurnState turnState) override { _turnState = turnState; }
    bool IsLocalNetworkPlayer() const override { return false; }
    bool IsLocalHumanPlayer() const override { return false; }
    using BaseCreature::FindDayNightBonusStatusEffect;

    // Estimates.
    void AddEstimatedForcedMovementScore(float score, float chance);
    void AddEstimatedOpponentChangeScore(float score, float chance) {
        _estimatedOpponentChangeScore += score * chance;
    }
    // Adds what the action does to the score of the opponent's copy, which is as before afterwards.
    void EstimateOpponentChange(Creature* opponent, const std::function<void(SimCreature& opponent)>& action);
    // Whether the copy just tries out a tile that it may be pushed onto.
    bool IsEstimatingForcedMovement() const { return _isEstimatingForcedMovement; }

    // Cards, perils and death.
    void TakePerilEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                         const PrecalculatedEffects& precalculatedEffects,
                         CardEffectTransactionPtr onCompleteTransaction, TileEncounter* perilTileEncounter,
                         int perilFailAmount) override;
    bool IsInPeril() const override { return _isInPeril; }
    void OnBeginPerilChallenge(BaseDiceRollConfig* diceRollConfig) override;
    void OnEndPerilChallenge() override;
    void Kill(CreatureHealthChangeSource healthChangeSource) override;
    void BeginDeath(bool processEffects, std::function<void()> onComplete,
                    CreatureHealthChangeSource healthChangeSource) override;
    void EndDeath(std::function<void()> onComplete) override;

    // Combat. Starting one builds both pools, estimates the opponent's roll and leaves it at that: the
    // attacker goes on as if it had won, and the fight is judged as a step of its own.
    void StartCombat(Creature* defender,
                     std::function<void(CombatResult*)> handleCombatResultAction) override;
    void StartCombatAsDefender(Creature* attacker);
    // The pool of the combat that it was last in.
    SimDiceRollConfig* CurrentDiceRollConfig() const { return _currentDiceRollConfig; }
    // Back into the combat that the pool was built for, and out of it without a result.
    void ResumeCombat(SimDiceRollConfig* diceRollConfig);
    void LeaveCombat();
    bool IsInCombat() const override { return _isInCombat; }
    BaseDiceRollConfig* CurrentBaseDiceRollConfig() const override;
    void SetCurrentBaseDiceRollConfig(BaseDiceRollConfig* diceRollConfig) override;
    CombatConfig* CreateCombatConfig(CombatRole combatRole, CombatantType combatantType, bool isRollAuthority,
                                     BaseCreature* opponent, PhaseType phase, bool ambushed) override;
    void CopyCombatItem(BaseCreature*, Card* item) override { OnCopyCombatItem(item); }
    void OnBeginCombat(CombatConfig* combatConfig) override;
    void CompleteCardBurning(CardBurnContext context) override;
    void OnEndCombat(CombatResult* result) override;

    // Moving and tiles.
    bool CheckMoveTo(Tile* tile) const override;
    void BeginMove(Pos newPos, CreatureMoveType moveType, TransactionPtr moveCompleteTransaction) override;
    void EndMove(TransactionPtr moveCompleteTransaction) override;
    void SwapTile(Creature* target, QuorvelEngine::InstanceId tileEncounterInstanceId,
                  TransactionPtr networkEventProcessedTransaction) override;
    void Teleport(Tile*) override {}
    void SpawnSpiritStone(Tile*) override {}
    using BaseCreature::PushbackSync;
    bool PushbackSync(std::vector<Pos> pushbackPositions, Pos preferredPos, CreatureMoveType moveType,
                      TileEncounter* parentTileEncounter, bool shouldRout) override;
    void Rout(const std::vector<Pos>& validRoutPositions, TileEncounter* parentTileEncounter) override;
    void Routed(Pos towardPos, TransactionPtr moveTransaction, TransactionPtr networkTransaction) override;
    void ApplyTileEnterEffects(Tile* tile, int actionPointsSpent,
                               TransactionPtr completeTransaction) override;
    void AddSpecialStatusesToAdjacentCreature(Creature* creature) override;
    void TerroriseSettlement(Tile* tile, SettlementOwnerChangeSource source,
                             TransactionPtr terroriseTransaction) override;
    void FortifySettlement(Tile* tile, SettlementFortificationType, TransactionPtr) override {
        OnFortificationChanged(tile);
    }
    void UnfortifySettlement(Tile* tile, TransactionPtr) override { OnFortificationChanged(tile); }

private:
    void RunCombat(SimCreature& attacker, SimCreature& defender);
    void RunInitialCombatSim();
    TileEncounterResult AddForcedMovementScoreForTile(Tile* tile, float chance);
    void OnFortificationChanged(const Tile* tile);

    void CopyLiveState() override;
    void SaveState(SimCreatureState& state) const override;
    void RestoreState(const SimCreatureState& state) override;
    SimCreatureChange ChangeSince(const SimCreatureState& state) const override;
    void Redo(const SimCreatureChange& change, Tile* tile) override;
    void FillOwnScore(SimScore& score) const override;

    NewAIPlayer& _aiPlayerOwner;
    Creature& _realCreature;
    QuorvelEngine::SimHero* _simHero;
    QuorvelEngine::TurnState _turnState;
    std::unique_ptr<QuorvelEngine::SimCreatureStats> _stats;
    std::unique_ptr<SimCreatureStatusEffectManager> _statusEffects;
    std::unique_ptr<QuorvelEngine::StatusEffectManager> _statusEffectManager;
    std::unique_ptr<SimSpecialStatusManager> _specialStatusManager;

    std::vector<float> _estimatedForcedMovementScorePerTile;
    float _estimatedOpponentChangeScore = 0;
    bool _isEstimatingForcedMovement = false;
    // Other copies on which it has opened a level, to be closed with its own.
    std::vector<Simulatable*> _borrowed;

    bool _isInCombat = false;
    bool _isInPeril = false;
    SimDiceRollConfig* _currentDiceRollConfig = nullptr;
    Combat* _simCombat = nullptr;  // the one that it has started, while that runs
};

}  // namespace Veskaran::QuorvelEngine
