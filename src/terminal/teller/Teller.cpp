/*
 * Gives the first sentence of a card's description, once per telling: ExplainedCards is shared, so
 * a later call from any teller yields an empty string.
 */
#include "terminal/teller/Teller.h"

#include "common/text/Text.h"
#include "engine/cards/Card.h"

namespace Veskaran::QuorvelEngine {

std::string Teller::NewRule(const Card& card) const {
    if (!_telling.ExplainedCards.insert(card.AssetId).second) return "";
    std::string rule = TextFor(Common::Format("CARD_{0}_DESCRIPTION", card.AssetIdString()));
    // The kind must go before the cut, as its own full stop would end the rule at "A pact".
    for (const std::string_view kind : {"A peril. ", "A pact. "}) rule = Common::Replace(rule, kind, "");
    return rule.substr(0, rule.find('.'));
}

}  // namespace Veskaran::QuorvelEngine
