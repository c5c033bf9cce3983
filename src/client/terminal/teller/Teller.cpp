/*
 * Gives a card's rule only at its first telling, remembered in ExplainedCards; later calls get an
 * empty string. The closing full stop is trimmed.
 */
#include "client/terminal/teller/Teller.h"

#include "common/text/Text.h"
#include "engine/cards/Card.h"

namespace Veskaran::QuorvelEngine {

std::string Teller::NewRule(const Card& card) const {
    if (!_telling.ExplainedCards.insert(card.AssetId).second) return "";
    const std::string rule = TextFor(Common::Format("CARD_{0}_DESCRIPTION", card.AssetIdString()));
    return std::string(Common::TrimEnd(rule, "."));
}

}  // namespace Veskaran::QuorvelEngine
