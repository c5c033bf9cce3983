#pragma once

#include "data/content/Prefab.h"

namespace Vantle {
class UITable;
}

namespace Veskaran::QuorvelVantle {

class UICardController;

// What the underlined words of a card mean, below each other beside it, where nobody can point at them. Null
// if it has none.
Vantle::UITable* ExplainTerms(const UICardController& card,
                              const Vantle::Prefab& column = "hud/tooltips/Terms");
void PlaceTerms(Vantle::UITable& terms, const UICardController& card, bool isAtLeft);

}  // namespace Veskaran::QuorvelVantle
