#pragma once

#include <optional>
#include <vector>

#include "engine/cards/SymbolResolver.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelEngine {

class BaseCreature;
class CombatConfig;
class PerilChallenge;

// Turns the symbols of one dice pool into resolutions by the rules of its creature, and collects them.
class DiceRollResolver {
public:
    DiceRollResolver(BaseCreature* creature, QuorvelEngine::CombatConfig* combatConfig, PhaseType phase,
                     QuorvelEngine::SymbolResolver symbolResolver,
                     LimitedResolutions limitedMissResolutions = {});
    virtual ~DiceRollResolver() = default;

    bool ShouldExplodeDice() const { return _shouldExplodeDice; }
    // In the order in which the dice were resolved.
    const std::vector<SymbolResolutionData>& HitResults() const { return _hitResultSymbols; }
    const std::vector<SymbolResolutionData>& BlockResults() const { return _blockResultSymbols; }
    QuorvelEngine::CombatConfig* CombatConfig() const { return _combatConfig; }

    // Whether the pool is finished even with dice left.
    virtual bool OverrideFinished() const { return false; }
    // A look-ahead, which isn't the final check, uses nothing up.
    virtual SymbolResolutionData ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                               CardType burnedCardType = CardType::Invalid,
                                               bool finalCheck = true);
    SymbolResolutionData ResolveFromLockedResolution(DiceResolution resolution);
    std::optional<DiceResolution> ResolveSpecialOutcome(DiceSymbol symbol, RollResolveType resolveType,
                                                        bool finalCheck);
    std::optional<DiceResolution> ResolveMissResolution(DiceSymbol symbol, RollResolveType resolveType,
                                                        bool finalCheck);
    virtual void PushResolution(const SymbolResolutionData& data);
    // The explode dice that the resolved die earns: 0 to 2.
    int ResolveExplode(const SymbolResolutionData& data);
    DiceSymbol InstantRollDie() const;

protected:
    bool _shouldExplodeDice = true;

private:
    BaseCreature* _creature;
    QuorvelEngine::CombatConfig* _combatConfig;
    PhaseType _phase;
    QuorvelEngine::SymbolResolver _symbolResolver;
    LimitedResolutions _limitedMissResolutions;
    std::vector<SymbolResolutionData> _hitResultSymbols;
    std::vector<SymbolResolutionData> _blockResultSymbols;
};

// In a peril challenge a die fills the first open slot with its symbol.
class PerilsDiceRollResolver : public DiceRollResolver {
public:
    PerilsDiceRollResolver(BaseCreature* creature, PerilChallenge* perilChallenge, PhaseType phase,
                           QuorvelEngine::SymbolResolver symbolResolver);

    bool OverrideFinished() const override;
    SymbolResolutionData ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                       CardType burnedCardType, bool finalCheck) override;
    void PushResolution(const SymbolResolutionData& data) override;

private:
    PerilChallenge* _perilChallenge;
};

}  // namespace Veskaran::QuorvelEngine
