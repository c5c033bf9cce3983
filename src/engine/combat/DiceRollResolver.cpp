/*
 * Turns die symbols and burnt cards into resolutions and keeps those that count as hits or blocks.
 * The creature decides what a symbol does, and is handed this resolver, which offers special
 * outcomes and limited miss resolutions. ResolveSymbol only works out a result; PushResolution
 * files it, and ResolveExplode tells how many explode dice follow.
 */
#include "engine/combat/DiceRollResolver.h"

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/BaseCreature.h"

namespace Veskaran::QuorvelEngine {

// The creature and the combat config are only pointed to and must outlive the resolver.
DiceRollResolver::DiceRollResolver(const BaseCreature* creature, QuorvelEngine::CombatConfig* combatConfig,
                                   PhaseType phase, QuorvelEngine::SymbolResolver symbolResolver,
                                   LimitedResolutions limitedMissResolutions)
    : _creature(creature),
      _combatConfig(combatConfig),
      _phase(phase),
      _symbolResolver(std::move(symbolResolver)),
      _limitedMissResolutions(std::move(limitedMissResolutions)) {}

SymbolResolutionData DiceRollResolver::ResolveSymbol(DiceSymbol symbol, RollResolveType resolveType,
                                                     CardType burnedCardType) {
    return {symbol, _creature->ResolveSymbol(symbol, *this, _phase, resolveType), -1, resolveType,
            burnedCardType};
}

SymbolResolutionData DiceRollResolver::ForeseeBurning(const Card& card) const {
    // Resolving may use up a limited miss resolution. The forecast does so in a copy, and the real
    // burn later finds this resolver unchanged.
    return DiceRollResolver(*this).ResolveSymbol(card.Symbol(), RollResolveType::Burned, card.Type());
}

bool DiceRollResolver::HelpsWhenBurnt(const Card& card) const {
    const SymbolResolutionData burnt = ForeseeBurning(card);
    // A miss can still help by activating poison or by exploding. The last test also runs on a
    // copy, and fails while explodes are turned off.
    return burnt.Resolution != DiceResolution::Miss ||
           _symbolResolver.ActivatesPoison(burnt.Symbol, burnt.ResolveType) ||
           DiceRollResolver(*this).ResolveExplode(burnt) > 0;
}

std::optional<SymbolResolutionData> DiceRollResolver::ResolveFromLockedResolution(
    DiceResolution resolution) const {
    const std::optional<DiceSymbol> symbol =
        QuorvelEngine::SymbolResolver::GetDiceSymbolForResolution(resolution);
    if (!symbol) {
        Log::Error(LogTag::Dice, "No die of {0} can be locked to the resolution {1}",
                   _creature->AssetIdString(), resolution);
        return std::nullopt;
    }
    // Only a combat lets the creature change the resolution. The symbol was looked up before, so
    // the die keeps the one that fits the resolution first asked for.
    if (_combatConfig) resolution = _creature->ResolveResolution(resolution, _combatConfig);
    return SymbolResolutionData{*symbol, resolution, -1, RollResolveType::Locked, CardType::Invalid};
}

std::optional<DiceResolution> DiceRollResolver::ResolveSpecialOutcome(DiceSymbol symbol,
                                                                      RollResolveType resolveType) {
    return _symbolResolver.ResolveSpecialOutcome(symbol, resolveType);
}

std::optional<DiceResolution> DiceRollResolver::ResolveMissResolution(DiceSymbol symbol,
                                                                      RollResolveType resolveType) {
    return _limitedMissResolutions.GetLimitedRes(symbol, resolveType);
}

void DiceRollResolver::PushResolution(const SymbolResolutionData& data) {
    switch (data.Resolution) {
        case DiceResolution::Hit:
        case DiceResolution::Pierce:
        case DiceResolution::Poison: _hitResultSymbols.push_back(data); break;
        case DiceResolution::Block:
        case DiceResolution::Reflect: _blockResultSymbols.push_back(data); break;
        case DiceResolution::Stolen: {
            // The die goes to the opponent's pool, so this case needs a combat config. An opponent
            // without a dice pool gets nothing.
            const BaseCreature* thief = _combatConfig->Opponent();
            if (BaseDiceRollConfig* dice = thief->CurrentBaseDiceRollConfig())
                dice->AddDice(DiceSource::Stolen, thief->CurrentCombatConfig()->CombatantType(),
                              dice->EarnDice(1));
            break;
        }
        case DiceResolution::Miss:
        case DiceResolution::Perils: break;
    }
}

int DiceRollResolver::ResolveExplode(const SymbolResolutionData& data) {
    if (!_shouldExplodeDice) return 0;
    const bool explodes = _symbolResolver.ResolveExplode(data);
    // The creature's bonus is asked for even if the symbol does not explode, and the two add up: a
    // symbol that explodes with a bonus of 1 gives 2.
    return int(explodes) + int(_creature->ResolveBonusExplode(data.BurnedCardType));
}

DiceSymbol DiceRollResolver::InstantRollDie() {
    // The remainder keeps the value from 0 to Count - 1. If Count were 6, a draw of 20 would give
    // symbol 2.
    return DiceSymbol(BaseGame::Instance()->GameplayRandom().Next() % int(DiceSymbol::Count));
}

}  // namespace Veskaran::QuorvelEngine
