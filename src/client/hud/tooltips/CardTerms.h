#pragma once

#include "data/content/Prefab.h"

namespace Vantle {
class UITable;
}

namespace Veskaran::QuorvelVantle {

class UICardController;

// Explains the underlined words of a card, one below the other beside it, where nobody can point at them.
// Null if the card has none.
Vantle::UITable* ExplainTerms(const UICardController& card,
                              const Vantle::Prefab& column = "hud/tooltips/Terms");
void PlaceTerms(Vantle::UITable& terms, const UICardController& card, bool isAtLeft);

}  // namespace Veskaran::QuorvelVantle
