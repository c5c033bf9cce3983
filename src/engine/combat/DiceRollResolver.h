#pragma once

#include <optional>
#include <vector>

#include "engine/Forward.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelEngine {

// Turns the symbols of one dice pool into resolutions by the rules of its creature, and collects them. Since
// that may use up what is limited, whoever only wants to know asks a copy.
class DiceRollResolver {
public:
    DiceRollResolver(const BaseCreature* creature, QuorvelEngine::CombatConfig* combatConfig, PhaseType phase,
                     QuorvelEngine::SymbolResolver symbolResolver,
                     LimitedResolutions limitedMissResolutions = {});
    virtual ~DiceRollResolver() = default;

    bool ShouldExplodeDice() const { return _shouldExplodeDice; }
    // In the order in which the dice were resolved.
    const std::vector<SymbolResolutionData>& HitResults() const { return _hitResultSymbols; }
    const std::vector<SymbolResolutionData>& BlockResults() const { return _blockResultSymbols; }
    // Null outside combats.
    QuorvelEngine::CombatConfig* CombatConfig() const { return _combatConfig; }

    // Whether the pool is finished even with dice left.
    virtual bool OverrideFinished() const { return false; }
    virtual SymbolResolutionData ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                               CardType burnedCardType = CardType(-1));
    // What the die of a card would come to if it were burnt now.
    virtual SymbolResolutionData ForeseeBurning(const Card& card) const;
    // Whether burning the card does anything: by that, by poison, or by the dice that it brings.
    bool HelpsWhenBurnt(const Card& card) const;
    // Nothing, with an error, for a resolution that no die shows.
    std::optional<SymbolResolutionData> ResolveFromLockedResolution(DiceResolution resolution) const;
    std::optional<DiceResolution> ResolveSpecialOutcome(DiceSymbol symbol, RollResolveType resolveType);
    std::optional<DiceResolution> ResolveMissResolution(DiceSymbol symbol, RollResolveType resolveType);
    // Records hits and blocks. A stolen die joins the opponent's pool.
    virtual void PushResolution(const SymbolResolutionData& data);
    // The explode dice that the resolved die earns: 0 to 2.
    int ResolveExplode(const SymbolResolutionData& data);
    static DiceSymbol InstantRollDie();

protected:
    bool _shouldExplodeDice = true;

private:
    const BaseCreature* _creature;
    QuorvelEngine::CombatConfig* _combatConfig;
    PhaseType _phase;
    QuorvelEngine::SymbolResolver _symbolResolver;
    LimitedResolutions _limitedMissResolutions;
    std::vector<SymbolResolutionData> _hitResultSymbols;
    std::vector<SymbolResolutionData> _blockResultSymbols;
};

}  // namespace Veskaran::QuorvelEngine
