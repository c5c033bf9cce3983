/*
 * Replaces the creature's symbol rules with slot matching, and records results in the challenge
 * instead of the base's hit and block lists.
 */
#pragma once

#include "engine/Forward.h"
#include "engine/combat/DiceRollResolver.h"

namespace Veskaran::QuorvelEngine {

// In a peril challenge a die fills the first open slot with its symbol.
class PerilsDiceRollResolver : public DiceRollResolver {
public:
    PerilsDiceRollResolver(const BaseCreature* creature, PerilChallenge* perilChallenge, PhaseType phase,
                           QuorvelEngine::SymbolResolver symbolResolver);

    bool OverrideFinished() const override;
    SymbolResolutionData ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                       CardType burnedCardType) override;
    SymbolResolutionData ForeseeBurning(const Card& card) const override;
    void PushResolution(const SymbolResolutionData& data) override;

private:
    SymbolResolutionData Match(DiceSymbol symbol, RollResolveType resolveType) const;

    // A copied resolver points to the same challenge, so ResolveSymbol on the copy still marks its
    // slots; ForeseeBurning doesn't.
    PerilChallenge* _perilChallenge;
};

}  // namespace Veskaran::QuorvelEngine
