#include "engine/cards/DiceRollResolver.h"

namespace Veskaran::QuorvelEngine {

DiceRollResolver::DiceRollResolver(BaseCreature* creature, QuorvelEngine::CombatConfig* combatConfig,
                                   PhaseType phase, QuorvelEngine::SymbolResolver symbolResolver,
                                   LimitedResolutions limitedMissResolutions)
    : _creature(creature),
      _combatConfig(combatConfig),
      _phase(phase),
      _symbolResolver(std::move(symbolResolver)),
      _limitedMissResolutions(std::move(limitedMissResolutions)) {}

SymbolResolutionData DiceRollResolver::ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                                     CardType burnedCardType, bool) {
    return {symbol, DiceResolution::Miss, -1, resolveType, burnedCardType};
}
SymbolResolutionData DiceRollResolver::ResolveFromLockedResolution(DiceResolution) { return {}; }
std::optional<DiceResolution> DiceRollResolver::ResolveSpecialOutcome(DiceSymbol symbol,
                                                                      RollResolveType resolveType,
                                                                      bool finalCheck) {
    return _symbolResolver.ResolveSpecialOutcome(symbol, resolveType, finalCheck);
}
std::optional<DiceResolution> DiceRollResolver::ResolveMissResolution(DiceSymbol symbol,
                                                                      RollResolveType resolveType,
                                                                      bool finalCheck) {
    return _limitedMissResolutions.GetLimitedRes(symbol, resolveType, finalCheck);
}
void DiceRollResolver::PushResolution(const SymbolResolutionData&) {}
int DiceRollResolver::ResolveExplode(const SymbolResolutionData&) { return 0; }
DiceSymbol DiceRollResolver::InstantRollDie() const { return DiceSymbol::Rot; }

PerilsDiceRollResolver::PerilsDiceRollResolver(BaseCreature* creature, PerilChallenge* perilChallenge,
                                               PhaseType phase, QuorvelEngine::SymbolResolver symbolResolver)
    : DiceRollResolver(creature, nullptr, phase, std::move(symbolResolver)),
      _perilChallenge(perilChallenge) {}
bool PerilsDiceRollResolver::OverrideFinished() const { return _perilChallenge == nullptr; }
SymbolResolutionData PerilsDiceRollResolver::ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                                           CardType, bool) {
    return {symbol, DiceResolution::Miss, -1, resolveType, CardType::Invalid};
}
void PerilsDiceRollResolver::PushResolution(const SymbolResolutionData&) {}

}  // namespace Veskaran::QuorvelEngine
