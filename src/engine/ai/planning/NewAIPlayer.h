#pragma once

#include <memory>
#include <vector>

#include "common/core/ObjectRegion.h"
#include "engine/Forward.h"
#include "engine/ai/AIPlayer.h"
#include "engine/ai/planning/AIPlanner.h"
#include "engine/ai/simulation/SimPlayer.h"

namespace Veskaran::QuorvelEngine {

// The computer player that plans paths: it plays candidate walks out on copies of the rules objects and
// follows the best one, a node for each action. It takes seats only where Game::NewAIEnabled says so.
class NewAIPlayer final : public AIPlayer {
public:
    INNER_ENUM(MetaGoal, int, None, DefendKing, Quest, GainPrestige, GainCombatStrength, GainSpiritStones,
               GainRot, EnterPalace, AttackKing)

    // The player's knowledge of another seat.
    struct PlayerRelation {
        QuorvelEngine::PlayerId PlayerId = QuorvelEngine::PlayerId::Invalid;
        bool LastActionWasHostile = false;
        bool IsAbleToWin = false;  // its hero has become a spirit walker or has stood in the palace

        SAVED_RECORD(PlayerRelation)
    };

    NewAIPlayer(PlayerType type, const PlayerConfig& config) : AIPlayer(type, config) {}

    void Setup(QuorvelEngine::Hero* hero) override;

    // The turn.
    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void TakeAction() override;
    void EndTurn(TransactionPtr completeEndTurnTransaction) override;
    void SetPresetPath(std::vector<Pos> path) override { _aiPlanner.SetPresetPath(path); }
    QuorvelEngine::AIPlanner& AIPlanner() { return _aiPlanner; }
    const QuorvelEngine::AIPlanner& AIPlanner() const { return _aiPlanner; }
    bool Replanning() const { return _aiPlanner.IsPlanning(); }

    // The simulation copies.
    void InitSimTargets() override;
    // Before each simulation, unless one is running: all copies take the state of the match, and whatever was
    // kept or made for earlier ones is dropped.
    void RefreshSimTargets();
    QuorvelEngine::SimPlayer& SimPlayer() const { return *_simPlayer; }
    // A missing copy is made. Outside a simulation the copy is brought up to date.
    SimCreature& GetSimTarget(QuorvelEngine::Creature& target);
    SimCreature& GetSimInitiator(const ITurnTaker& turnTaker) { return GetSimTarget(*turnTaker.Creature()); }
    // Owns the effects, statuses, cards and dice of the copies until the next refresh.
    Common::ObjectRegion& SimObjects() { return _simObjects; }
    // Whether its copy has the levels left that one more step of a plan may need.
    bool HasRoomForStep() const;

    // Judgement.
    static float GetMetaStrategyWeight(const Player& player, VictoryType metaStrategy);
    static VictoryType GetStrategy(const Player& player, StrategyWeights& metaStrategyWeights);
    const StrategyWeights& MetaStrategyWeights() const { return _metaStrategyWeights; }
    MetaGoal Goal() const { return _goal; }
    void CalculateMetaGoal() override;
    // Null for a hero whom it has no record of.
    PlayerRelation* GetRelation(const QuorvelEngine::Hero* hero);
    bool IsHostileTo(const QuorvelEngine::Creature& creature);
    // Adds one side's dice to a rough balance: its hits, less the blocks that its pierces don't make up for.
    static void ResolveSymbolsToDamage(const std::vector<DiceResolution>& resolutions, int damageFromDealer,
                                       int& pierceFromDealer, int& damageToDealer);

private:
    NewAIPlayer() = default;  // for a saved match

    void InitMessageRegister() override;
    const NewAIConfig& Weights() const { return _simPlayer->AIConfig(); }

    // The turn.
    void PlanTurn() override;
    void FollowPath();
    bool CanSearch() const;
    void Replan();
    void PlayCard(const PlanningNode& node);
    CardType ChooseDeck(float drawn) const override;
    void StartCardBurning(CardBurnContext context) override;
    void AnswerStartOfTurn() override { _aiPlanner.StartOfOtherPlayerTurn(); }

    // Copies.
    bool IsSimulating() const;
    QuorvelEngine::SimPlayer& GetSimPlayer(const Player& target);
    SimCreature& GetSimCreature(QuorvelEngine::Creature& target);

    // Strategy and goal.
    MetaGoal ChooseMetaGoal();
    MetaGoal ChooseEndGame();
    bool CalculateReadyToAttackKing();
    std::vector<Pos> HeroesThreateningKing() const;
    std::vector<Pos> MetaGoalCandidates() const;
    Pos CalculateMetaGoalPos() const;

    // Relations.
    void InitRelations(const std::vector<Player*>& playerList);
    void OnCombatStart(QuorvelEngine::Creature* creature);
    void OnSettlementCaptured(Tile* tile, SettlementStateData* stateData);
    void OnCardPlayed(ITurnTaker* turnTaker, Card* card, QuorvelEngine::Creature* target);
    void OnSpiritWalkerActiveChanged(QuorvelEngine::Creature* creature, SpiritWalker* spiritWalker);
    void OnEndMove(QuorvelEngine::Creature* creature);

    Common::ObjectRegion _simObjects;
    std::unique_ptr<QuorvelEngine::SimPlayer> _simPlayer;
    Common::OrderedMap<PlayerId, std::unique_ptr<QuorvelEngine::SimPlayer>> _simPlayers;
    Common::OrderedMap<InstanceId, std::unique_ptr<SimCreature>> _simNPCs;
    // The player's knowledge of its cards when its last turn ended, for saving: no search changes it.
    CardValues _serializedCardValues;
    QuorvelEngine::AIPlanner::PlannedPlays _serializedPlannedPlays;

    QuorvelEngine::AIPlanner _aiPlanner{this};
    bool _needsToReplan = true;

    StrategyWeights _metaStrategyWeights{};
    MetaGoal _goal = MetaGoal::None;
    std::vector<PlayerRelation> _relations;

    SAVED_CLASS(NewAIPlayer)
};

}  // namespace Veskaran::QuorvelEngine
