/*
 * Decides which dice get more than their plain meaning: limited resolutions, extra dice and
 * poison. Limited entries are used up and burning can switch poison on, so the order in which dice
 * are resolved affects the outcome.
 */
#include "engine/combat/SymbolResolver.h"

#include <algorithm>

#include "common/text/Format.h"
#include "common/util/ListExtensions.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"

namespace Veskaran::QuorvelEngine {

std::string SymbolResolutionData::ToString() const {
    return Common::Format("[SymbolResData: {0},{1},{2},{3}]", Symbol, Resolution, ResolutionIndex,
                          ResolveType);
}

std::optional<DiceResolution> LimitedResolutions::GetLimitedRes(DiceSymbol symbol,
                                                                RollResolveType resolveType) {
    auto* resolutions = Find(resolveType);
    if (!resolutions) return std::nullopt;
    for (auto& [resolution, masks] : *resolutions) {
        // A mask may cover several symbols but serves one die: a mask of Sun and Sword (8 + 16 =
        // 24) taken by a Sun is gone for a later Sword.
        const auto mask = std::ranges::find_if(
            masks, [&](DiceSymbolFlag candidate) { return HasAll(candidate, FlagOf(symbol)); });
        if (mask == masks.end()) continue;
        masks.erase(mask);
        return resolution;
    }
    return std::nullopt;
}

SymbolResolver::SymbolResolver(std::vector<DiceSymbol> explodingSymbols,
                               std::vector<DiceSymbol> limitedExplodes, LimitedResolutions limitedResolutions,
                               bool poisonGranted)
    : _explodingSymbols(std::move(explodingSymbols)),
      _limitedExplodes(std::move(limitedExplodes)),
      _limitedResolutions(std::move(limitedResolutions)),
      _poisonGranted(poisonGranted) {}

// Several resolutions share a symbol, so this can't be reversed; those not listed have none.
std::optional<DiceSymbol> SymbolResolver::GetDiceSymbolForResolution(Resolution resolution) {
    switch (resolution) {
        case Resolution::Hit:
        case Resolution::Pierce:
        case Resolution::Poison: return DiceSymbol::Sword;
        case Resolution::Block:
        case Resolution::Reflect: return DiceSymbol::Shield;
        default: return std::nullopt;
    }
}

bool SymbolResolver::ResolveExplode(const SymbolResolutionData& data) {
    // Checked first, so that a symbol that explodes anyway doesn't use up a limited entry. Limited
    // entries serve rolled dice only: two entries for Sun let two rolled Suns explode, but not a
    // third.
    if (Common::Contains(_explodingSymbols, data.Symbol)) return true;
    if (data.ResolveType != RollResolveType::Rolled) return false;
    const auto limited = std::ranges::find(_limitedExplodes, data.Symbol);
    if (limited == _limitedExplodes.end()) return false;
    _limitedExplodes.erase(limited);
    return true;
}

bool SymbolResolver::ActivatesPoison(DiceSymbol symbol, RollResolveType resolveType) const {
    return _poisonGranted && symbol == DiceSymbol::Rot && resolveType == RollResolveType::Burned;
}

std::optional<DiceResolution> SymbolResolver::ResolveSpecialOutcome(DiceSymbol symbol,
                                                                    RollResolveType resolveType) {
    // Only Swords resolved after the burnt Rot turn to poison.
    if (ActivatesPoison(symbol, resolveType)) _poisonActivated = true;
    const auto limited = _limitedResolutions.GetLimitedRes(symbol, resolveType);
    // A limited resolution takes precedence over poison, and is used up even while poison is
    // active.
    if (!limited && symbol == DiceSymbol::Sword && resolveType == RollResolveType::Rolled && _poisonActivated)
        return Resolution::Poison;
    return limited;
}

}  // namespace Veskaran::QuorvelEngine
