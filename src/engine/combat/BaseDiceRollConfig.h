#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Forward.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelEngine {

// The dice pool of one creature for one combat or peril challenge. A die waits unrolled, may be reserved for
// a card to be burned, rolls and is resolved; some results earn explode dice. Locked dice are resolved when
// they are added and belong to no count.
class BaseDiceRollConfig {
public:
    BaseDiceRollConfig(QuorvelEngine::BaseCreature* creature, std::unique_ptr<DiceRollResolver> rollResolver);
    virtual ~BaseDiceRollConfig();

    // Null once the creature has left the board during its combat.
    QuorvelEngine::BaseCreature* BaseCreature() const { return _baseCreature; }
    void ClearBaseCreature() { _baseCreature = nullptr; }
    DiceRollResolver* RollResolver() { return _rollResolver.get(); }
    const DiceRollResolver* RollResolver() const { return _rollResolver.get(); }
    const std::vector<DiceSymbol>& ExtraLockedDice() const { return _extraLockedDice; }

    int UnrolledCount() const { return _unrolledCount; }
    int PendingExplodeCount() const { return _pendingExplodeCount; }
    int ReservedForBurningCount() const { return _reservedForBurningCount; }
    int RollingCount() const { return _rollingCount; }
    int UnresolvedCount() const {
        return _unrolledCount + _pendingExplodeCount + _reservedForBurningCount + _rollingCount;
    }
    int ExplodePoolCount() const { return _explodePoolCount; }

    // From then on no more cards may be burned into the pool.
    bool DiceLaunched() const { return _diceLaunched; }
    // A quick roll is on its way to the peers.
    bool IsLaunchPending() const { return _isLaunchPending; }
    bool ReadyToExplode() const { return _readyToExplode; }
    void EnableExplodes() { _readyToExplode = true; }
    void DisableExplodes() { _readyToExplode = false; }

    bool IsFinished() const;
    // Whether explode dice wait or may still be earned.
    bool CouldHaveExplodes() const;
    bool NeedsExplodeRoll() const;
    // Whether this is the King's pool and gained dice that he rolls once his opponent has finished.
    bool NeedsReroll() const;

    // Scripted results, used before any die is drawn.
    const std::vector<DiceSymbol>& PresetRollResults() const { return _presetRollResults; }
    void SetPresetRollResults(std::vector<DiceSymbol> results) { _presetRollResults = std::move(results); }
    std::optional<DiceSymbol> TakePresetRollResult();

    // Announce whose doing the next changes of the pool are.
    virtual void BeginApplyCard(Card* card, QuorvelEngine::BaseCreature* sourceCreature,
                                CombatantType sourceCombatant);
    virtual void BeginApplyLoadoutItem(const LoadoutItem* loadoutItem,
                                       QuorvelEngine::BaseCreature* affectedCreature,
                                       CombatantType sourceCombatant);
    virtual void BeginApplySpecialStatus(SpecialStatus* specialStatus, CombatantType sourceCombatant);

    virtual void AddDice(DiceSource source, CombatantType sourceCombatant, int count);
    virtual void AddRotDice(CombatantType sourceCombatant, int primaryCombatantRot,
                            int secondaryCombatantRot);
    // Takes at most the dice that are still unrolled; returns how many.
    virtual int RemoveDice(DiceSource source, CombatantType sourceCombatant, int count);
    virtual void AddExplodeDice(DiceSource source, CombatantType sourceCombatant, int count);
    virtual void AddExtraLockedDice(DiceSource source, const std::vector<DiceSymbol>& symbols) = 0;
    virtual void AddExtraLockedResolutions(DiceSource source,
                                           const std::vector<DiceResolution>& resolutions) = 0;

    virtual void ReserveDieForBurning();
    // Frees the die that was reserved for a card, since the card wasn't burned after all.
    void ReleaseReservedDie();
    // A burned card takes the place of a die.
    virtual void ResolveBurnDie(Card* card) = 0;

    // Counts dice that the roll itself brings, and returns how many of them the pool takes. There is a limit,
    // so that every roll ends: some effects let dice explode or change hands for ever.
    int EarnDice(int count);
    // To be called when dice have left the hand.
    void DiceRolled(int count, bool explodeDie);
    // Records the result, unless the pool is finished without it.
    void CompleteDieResolution(const SymbolResolutionData& data);

    virtual std::string ToString() const;

protected:
    // Resolvers take their rules from the creature's effects in the given phase.
    static std::unique_ptr<DiceRollResolver> CreateCombatResolver(const QuorvelEngine::BaseCreature* creature,
                                                                  CombatConfig* fighter, PhaseType phase);
    static std::unique_ptr<DiceRollResolver> CreatePerilsResolver(const QuorvelEngine::BaseCreature* creature,
                                                                  PerilChallenge* perilChallenge,
                                                                  PhaseType phase);

    // Resolves locked dice, and records and returns the results; explode dice aren't earned yet.
    std::vector<SymbolResolutionData> LockDice(const std::vector<DiceSymbol>& symbols);
    std::vector<SymbolResolutionData> LockDice(const std::vector<DiceResolution>& resolutions);

    std::string OwnerName() const;
    // The explode dice that a result earns wait to be rolled.
    void ResolveExplodes(const SymbolResolutionData& data);

    QuorvelEngine::BaseCreature* _baseCreature;
    std::unique_ptr<DiceRollResolver> _rollResolver;
    std::vector<DiceSymbol> _extraLockedDice;
    std::vector<DiceSymbol> _presetRollResults;
    int _unrolledCount = 0;
    int _pendingExplodeCount = 0;
    int _reservedForBurningCount = 0;
    int _rollingCount = 0;
    int _explodePoolCount = 0;
    int _earnedCount = 0;
    bool _diceLaunched = false;
    bool _isLaunchPending = false;
    bool _readyToExplode = false;

private:
    std::vector<SymbolResolutionData> RecordLockedDice(std::vector<SymbolResolutionData> dice);
    // A count below zero is reported and left so.
    void Launch(int& waitingCount, int count, std::string_view countName) const;
};

}  // namespace Veskaran::QuorvelEngine
