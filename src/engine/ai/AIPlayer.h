#pragma once

#include <array>
#include <climits>
#include <functional>
#include <vector>

#include "engine/Forward.h"
#include "engine/ai/AIEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"

namespace Veskaran::QuorvelEngine {

struct QuestRewardInfo;

// A seat that a computer player holds. It decides on one peer only, the one that hosts it, and changes the
// match only by match events.
class AIPlayer : public Player {
public:
    // Each message hands the computer player's next step to whoever wants to hold it back; unaccepted, it
    // runs at once.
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

    // The inclination to each victory, by VictoryType.
    using StrategyWeights = std::array<float, 4>;

    // Without a host the authority decides for the seat.
    bool IsLocalHosted() const override;
    bool IsAIPlayer() const override { return true; }
    QuorvelEngine::AILevel AILevel() const { return _aiLevel; }
    void SetAILevel(QuorvelEngine::AILevel value) { _aiLevel = value; }
    // Whether it took over from a human who left.
    bool WasRemotePlayer() const { return _wasRemotePlayer; }
    // The victory it plays for.
    VictoryType MetaStrategy() const { return _metaStrategy; }

    void Setup(QuorvelEngine::Hero* hero) override;
    void SetupFromRemotePlayer(Player* disconnectedPlayer) override;
    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;
    // To be called once all seats and creatures are there, for a player that plans on copies of them.
    virtual void InitSimTargets() {}

    // The answers that are the same for every kind of computer player.
    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void PrepareToTakeAction(TransactionPtr onCompleteTransaction) override;
    void DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) override;
    void ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) override;
    void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) override;
    void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                              ConfirmationAction processConfirmationAction) override;

    // Offers the player's next step with one of the messages above.
    template <class TMessage, class... Payload>
    void HandOver(const TransactionPtr& nextStep, Payload... payload) {
        TMessage::Send(this, payload..., nextStep, LogTag::AI);
        CompleteUnlessAccepted(nextStep);
    }

    // Hands over one step of the burning before a roll. It is dropped once the burning has ended.
    void HandOverBurn(CardBurnContext context, std::function<void()> step);
    // Burns the cards, one a step, and then has the dice rolled.
    void BurnCards(CardBurnContext context, std::vector<Card*> cards);
    // Has the dice rolled on every peer before the time for burning is over.
    void RollEarly() const;
    // Rolls the creature's dice now, where this peer decides the roll.
    virtual void PrepareToRollDiceEarly();
    // The route that a scripted match wants it to walk.
    virtual void SetPresetPath(std::vector<Pos> path) = 0;

protected:
    AIPlayer() = default;
    AIPlayer(PlayerType type, const PlayerConfig& config) : Player(type, config) {}

    void InitMessageRegister() override;
    Rumour* PickRumour(const std::vector<Rumour*>& rumours) const override;

    // Before the first action of a turn.
    virtual void PlanTurn() = 0;
    virtual void CalculateMetaGoal() = 0;
    // The deck to draw from, for a random number from 0 to 1.
    virtual CardType ChooseDeck(float drawn) const = 0;
    virtual float ScoreSpecificCardReward(GameDatabaseAssetId) const { return 5; }
    // The player's dice wait for its cards, and this peer decides on them.
    virtual void StartCardBurning(CardBurnContext context) = 0;
    // A bot leaves them to whoever drives it.
    virtual bool PlansCardPlays() const { return true; }
    // Plays cards after another step of a hero, and at the start of another player's turn.
    virtual void AnswerEncounter() {}
    virtual void AnswerStartOfTurn() = 0;

    // Moves there, or waits for whoever is in the way and acts anew. False when it can do neither.
    bool TakeStep(Pos pos);
    void PrepareToEndTurn();
    bool CanAttackKing() const;
    bool HasAttackTimeCome() const;
    // The player's spirit stones, measured by how many it takes at this time to be on the way to a
    // banishment.
    static float BanishProgress(const Player& player);
    // The player's rot and that of its hand, measured by the King's.
    static float RotProgress(const Player& player, int rotInHand);
    // Invalid without a player.
    static PlayerId SeatOf(const QuorvelEngine::Hero* hero);
    bool CanEquipCard(const Card* card, const Card* equipped) const;

    // Each kind of computer player saves its strategy among its own members.
    VictoryType _metaStrategy = VictoryType::DefeatKing;
    // A player stays with its strategy unless another has got that much better.
    static constexpr float LoyaltyBonus = 0.2f;
    // When it is ready to go for the King: from that round on, or once he has less health than that.
    int _attackKingRound = 0;
    int _attackKingBody = 0;
    int _currentTurnActionCount = 0;
    // Encounters considered since the last start of a turn; none are before the first.
    int _encountersThisTurn = INT_MAX;
    InstanceId _serializedQuestTileInstanceId;
    Tile* _questTile = nullptr;

private:
    void OnAnyEncounterEnded(TileEncounter* encounter);
    void OnAnyTurnStarted(Player* player);
    int EncountersLeft() const;
    void OnStartCardBurning(QuorvelEngine::Creature* creature, CardBurnContext context);
    void OnCompleteCardBurning(QuorvelEngine::Creature* creature);
    int RefillHand();
    void QuestSpawned(Quest* quest);
    void OnEncounterQuest(Quest* quest);
    void FinishQuest(Quest* quest);
    float ScoreQuestAction(const QuestAction& action) const;
    float ScoreQuestReward(const QuestRewardInfo& reward) const;
    float ScoreStatReward(CreatureStatsType type, float value) const;

    int _actionReplanAttempts = 0;
    bool _isBurning = false;
    QuorvelEngine::AILevel _aiLevel = QuorvelEngine::AILevel::Normal;
    bool _wasRemotePlayer = false;

    SAVED_CLASS(AIPlayer)
};

}  // namespace Veskaran::QuorvelEngine
