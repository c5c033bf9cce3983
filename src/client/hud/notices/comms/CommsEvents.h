#pragma once

#include <map>
#include <string>
#include <string_view>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

class CommEntryController;
class CommsController;

// The stack's vocabulary: which message of the match makes which card. It only listens, and accepts no
// transaction.
class CommsEvents {
public:
    explicit CommsEvents(CommsController& stack);

private:
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using Tile = QuorvelEngine::Tile;
    using StatsChange = QuorvelEngine::CreatureStatsChange;

    template <class Message, class Handler>
    void On(Handler handler) {
        _messageRegister.Add<Message>(this, handler);
    }
    void ListenToFights();
    void ListenToCards();
    void ListenToBounties();
    void ListenToBoard();
    void ListenToQuests();

    CommEntryController& Tell(std::string_view message, Creature& first, Creature* second = nullptr);
    // The name of a card or an event, and what it did to whom.
    CommEntryController& TellCard(std::string_view name, std::string_view meaning, Creature& source,
                                  Creature* target, bool hasTargetDied = false);
    void TellLoss(const StatsChange& loss);
    void TellLostCard(Creature& taker, const Card& lost);
    void TellLostSettlement(const Tile& lost, Creature& taker);
    void TellJournal(const QuorvelEngine::Quest& quest, std::string_view message);

    // The words for what it has cost the player to kill this guard, or "".
    std::string WordsForGuard(const Creature& fallen);

    CommsController& _stack;
    std::map<QuorvelEngine::PlayerId, std::string> _leavers;  // who had each seat before its computer
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
