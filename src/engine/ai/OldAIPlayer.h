#pragma once

#include <set>

#include "engine/Forward.h"
#include "engine/ai/AIConfig.h"
#include "engine/ai/AIPlayer.h"
#include "engine/ai/CardBurner.h"
#include "engine/ai/CardPlayPlanner.h"
#include "engine/ai/EstimatedBattleInformation.h"
#include "engine/ai/MovementPlanner.h"

namespace Veskaran::QuorvelEngine {

// The computer player that takes every computer seat. It weighs what it sees by its hero's weights: a planner
// for routes proposes each step, another one chooses cards and their targets. What it wants changes from turn
// to turn, and it remembers how the others treat it. Memory is kept alike on every peer; only the peer that
// hosts the player decides.
class OldAIPlayer : public AIPlayer {
public:
    // The reason for which the player heads for a tile.
    INNER_ENUM(MetaGoal, int, None, Quest, SpiritStone, AttackKing, DefendKing, Revenge)

    struct PlayerRelation {
        QuorvelEngine::PlayerId PlayerId = QuorvelEngine::PlayerId::Invalid;
        float Friendliness = 0;
        float Hostility = 0;
        float WinProgress = 0;       // the seat's inclination to its best victory
        bool PalacePenalty = false;  // its hero stood in the palace when last looked at

        void Resent(float bonus);

        SAVED_RECORD(PlayerRelation)
    };

    OldAIPlayer(PlayerType type, const PlayerConfig& config);

    // The hero's weights with the traits of the hero and of the strategy applied.
    const QuorvelEngine::AIConfig& AIConfig() const { return _aiConfig; }
    bool HasPreferredCard(GameDatabaseAssetId assetId) const { return _preferredCards.contains(assetId); }
    bool HasDoNotUseCard(GameDatabaseAssetId assetId) const { return _doNotUseCards.contains(assetId); }
    // The worth of entering the palace from that side, besides the worth of the goal.
    float PalaceAttackBonus(TileType side) const;

    // How far a seat has come towards each victory, and the one that lies nearest to it.
    static VictoryType GetStrategy(const Player& player, StrategyWeights& metaStrategyWeights);
    // Whether the hero has something to win once he stands beside the King, and whether he does.
    static bool CanFaceKing(const QuorvelEngine::Creature& creature);
    static bool IsAboutToWin(const QuorvelEngine::Creature& creature);
    // Whether this player can attack a hero who is about to win in time. In the palace it tries to win first.
    bool MayStop(const QuorvelEngine::Creature& winner) const;
    // The prestige by which the leader is ahead of the next player.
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
    void TakeAction() override;
    void SetPresetPath(std::vector<Pos> path) override;

protected:
    OldAIPlayer();  // for a saved match

    void Init() override;
    void InitMessageRegister() override;

private:
    using SlotsTaken = std::array<bool, 3>;
    struct EquipPass;

    // The turn.
    void PlanTurn() override;
    void Replan();
    bool TakeNextStep();
    void FinishTurn();

    // Cards.
    void StartCardBurning(CardBurnContext context) override { _cardBurner.Start(context); }
    CardType ChooseDeck(float drawn) const override;
    float ScoreSpecificCardReward(GameDatabaseAssetId cardAssetId) const override;
    void EquipItems();
    void EquipCards(const EquipPass& pass, std::vector<Card*>& cards, SlotsTaken& slotsTaken);
    std::vector<int> FindSlots(const EquipPass& pass, const Card* card, const SlotsTaken& slotsTaken) const;

    // Strategy and goal.
    void GetNewStrategy();
    void ApplyTraits(VictoryType metaStrategy, bool add);
    void CalculateMetaGoal() override;
    bool StopWinner();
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
    void OnDeathBegin(QuorvelEngine::Creature* creature);
    void OnSettlementCaptured(Tile* tile, SettlementStateData* stateData);
    void OnCardPlayed(ITurnTaker* turnTaker, Card* card, QuorvelEngine::Creature* target);
    void AnswerEncounter() override;
    void AnswerStartOfTurn() override;

    QuorvelEngine::AIConfig _aiConfig;
    std::set<GameDatabaseAssetId> _preferredCards;
    std::set<GameDatabaseAssetId> _doNotUseCards;
    QuorvelEngine::MovementPlanner _movementPlanner{this};
    QuorvelEngine::CardPlayPlanner _cardPlayPlanner{*this};
    CardBurner _cardBurner{*this};

    MetaGoal _metaGoal = MetaGoal::None;
    // The side from which it last chose to attack the palace.
    TileType _palaceSide = TileType::None;
    std::vector<PlayerRelation> _relations;

    // The route that it walks, and the next step's place in it.
    std::vector<Pos> _path;
    int _pathPos = 0;
    bool _presetPath = false;

    SAVED_CLASS(OldAIPlayer)
};

// The player as a computer player of this kind, or null.
OldAIPlayer* ToOldAIPlayer(Player* player);
const OldAIPlayer* ToOldAIPlayer(const Player* player);

}  // namespace Veskaran::QuorvelEngine
