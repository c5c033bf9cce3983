#pragma once

#include <array>
#include <climits>
#include <set>

#include "engine/ai/AIConfig.h"
#include "engine/ai/AIPlayer.h"
#include "engine/ai/CardBurner.h"
#include "engine/ai/CardPlayPlanner.h"
#include "engine/ai/EstimatedBattleInformation.h"
#include "engine/ai/MovementPlanner.h"

namespace Veskaran::QuorvelEngine {

class Quest;
class SettlementStateData;
struct QuestAction;
struct QuestRewardInfo;

// The computer player that takes every computer seat. It weighs what it sees by its hero's weights: a planner
// for routes proposes each step, another one chooses cards and their targets. What it wants changes from turn
// to turn, and it remembers how the others treat it. Memory is kept alike on every peer; only the peer that
// hosts the player decides.
class OldAIPlayer : public AIPlayer {
public:
    // What it heads for.
    INNER_ENUM(MetaGoal, int, None, Quest, SpiritStone, AttackKing, DefendKing, Revenge)

    // What it makes of one seat.
    struct PlayerRelation {
        QuorvelEngine::PlayerId PlayerId = QuorvelEngine::PlayerId::Invalid;
        float Friendliness = 0;
        float Hostility = 0;
        float WinProgress = 0;       // the seat's inclination to its best victory
        bool PalacePenalty = false;  // its hero stood in the palace when last looked at

        void Resent(float bonus);

        SAVED_RECORD(PlayerRelation)
    };

    // The inclination to each victory, by VictoryType.
    using StrategyWeights = std::array<float, 4>;

    OldAIPlayer(PlayerType type, const PlayerConfig& config);

    void Setup(QuorvelEngine::Hero* hero) override;
    void SetupFromRemotePlayer(Player* disconnectedPlayer) override;
    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

    // The hero's weights with the traits of the hero and of the strategy applied.
    const QuorvelEngine::AIConfig& AIConfig() const { return _aiConfig; }
    bool HasPreferredCard(GameDatabaseAssetId assetId) const { return _preferredCards.contains(assetId); }
    bool HasDoNotUseCard(GameDatabaseAssetId assetId) const { return _doNotUseCards.contains(assetId); }
    // What entering the palace from that side is worth, besides the goal.
    float PalaceAttackBonus(TileType side) const;

    // The victory it plays for.
    VictoryType MetaStrategy() const { return _metaStrategy; }
    // How far a seat has come towards each victory, and the one that lies nearest to it.
    static VictoryType GetStrategy(const Player& player, StrategyWeights& metaStrategyWeights);
    // Of the leader in prestige over the next player.
    static int PrestigeLead();
    QuorvelEngine::MovementPlanner& MovementPlanner() { return _movementPlanner; }
    const QuorvelEngine::MovementPlanner& MovementPlanner() const { return _movementPlanner; }

    // Null for a hero whom it has no opinion of.
    const PlayerRelation* GetRelation(const QuorvelEngine::Hero* hero) const;
    // Above 0 for friends, below 0 for enemies.
    float GetRelationScore(const QuorvelEngine::Creature& creature) const;
    EstimatedBattleInformation EstimateBattleInformation(const QuorvelEngine::Creature& opponent) const {
        return EstimatedBattleInformation::Estimate(*Creature(), opponent);
    }
    int EstimateEnterDamage(const Tile& tile) const;

    // A turn.
    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void PrepareToTakeAction(TransactionPtr onCompleteTransaction) override;
    void TakeAction() override;
    void DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) override;
    void ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) override;
    void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) override;
    void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                              ConfirmationAction processConfirmationAction) override;
    void PrepareToRollDiceEarly() override;
    void SetPresetPath(std::vector<Pos> path) override;

protected:
    OldAIPlayer();  // for a saved match

    void Init() override;
    void InitMessageRegister() override;
    Rumour* PickRumour(const std::vector<Rumour*>& rumours) const override;
    virtual bool PlansCardPlays() const { return true; }

