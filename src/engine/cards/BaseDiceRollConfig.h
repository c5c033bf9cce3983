#pragma once

#include <string>
#include <vector>

#include "engine/cards/CardEnums.h"
#include "engine/cards/SymbolResolver.h"

namespace Veskaran::QuorvelEngine {

class BaseCreature;
class Card;
class DiceRollResolver;
struct LoadoutItem;
class SpecialStatus;

// The dice pool of one creature for one combat or peril challenge. A die waits unrolled, may be reserved for
// a card to be burned, rolls and is resolved; some results earn explode dice. Locked dice are resolved when
// they are added and belong to no count.
class BaseDiceRollConfig {
public:
    BaseDiceRollConfig(QuorvelEngine::BaseCreature* creature, DiceRollResolver* rollResolver);
    virtual ~BaseDiceRollConfig() = default;

    // Null once the creature has left the board during its combat.
    QuorvelEngine::BaseCreature* BaseCreature() const { return _baseCreature; }
    void ClearBaseCreature() { _baseCreature = nullptr; }
    DiceRollResolver* RollResolver() const { return _rollResolver; }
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
    bool ReadyToExplode() const { return _readyToExplode; }
    void EnableExplodes() { _readyToExplode = true; }
    void DisableExplodes() { _readyToExplode = false; }

    bool IsFinished() const;
    bool CouldHaveExplodes() const;
    bool NeedsExplodeRoll() const;
    // Whether the pool gained dice that have to be rolled after the opponent has finished.
    bool NeedsReroll() const;

    // Scripted results, used before any die is drawn.
    const std::vector<DiceSymbol>& PresetRollResults() const { return _presetRollResults; }
    void SetPresetRollResults(std::vector<DiceSymbol> results) { _presetRollResults = std::move(results); }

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
    // A burned card takes the place of a die.
    virtual void ResolveBurnDie(Card* card) = 0;

    // Dice have left the hand.
    void DiceRolled(int count, bool explodeDie);
    void CompleteDieResolution(const SymbolResolutionData& data);

    virtual std::string ToString() const;

protected:
    QuorvelEngine::BaseCreature* _baseCreature;
    DiceRollResolver* _rollResolver;
    std::vector<DiceSymbol> _extraLockedDice;
    std::vector<DiceSymbol> _presetRollResults;
    int _unrolledCount = 0;
    int _pendingExplodeCount = 0;
    int _reservedForBurningCount = 0;
    int _rollingCount = 0;
    int _explodePoolCount = 0;
    bool _diceLaunched = false;
    bool _readyToExplode = false;
};

}  // namespace Veskaran::QuorvelEngine
