// What each tile is worth to the player, before any route is looked at.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/ai/MovementPlanner.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/board/HexGrid.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// The distance at which the goal attracts no more; tiles further away are worse than nothing.
constexpr float GoalReach = 12;
// ScoreFight returns this and the next constant as they are, without bounty terms or doubling, so
// no configuration value changes them.
constexpr float RefusedFight = -100;
constexpr float FightWithWinner = 100;
// Taken once for each dangerous rival next to the tile, so a tile between two of them loses 4 at
// every visit.
constexpr float FearOfNeighbour = 2;
constexpr float FearCurve = 0.8f;
// Goes together with Impassable in ScoreEntry.
constexpr float UnaffordableEntry = -1000;
constexpr float CorruptedOnStoneCircle = -10000;
// Exploring pays, coming back to the same dungeon doesn't.
constexpr float DungeonNudge = 0.02f;

// Relies on the palace entrances being neighbours in the enumeration, with North first and West
// last.
bool IsPalaceEntrance(TileType type) {
    return type >= TileType::KingsPalaceNorth && type <= TileType::KingsPalaceWest;
}

PhaseType CurrentPhase() { return BaseGame::Instance()->TurnManager()->CurrentPhase(); }

bool HasBounty(const Creature& creature) { return creature.HasActiveStatus(SpecialStatusType::Bounty); }

bool StealsFromCaptures(const Hero* hero) {
    return std::ranges::any_of(hero->HeroPowerStatusEffectList(), [](const StatusEffect* effect) {
        return effect->Type() == PersistentEffectType::StatStealEffect &&
               effect->Config().StatStealEffectType ==
                   StatStealPersistentEffectType::SettlementCapturedStealEffect;
    });
}

float Advantage(const EstimatedBattleInformation& battle) {
    return float(battle.DamageToOpponent() - battle.DamageToSelf());
}

// Whether a few such fights, which a rival can have in one turn, would be the end.
bool IsDangerous(const EstimatedBattleInformation& battle) {
    // With 2 damage expected and 6 hearts left, 2 * 3 reaches 6 and the rival is dangerous; with 7
    // hearts it isn't. A fight that the player should win doesn't count, whatever it costs.
    constexpr int Fights = 3;
    return !battle.EstimateWinBattle() && battle.DamageToSelf() * Fights >= battle.SelfHealth;
}

// While heroes may not fight, those who have prestige to lose keep the peace.
bool IsForbiddenFight(const Creature& creature, const Creature& opponent) {
    // There may be no declaration yet, and then nothing is forbidden. Only fights against heroes
    // are held back, and only from a prestige of 4 upwards.
    const KingsDeclarationInfo* declaration = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    return declaration && declaration->Effect == KingsDeclarationEffect::NoBattle && opponent.IsHero() &&
           creature.CreatureStats()->Prestige() > 3;
}

}  // namespace

// Node i belongs to tile i of the tile manager. The nodes are made anew here, so that the scores
// that are added up below start from 0; ScoreCreatures has to come afterwards, or its marks would
// be wiped out.
void MovementPlanner::InitTiles() {
    const std::vector<Tile*>& tiles = BaseGame::Instance()->TileManager()->Tiles();
    _nodes.assign(tiles.size(), {});
    for (size_t i = 0; i < tiles.size(); ++i) {
        MovementPlanningNode& node = _nodes[i];
        node.Position = tiles[i]->MapPos();
        node.Visited = std::ranges::count(_visitedNodes, node.Position) > 0;
        const std::array<Pos, 6> adjacent = HexGrid::Adjacent(node.Position);
        // Neighbours are kept as indices into the nodes. One that has no tile is NoNode and has to
        // be skipped before it is used as an index.
        std::ranges::transform(adjacent, node.Adjacent.begin(), [this](Pos pos) { return FindNode(pos); });
        node.MetaGoalScore = ScoreDistanceToGoal(node.Position);
        CalculateScore(node, tiles[i]);
    }
}

// All of the bonus on the goal itself, nothing of it at the end of its reach.
float MovementPlanner::ScoreDistanceToGoal(Pos pos) const {
    // Without a goal no tile is preferred for its place.
    if (_metaGoal == Pos::InvalidPos) return 0;
    const float falloff = AIConfig().MetaGoalFalloff;
    const float distance = float(Pos::HexDistance(pos, _metaGoal));
    // The curve is shifted and stretched so that it meets 0 at GoalReach. With a falloff of 4,
    // atReach is 1/4: distance 0 gives the whole bonus, 4 gives (1/2 - 1/4) / (3/4) = 1/3 of it,
    // 12 gives nothing and 20 gives -1/9. The falloff has to be above 0, since the goal tile would
    // otherwise divide 0 by 0.
    const float atReach = 1 / (GoalReach / falloff + 1);
    return AIConfig().MetaGoalBonus * (1 / (distance / falloff + 1) - atReach) / (1 - atReach);
}