private:
    using SlotsTaken = std::array<bool, 3>;
    struct EquipPass;

    // The turn.
    void PlanTurn();
    void Replan();
    bool CanAttackKing() const;
    bool TakeNextStep();
    void FinishTurn();

    // Cards.
    void OnStartCardBurning(QuorvelEngine::Creature* creature, CardBurnContext context);
    void OnCompleteCardBurning(QuorvelEngine::Creature* creature, CardBurnContext context);
    int RefillHand();
    void EquipItems();
    void EquipCards(const EquipPass& pass, std::vector<Card*>& cards, SlotsTaken& slotsTaken);
    std::vector<int> FindSlots(const EquipPass& pass, const Card* card, const SlotsTaken& slotsTaken) const;
    bool CanEquipCard(const Card* card, const Card* equipped) const;

    // Quests.
    void QuestSpawned(Quest* quest, TransactionPtr transaction);
    void OnEncounterQuest(Quest* quest);
    void FinishQuest(Quest* quest);
    float ScoreQuestAction(const QuestAction& action) const;
    float ScoreQuestReward(const QuestRewardInfo& reward) const;
    float ScoreStatReward(CreatureStatsType type, float value) const;

    // Strategy and goal.
    void GetNewStrategy();
    void ApplyTraits(VictoryType metaStrategy, bool add);
    void CalculateMetaGoal();
    bool IsReadyForEndGame() const;
    void SetMetaGoal(MetaGoal goal, Pos pos);
    void DefendKing();
    void AttackKing();
    const Tile* ChoosePalaceEntrance() const;
    bool CollectSpiritStones();
    void FollowQuest();
    void TakeRevenge();

    // Memory.
    void InitRelations(const std::vector<Player*>& playerList);
    PlayerRelation* FindRelation(const QuorvelEngine::Hero* hero);
    void CoolRelations();
    void OnDeathBegin(QuorvelEngine::Creature* creature, CreatureHealthChangeSource source,
                      TransactionPtr transaction);
    void OnSettlementCaptured(Tile* tile, SettlementStateData* stateData, SettlementOwnerChangeSource source,
                              TransactionPtr transaction);
    void OnCardPlayed(ITurnTaker* turnTaker, Card* card, QuorvelEngine::Creature* target,
                      TransactionPtr transaction);
    // Cards in answer to what other heroes do.
    void OnAnyEncounterEnded(TileEncounter* encounter, TransactionPtr transaction);
    void OnAnyTurnStarted(Player* player, TransactionPtr transaction);
    bool AnswersEncounters() const;

    QuorvelEngine::AIConfig _aiConfig;
    std::set<GameDatabaseAssetId> _preferredCards;
    std::set<GameDatabaseAssetId> _doNotUseCards;
    QuorvelEngine::MovementPlanner _movementPlanner{this};
    QuorvelEngine::CardPlayPlanner _cardPlayPlanner{*this};
    CardBurner _cardBurner{*this};

    VictoryType _metaStrategy = VictoryType::DefeatKing;
    MetaGoal _metaGoal = MetaGoal::None;
    // The side from which it last chose to attack the palace.
    TileType _palaceSide = TileType::None;
    // When it is ready to go for the King: from that round on, or once he has less health than that.
    int _attackKingRound = 0;
    int _attackKingBody = 0;
    InstanceId _serializedQuestTileInstanceId;
    Tile* _questTile = nullptr;
    std::vector<PlayerRelation> _relations;

    // The route that it walks, and the next step's place in it.
    std::vector<Pos> _path;
    int _pathPos = 0;
    bool _presetPath = false;
    int _currentTurnActionCount = 0;
    int _actionReplanAttempts = 0;
    // Encounters considered since the last start of a turn; none are before the first.
    int _encountersThisTurn = INT_MAX;

    SAVED_CLASS(OldAIPlayer)
};

// The player as a computer player of this kind, or null.
OldAIPlayer* ToOldAIPlayer(Player* player);
const OldAIPlayer* ToOldAIPlayer(const Player* player);

}  // namespace Veskaran::QuorvelEngine
