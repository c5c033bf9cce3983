/*
 * Matches dice to the slots of a challenge in two steps. ResolveSymbol reserves a slot as Pending,
 * and PushResolution later marks it Fulfilled. Foreseeing a burn uses the same lookup but reserves
 * nothing.
 */
#include "engine/combat/PerilsDiceRollResolver.h"

#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"

namespace Veskaran::QuorvelEngine {

using enum PerilChallenge::PerilDieSlot;

PerilsDiceRollResolver::PerilsDiceRollResolver(const BaseCreature* creature, PerilChallenge* perilChallenge,
                                               PhaseType phase, QuorvelEngine::SymbolResolver symbolResolver)
    : DiceRollResolver(creature, nullptr, phase, std::move(symbolResolver)),
      _perilChallenge(perilChallenge) {}

// Pending slots don't count, so the pool isn't finished until the last matching die has been
// pushed.
bool PerilsDiceRollResolver::OverrideFinished() const { return _perilChallenge->RequirementsMet(); }

SymbolResolutionData PerilsDiceRollResolver::Match(DiceSymbol symbol, RollResolveType resolveType) const {
    const int slot = _perilChallenge->FindOpenSlot(symbol);
    // A miss carries the index -1, so the resolution must be checked before the index is used.
    const DiceResolution resolution = slot < 0 ? DiceResolution::Miss : DiceResolution::Perils;
    return {symbol, resolution, slot, resolveType, CardType::Invalid};
}

SymbolResolutionData PerilsDiceRollResolver::ForeseeBurning(const Card& card) const {
    return Match(card.Symbol(), RollResolveType::Burned);
}

SymbolResolutionData PerilsDiceRollResolver::ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                                           CardType) {
    const SymbolResolutionData data = Match(symbol, resolveType);
    if (data.Resolution == DiceResolution::Miss) return data;
    // Without this, a second die with the same symbol could claim the slot before the first is
    // pushed.
    _perilChallenge->SetDieSlot(data.ResolutionIndex, Pending);
    // With two Sword slots, the first Sword leaves this true and the second makes it false, as no
    // slot is left for further dice.
    _shouldExplodeDice = Common::Contains(_perilChallenge->DieSlots(), Unfulfilled);
    return data;
}

void PerilsDiceRollResolver::PushResolution(const SymbolResolutionData& data) {
    if (data.Resolution == DiceResolution::Perils)
        _perilChallenge->SetDieSlot(data.ResolutionIndex, Fulfilled);
}

}  // namespace Veskaran::QuorvelEngine
