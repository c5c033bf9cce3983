#include "engine/combat/PerilsDiceRollResolver.h"

#include "common/util/ListExtensions.h"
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

bool PerilsDiceRollResolver::OverrideFinished() const { return _perilChallenge->RequirementsMet(); }

SymbolResolutionData PerilsDiceRollResolver::ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                                           CardType, bool) {
    const int slot = _perilChallenge->FindOpenSlot(symbol);
    if (slot < 0) return {symbol, DiceResolution::Miss, -1, resolveType, CardType::Invalid};
    _perilChallenge->SetDieSlot(slot, Pending);
    _shouldExplodeDice = Common::Contains(_perilChallenge->DieSlots(), Unfulfilled);
    return {symbol, DiceResolution::Perils, slot, resolveType, CardType::Invalid};
}

void PerilsDiceRollResolver::PushResolution(const SymbolResolutionData& data) {
    if (data.Resolution == DiceResolution::Perils)
        _perilChallenge->SetDieSlot(data.ResolutionIndex, Fulfilled);
}

}  // namespace Veskaran::QuorvelEngine
