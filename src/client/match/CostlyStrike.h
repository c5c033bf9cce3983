#pragma once

#include <functional>
#include <optional>
#include <string>

#include "common/messaging/Message.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {
class Card;
class Creature;
class Player;
class Tile;
}

namespace Veskaran::QuorvelVantle {

// An attack or a step that the King punishes, or a step or a card that takes the last heart or most of them,
// the step be it after a won fight. One click would begin it, so the player first reads what it costs, and
// how the odds stand. On the way into the palace the rules ask anyway, and their question tells it.
struct CostlyStrike {
    struct Message {
        // Completed with false, it keeps the hero where he is, and the card in the hand.
        struct Confirm
            : Common::IMessage<Confirm, void(const CostlyStrike& strike,
                                             QuorvelEngine::ResultTransactionPtr<bool> transaction)> {};
    };

    const QuorvelEngine::Tile* Place;
    const QuorvelEngine::Creature* Target;  // none in the way of a step
    std::string Title, Description;
    const QuorvelEngine::Card* Card = nullptr;  // the one that is played
    std::string ConfirmText{};                  // in place of the usual one
    // What may be done instead, if anything. It keeps the card in the hand, and then does that.
    std::string OtherText{};
    std::function<void()> ChooseOther{};

    // None where a step onto the tile begins no fight, or one that costs nothing but blood.
    static std::optional<CostlyStrike> Of(const QuorvelEngine::Player& player,
                                          const QuorvelEngine::Tile& tile);
    // None where playing the card leaves the player half of his Health. Its target may be himself, or nobody.
    static std::optional<CostlyStrike> Of(const QuorvelEngine::Player& player,
                                          const QuorvelEngine::Card& card,
                                          const QuorvelEngine::Creature* target);
};

// In one line, how the fight would stand that a step onto the target's tile begins; empty where there is
// none.
std::string OddsOfStep(QuorvelEngine::Creature& walker, QuorvelEngine::Creature& target);
// How a fight would stand that the player's next click can begin; empty where it can't.
std::string OddsOfAttack(const QuorvelEngine::Player& player, QuorvelEngine::Creature& target);

}  // namespace Veskaran::QuorvelVantle