// Expects a fresh node, since nearly all terms are added to what is there. The factor for a peril
// is body through health: with a body of 6 and 2 hearts the bonus counts three times. Health below
// 1 is taken as 1 to keep the division valid.
void MovementPlanner::CalculateScore(MovementPlanningNode& node, Tile* tile) const {
    const CreatureStats& stats = *Creature().CreatureStats();
    // Even a tile that costs nothing takes one action point, so every step of a route uses some
    // up.
    node.APCost = std::max(1, tile->GetMovementCost(&stats));
    node.TakesAllAP = tile->TakesAllActionPoints(stats);
    ScoreEntry(node, tile);
    if (Creature().IsSpecialStatusAvailable(SpecialStatusType::Stealth, CurrentPhase(), tile))
        node.StandardScore += AIConfig().StealthMoveBonus;
    // The fewer hearts are left, the more a peril is feared.
    if (tile->HasPeril())
        node.OneOffScore += AIConfig().PerilBonus * float(stats.Body()) / float(std::max(stats.Health(), 1));
    ScoreTileType(node, tile);

    const bool isForeignCastle =
        tile->Type() == TileType::ClanCastle && node.Position != Creature().BaseHero()->CastlePos();
    // The goal is the one palace tile that may be entered, so routes don't lead through the palace
    // to somewhere else.
    const bool isPalaceOnTheWay = tile->Category() == TileCategory::Palace && node.Position != _metaGoal;
    const bool isClosed = BaseGame::Instance()->IsPrologue() && tile->IsPrologueAIBlocked();
    // ScoreEntry may have closed the tile already, and a plain assignment would open it again.
    node.Impassable |= isForeignCastle || isPalaceOnTheWay || isClosed || !tile->CanMoveTo();
}

void MovementPlanner::ScoreEntry(MovementPlanningNode& node, Tile* tile) const {
    const CreatureStats* stats = Creature().CreatureStats();
    int damage = _player->EstimateEnterDamage(*tile);
    // Poison hurts by the tile's real movement cost, not by APCost with its minimum of 1. If a
    // tile heals 1, deals 2 and costs 2 to enter, a poisoned creature gets 1 - (2 + 2) = -3.
    if (Creature().HasActiveStatus(SpecialStatusType::Poisoned)) damage += tile->GetMovementCost(stats);
    node.HealthMod = tile->GetEnterHealth(stats) - damage;

    const StatusEffectTileEntryCost* entryCost = tile->TileStatusEffectManager()->GetEntryCost(&Creature());
    if (!entryCost) return;
    const bool canAfford = entryCost->CanAfford(Creature());
    // A price that can be paid lowers the score by the same number at every visit, so a cost of 3
    // gives -3.
    node.StandardScore += canAfford ? -float(entryCost->Cost) : UnaffordableEntry;
    node.Impassable |= !canAfford;
}

void MovementPlanner::ScoreTileType(MovementPlanningNode& node, const Tile* tile) const {
    const QuorvelEngine::AIConfig& config = AIConfig();
    const bool isNight = CurrentPhase() == PhaseType::Night;
    // A tile has one type, so at most one of these branches adds to its score.
    if (tile->Type() == TileType::StoneCircle) {
        if (tile->StoneCircleHasSpiritStone()) node.OneOffScore += config.StoneCircleHasSpiritStoneBonus;
        if (isNight) node.OneOffScore += config.StoneCircleNightBonus;
        if (Creature().HasActiveStatus(SpecialStatusType::Corrupted))
            node.StandardScore += CorruptedOnStoneCircle;
    } else if (tile->Type() == TileType::Settlement) {
        node.OneOffScore += ScoreSettlement(tile);
    } else if (tile->Type() == TileType::Dungeon) {
        // On the first visit the nudge cancels out and the plain bonus is left. Each later visit
        // costs 0.02, enough to decide between routes that are otherwise equal.
        node.OneOffScore += (isNight ? config.ExploreNightBonus : config.ExploreBonus) + DungeonNudge;
        node.StandardScore -= DungeonNudge;
    } else if (IsPalaceEntrance(tile->Type())) {
        const float bonus = _player->PalaceAttackBonus(tile->Type());
        // A bonus of 0 or less counts only while there is a peril on the entrance.
        if (tile->HasPeril() || bonus > 0) node.StandardScore += bonus;
    }
}

