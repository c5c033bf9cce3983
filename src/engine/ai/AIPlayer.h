#pragma once

#include <vector>

#include "engine/ai/AIEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/Player.h"
#include "engine/core/SimpleTransaction.h"

namespace Veskaran::QuorvelEngine {

// A seat that a computer player holds. It decides on one peer only, the one that hosts it, and changes the
// match only by match events.
class AIPlayer : public Player {
public:
    // Each hands the computer player's next step to whoever wants to hold it back; unaccepted, it runs at
    // once.
    struct Message {
        struct PrepareToTakeAction
            : Common::IMessage<PrepareToTakeAction, void(AIPlayer* player, TransactionPtr takeAction)> {};
        // A creature at the position is in the way of the planned step.
        struct WaitForBusyCreature : Common::IMessage<WaitForBusyCreature, void(AIPlayer* player, Pos mapPos,
                                                                                TransactionPtr takeAction)> {
        };
        struct PrepareToEndTurn
            : Common::IMessage<PrepareToEndTurn, void(AIPlayer* player, TransactionPtr onComplete)> {};
        struct FinishedDrawingCards
            : Common::IMessage<FinishedDrawingCards,
                               void(AIPlayer* player, int cardCount, TransactionPtr drawCards)> {};
        struct PrepareToBurnCombatCard
            : Common::IMessage<PrepareToBurnCombatCard, void(AIPlayer* player, TransactionPtr burnCard)> {};
        struct PrepareToBurnPerilCard
            : Common::IMessage<PrepareToBurnPerilCard, void(AIPlayer* player, TransactionPtr burnCard)> {};
        struct PrepareToRollDiceEarly
            : Common::IMessage<PrepareToRollDiceEarly, void(AIPlayer* player, TransactionPtr onComplete)> {};
        struct PrepareToCompleteQuest
            : Common::IMessage<PrepareToCompleteQuest, void(AIPlayer* player, TransactionPtr completeQuest)> {
        };
        struct ReachedEndGameForStrategy
            : Common::IMessage<ReachedEndGameForStrategy, void(AIPlayer* player, VictoryType strategy)> {};
    };

    // Without a host the authority decides for the seat.
    bool IsLocalHosted() const override;
    bool IsAIPlayer() const override { return true; }
    QuorvelEngine::AILevel AILevel() const { return _aiLevel; }
    void SetAILevel(QuorvelEngine::AILevel value) { _aiLevel = value; }
    // Whether it took over from a human who left.
    bool WasRemotePlayer() const { return _wasRemotePlayer; }
    void SetupFromRemotePlayer(Player* disconnectedPlayer) override;

    // Offers the player's next step with one of the messages above.
    template <class TMessage, class... Payload>
    void HandOver(const TransactionPtr& nextStep, Payload... payload) {
        TMessage::Send(this, payload..., nextStep, LogTag::AI);
        CompleteUnlessAccepted(nextStep);
    }

    // Rolls the creature's dice now, where this peer decides the roll.
    virtual void PrepareToRollDiceEarly() = 0;
    // The route that a scripted match wants it to walk.
    virtual void SetPresetPath(std::vector<Pos> path) = 0;

protected:
    AIPlayer() = default;
    AIPlayer(PlayerType type, const PlayerConfig& config) : Player(type, config) {}

private:
    QuorvelEngine::AILevel _aiLevel = QuorvelEngine::AILevel::Normal;
    bool _wasRemotePlayer = false;

    SAVED_CLASS(AIPlayer)
};

}  // namespace Veskaran::QuorvelEngine
