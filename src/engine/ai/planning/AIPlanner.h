#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/ai/planning/PlanningPath.h"
#include "engine/ai/simulation/SimScore.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/stats/StatChangeInfo.h"
#include "vantle/core/Routine.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelEngine {

// On whom a card is played, and from where.
struct PlannedCardPlayTarget {
    InstanceId CreatureInstanceId;
    Pos FromPos;

    bool operator==(const PlannedCardPlayTarget&) const = default;

    SAVED_RECORD(PlannedCardPlayTarget)
};

struct PlannedPlayCardToCreatureDetails {
    PlannedCardPlayTarget Target;
    TwoPlayerSimScoreInfo ScoreInfo;
    // The play's worth to the player, who is glad of what an enemy loses and of what anybody else gains.
    float Score = 0;

    SAVED_RECORD(PlannedPlayCardToCreatureDetails)
};

// Finds a player's plan: it tries every walk to the goal that isn't much longer than the shortest, with the
// fights and perils on the way, adds the best card plays, and takes the path along which the copies fare
// best.
class AIPlanner : public Vantle::Trackable {
public:
    using PlannedPlays = Common::OrderedMap<InstanceId, std::vector<PlannedPlayCardToCreatureDetails>>;

    explicit AIPlanner(NewAIPlayer* player = nullptr) : _aiPlayer(player) {}

    // The King's tile lies one step beyond the palace.
    static int StepsBetween(Pos from, Pos to);

    // Another goal ends a running search.
    Pos MetaGoal() const { return _metaGoal; }
    void SetMetaGoal(Pos goal);

    // A search runs as a task of the client, and completes the transaction at its end. Without a place to go
    // to, the search reaches as far as the hero's action points.
    void PathTo(Pos toPos, TransactionPtr onCompleteTransaction);
    void Path(TransactionPtr onCompleteTransaction) {
        PathTo(Pos::InvalidPos, std::move(onCompleteTransaction));
    }
    bool IsPlanning() const { return _isPlanning; }
    // The paths of the last search, the best first.
    const std::vector<PlanningPath>& PlanningPaths() const { return _currentPlanningPaths; }

    // Following the plan. Nodes are null before its first and after its last.
    const PlanningPath& ActivePath() const { return _activePath; }
    const PlanningNode* CurrentNode() const;
    const PlanningNode* AdvanceToNextNode();
    // A scripted route takes the place of searches until it is walked or dropped.
    bool PresetPath() const { return _presetPath; }
    void SetPresetPath(const std::vector<Pos>& path);
    void DropActivePath();

    // The planner plays no cards in others' turns.
    void StartOfOtherPlayerTurn() {}

    // Note a peril or a fight that the copies meet on a move. Only the search's own moves are noted.
    void AddPerilPlanningNode(Pos pos, Card* card, SimChangeResult result);
    void AddCombatPlanningNode(SimCreature& attacker, SimCreature& defender);

    // The plays of each card, by the card's id. Each play is scored once in a match.
    const PlannedPlays& PlannedCardsToCreatures() const { return _plannedCardsToCreatures; }
    void SetPlannedCardsToCreatures(PlannedPlays plays) { _plannedCardsToCreatures = std::move(plays); }
    // Plays the card on the open levels of the player's copy and of the target's.
    void SimPlayCardToCreature(Card* card, SimCreature& target);
    // Applies the peril's card on the open level of the player's copy; no other copy is changed.
    CardEffectResult SimTakePerilEffect(const PerilChallenge& perilChallenge);
    void SimCardPlayedOnUs(Card* card, const Player& cardPlayer);
    void PlayCardToTile(const Card* card, const Tile* tile);
    void ForgetKeptResults();

private:
    using KeptCardResults = Common::OrderedMap<GameDatabaseAssetId, SimCardPlayResult>;

    // The search. Each wait ends one small step.
    Vantle::Routine Search(Pos toPos);
    Vantle::Routine EvaluateNodesRecursive(size_t pathIndex, Pos toPos, int maxAP);
    TileEncounterResult ExtendPath(size_t pathIndex, Tile* tile);
    Vantle::Routine InsertBestCardPlay(PlanningPath* path, Card* card);
    Vantle::Routine ScorePath(PlanningPath* path);
    void ChooseActivePath();

    // Cards.
    void CheckCardPlay();
    bool CanPlay(const Card* card, Creature* target) const;
    PlannedPlayCardToCreatureDetails PlanPlayCardToCreature(Card* card, Creature& target);
    std::vector<Card*> CardsWorthPlayingOn(const PlanningPath& path) const;
    // The best play from where the copy stands that is still possible and beats the score, or null.
    const PlannedPlayCardToCreatureDetails* FindPlayBetterThan(float score, const Card* card) const;
    CardEffectResult SimOrUseCachedCardEffectResult(SimCreature& cardPlayer, SimCreature& target, Card* card,
                                                    const StatChangeInfo& statPaidInfo);

    NewAIPlayer* _aiPlayer;
    Pos _metaGoal = Pos::InvalidPos;
    PlanningPath _activePath;
    int _activePathIndex = 0;
    bool _presetPath = false;

    bool _isPlanning = false;
    bool _invalidatePlanning = false;
    std::vector<PlanningPath> _currentPlanningPaths;
    // Set while a move extends a path, with the combats before the move and the perils after it.
    bool _isExtendingPath = false;
    PlanningPath::NodeList _pendingPreMoveSubPlanningNodes;
    PlanningPath::NodeList _pendingPostMoveSubPlanningNodes;

    PlannedPlays _plannedCardsToCreatures;
    KeptCardResults _cachedCardPlayToSelfResults;
    KeptCardResults _cachedCardPlayToOthersResults;

    SAVED_RECORD(AIPlanner)
};

}  // namespace Veskaran::QuorvelEngine