float MovementPlanner::ScoreSettlement(const Tile* tile) const {
    float score = 0;
    const Hero* owner = tile->SettlementOwner();
    // The player's own settlement starts from 0. For another owner's, each point of hostility
    // doubles the bonus and each point of friendliness halves it: 3 against 1 gives 2^2 = 4 times
    // the bonus. Without a relation it counts once.
    if (owner != _player->Hero()) {
        const OldAIPlayer::PlayerRelation* relation = _player->GetRelation(owner);
        score = AIConfig().SettlementBonus *
                (relation ? std::exp2(relation->Hostility - relation->Friendliness) : 1);
    }
    for (const Hero* hero : BaseGame::Instance()->Heroes()) {
        // Reach is measured with the action points of a full turn, not with those that the hero
        // has left now. The penalty is taken for each such hero, so the score can fall below 0.
        const int reach = hero->Creature()->CreatureStats()->RefillActionPoints();
        if (StealsFromCaptures(hero) && Pos::HexDistance(tile->MapPos(), hero->Creature()->MapPos()) <= reach)
            score -= AIConfig().NearbyGoldStealerPenalty;
    }
    return score;
}

void MovementPlanner::ScoreCreatures() {
    for (QuorvelEngine::Creature* other : BaseGame::Instance()->Creatures()) {
        const int index = FindNode(other->MapPos());
        // Creatures that the player can't see leave no trace in the scores, so a route may lead
        // onto their tile.
        if (index == NoNode || other->IsKing() || other == &Creature() ||
            !other->IsCurrentlyVisibleTo(&Creature()))
            continue;
        MovementPlanningNode& node = _nodes[size_t(index)];
        if (Creature().IsHostileTo(other)) {
            // Several hostile creatures on one tile add up.
            node.OneOffScore += ScoreFight(*other);
            if (other->IsHero() && IsDangerous(_player->EstimateBattleInformation(*other)))
                for (const int neighbour : node.Adjacent)
                    if (neighbour != NoNode) _nodes[size_t(neighbour)].StandardScore -= FearOfNeighbour;
        } else {
            // Whoever isn't hostile blocks the tile instead of scoring.
            node.Impassable = true;
        }
    }
}

float MovementPlanner::ScoreFight(const QuorvelEngine::Creature& opponent) const {
    // Comes before the checks of health and peace, so such an opponent is worth the full score
    // even to a weak player.
    if (_player->MayStop(opponent)) return FightWithWinner;
    const EstimatedBattleInformation battle = _player->EstimateBattleInformation(opponent);
    // Health equal to the threshold is already too low.
    const bool isTooWeak = Creature().CreatureStats()->Health() <= AIConfig().LowHealthFightThreshold;
    if (isTooWeak || IsForbiddenFight(Creature(), opponent) ||
        !(battle.EstimateWinBattle() || battle.EstimateSurviveBattle()))
        return RefusedFight;

    // A lost fight gets here only if the player is expected to survive it. While the player has a
    // bounty, BountyFear takes the place of the bonus for a guard. At the end a score of 5 becomes
    // 10, and -5 with a BadFightAura of 0.5 becomes -7.5.
    float score = battle.EstimateWinBattle() ? ScoreWonFight(opponent, battle) : ScoreLostFight(battle);
    if (HasBounty(Creature()))
        score += AIConfig().BountyFear;
    else if (opponent.IsKingsGuard())
        score += AIConfig().KingsGuardBonus;
    // A good fight counts twice.
    return score + (score < 0 ? score * AIConfig().BadFightAura : score);
}

float MovementPlanner::ScoreWonFight(const QuorvelEngine::Creature& opponent,
                                     const EstimatedBattleInformation& battle) const {
    const QuorvelEngine::AIConfig& config = AIConfig();
    // The arc tangent squeezes the advantage between -1 and 1, so a huge lead can't drown the
    // other terms: an advantage of 0 gives 0, 1 gives 0.5.
    float score = (std::atan(Advantage(battle)) * 2 / std::numbers::pi_v<float> + config.Agressiveness) *
                  config.AgressivenessBonusMult;
    if (HasBounty(Creature()) && opponent.IsKingsGuard()) score += config.KingsGuardBountyBonus;
    if (HasBounty(opponent)) score += config.BountyAttractiveness;
    if (opponent.IsBane()) score += config.BaneBonus;
    if (const OldAIPlayer::PlayerRelation* relation = _player->GetRelation(opponent.Hero())) {
        // The square makes strong feelings weigh more, and the absolute value keeps the sign:
        // hostility 3 against friendliness 1 adds 4, the reverse takes 4 away.
        const float grudge = relation->Hostility - relation->Friendliness;
        score += grudge * std::abs(grudge);
    }
    return score;
}

float MovementPlanner::ScoreLostFight(const EstimatedBattleInformation& battle) const {
    const float advantage = Advantage(battle);
    // Fear grows with the square of the difference in damage. With an Agressiveness of 1 and an
    // advantage of -3 this is 1 - 0.8 * 9 = -6.2, before the multiplier.
    return (AIConfig().Agressiveness - FearCurve * advantage * advantage) * AIConfig().FearBonusMult;
}

}  // namespace Veskaran::QuorvelEngine
