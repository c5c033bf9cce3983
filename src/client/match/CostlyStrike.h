#pragma once

#include <functional>
#include <optional>
#include <string>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelVantle {

// A question before a click that could cost the player dearly: an attack, a step that the King punishes, or a
// step or a card that takes all or most of his Health, also by the step after a won fight. It tells the price
// and the odds. On the way into the palace the rules ask anyway, and their question tells it.
struct CostlyStrike {
    struct Message {
        // If the transaction is completed with false, the hero stays where he is, and the card in the hand.
        struct Confirm
            : Common::IMessage<Confirm, void(const CostlyStrike& strike,
                                             QuorvelEngine::ResultTransactionPtr<bool> transaction)> {};
    };

    const QuorvelEngine::Tile* Place;
    const QuorvelEngine::Creature* Target;  // null if nobody is in the way
    std::string Title, Description;
    const QuorvelEngine::Card* Card = nullptr;  // the one that is played
    std::string ConfirmText{};                  // in place of the usual one
    // An alternative that the question offers, if any. Choosing it keeps the card in the hand.
    std::string OtherText{};
    std::function<void()> ChooseOther{};

    // The question about a step onto the tile; none if it begins no fight and costs little.
    static std::optional<CostlyStrike> Of(const QuorvelEngine::Player& player,
                                          const QuorvelEngine::Tile& tile);
    // The question about playing the card; none if it works, leaves the player half of his Health and spares
    // his quest. The target may be the player himself, or null for a card that is for the tile.
    static std::optional<CostlyStrike> Of(const QuorvelEngine::Player& player,
                                          const QuorvelEngine::Card& card,
                                          const QuorvelEngine::Creature* target,
                                          const QuorvelEngine::Tile& tile);
};

// The odds of the fight that the player's next click can begin; empty if it can't begin one.
std::string OddsOfAttack(const QuorvelEngine::Player& player, QuorvelEngine::Creature& target);

}  // namespace Veskaran::QuorvelVantle
