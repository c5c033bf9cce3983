#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/core/Enum.h"
#include "common/core/OrderedMap.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

enum class DiceSymbolFlag : int;

// One resolved die.
struct SymbolResolutionData {
    DiceSymbol Symbol = {};
    DiceResolution Resolution = {};
    int ResolutionIndex = -1;  // in a peril challenge, the slot that the die matched
    RollResolveType ResolveType = {};
    CardType BurnedCardType = CardType(-1);

    std::string ToString() const;
};

// Special resolutions that a fighter may take a limited number of times. Every mask stands for one use by a
// die whose symbol is in it.
class LimitedResolutions
    : public Common::OrderedMap<RollResolveType,
                                Common::OrderedMap<DiceResolution, std::vector<DiceSymbolFlag>>> {
public:
    using OrderedMap::OrderedMap;

    // The first resolution open to the symbol, which uses it up.
    std::optional<DiceResolution> GetLimitedRes(DiceSymbol symbol, RollResolveType resolveType);
};

// Turns the symbols that a fighter rolls or burns into results, as the fighter's own effects have it.
class SymbolResolver {
public:
    using Resolution = DiceResolution;
    // The outcome of one hit die against one block die.
    INNER_ENUM(Outcome, int, Wound, Block, Pierce, PierceReflect, Reflect, ReflectWound, ReflectBlock, Poison,
               PoisonResist, PoisonReflect)

    SymbolResolver() = default;
    explicit SymbolResolver(std::vector<DiceSymbol> explodingSymbols,
                            std::vector<DiceSymbol> limitedExplodes = {},
                            LimitedResolutions limitedResolutions = {}, bool poisonGranted = false);

    // The face that a locked die with this resolution shows, if there is one.
    static std::optional<DiceSymbol> GetDiceSymbolForResolution(Resolution resolution);

    // Burning a Rot card switches the poison on for the rest of the roll.
    bool ActivatesPoison(DiceSymbol symbol, RollResolveType resolveType) const;
    bool ResolveExplode(const SymbolResolutionData& data);
    std::optional<Resolution> ResolveSpecialOutcome(DiceSymbol symbol, RollResolveType resolveType);

private:
    std::vector<DiceSymbol> _explodingSymbols;
    std::vector<DiceSymbol> _limitedExplodes;
    LimitedResolutions _limitedResolutions;
    bool _poisonGranted = false;
    bool _poisonActivated = false;
};

}  // namespace Veskaran::QuorvelEngine
