// Which victory the player plays for, and which tile it heads for because of that.

#include <algorithm>
#include <limits>

#include "common/logging/Log.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Outweighs all that a player can have done.
constexpr float ProgressOfWinner = 100;
// Compared with hostility less friendliness in TakeRevenge. A difference of exactly 2 is still
// borne.
constexpr float MaxHostilityToBear = 2;
// The weight of another hero's way to the palace, beside that of this player's way to him.
constexpr double PalaceDistanceWeight = 2.5;

// The traits that a strategy adds to the hero's own, in the order of VictoryType.
constexpr AITrait StrategyTraits[] = {
    AITrait::DungeonHunter | AITrait::QuestHunter,
    AITrait::StoneCircleUser | AITrait::DungeonHunter | AITrait::QuestHunter, AITrait::ProtectPalace,
    AITrait::BaneHunter | AITrait::RotLover};

bool IsActive(const Player& player, SpecialStatusType status) {
    return player.Creature()->HasActiveStatus(status);
}

// The distance to the nearest palace tile, which is 0 for a hero who stands on one. Without any
// palace tiles it is 0 as well, so DefendKing then judges by the way to the hero alone.
int DistanceToPalace(Pos pos) {
    const std::vector<Tile*> palace = BaseGame::Instance()->TileManager()->GetPalaceTiles(false);
    if (palace.empty()) return 0;
    const auto distance = [pos](const Tile* tile) { return Pos::HexDistance(pos, tile->MapPos()); };
    return distance(*std::ranges::min_element(palace, {}, distance));
}

// Rot that the cards in hand could still bring. One card can count twice: a cost that gains 2 rot
// together with the RotPath validator adds 3. Cards that a computer player will not use are left
// out; for other players computerPlayer is null and the whole hand counts.
int RotInHand(const Player& player, const OldAIPlayer* computerPlayer) {
    int rot = 0;
    for (const Card* card : player.Cards()) {
        if (computerPlayer && computerPlayer->HasDoNotUseCard(card->AssetId)) continue;
        if (card->Cost().Type == CardCostType::Gain && card->Cost().StatsType == CreatureStatsType::Rot)
            rot += card->GetCurrentCostValue(player.Hero());
        if (card->AIBeneficialValidator() == AIBeneficialValidator::RotPath) ++rot;
    }
    return rot;
}

// Only the leader gets a weight, and only with prestige above 0. A lead of 3 gives 1.3, a tie at
// the top gives the first in the ranking 1, and everyone else has 0.
float PrestigeWeight(const Player& player) {
    const bool isLeader = BaseGame::Instance()->PrestigeLeader() == &player;
    return isLeader && player.Creature()->CreatureStats()->Prestige() > 0
               ? 1 + 0.1f * float(OldAIPlayer::PrestigeLead())
               : 0;
}

}  // namespace

// Relies on the ranking having the leader in first place: prestige of 7 and 4 gives 3. With fewer
// than two players ranked there is no lead to measure, and the result is 0.
int OldAIPlayer::PrestigeLead() {
    const BaseGame* game = BaseGame::Instance();
    const std::vector<PlayerId>& ranking = game->PlayerPrestigeRanking();
    if (ranking.size() < 2) return 0;
    const auto prestigeAt = [&](size_t place) {
        return game->GetPlayer(ranking[place])->Creature()->CreatureStats()->Prestige();
    };
    return prestigeAt(0) - prestigeAt(1);
}

// Works for any player: a computer player of this kind is judged by its own weights, any other by
// the neutral ones. The weights passed in are overwritten, so callers can reuse one array.
// Defeating the King has a fixed base of 0.5, which makes it the choice while the other three
// weights stay low.
VictoryType OldAIPlayer::GetStrategy(const Player& player, StrategyWeights& metaStrategyWeights) {
    static const QuorvelEngine::AIConfig neutralConfig;
    const OldAIPlayer* computerPlayer = ToOldAIPlayer(&player);
    const QuorvelEngine::AIConfig& config = computerPlayer ? computerPlayer->_aiConfig : neutralConfig;
    const auto weightOf = [&](VictoryType strategy) -> float& {
        return metaStrategyWeights[size_t(strategy)];
    };
    weightOf(VictoryType::DefeatKing) = 0.5f * config.MetaAssassinWeight;
    weightOf(VictoryType::BanishKing) = BanishProgress(player) * config.MetaSpiritWeight;
    weightOf(VictoryType::Prestige) = PrestigeWeight(player) * config.MetaPrestigeWeight;
    weightOf(VictoryType::Rot) =
        RotProgress(player, RotInHand(player, computerPlayer)) * config.MetaRotWeight;
    // Favours the strategy in use, so that a slight lead of another one does not make the player
    // switch back and forth from turn to turn.
    if (computerPlayer) weightOf(computerPlayer->_metaStrategy) += LoyaltyBonus;
    // The place in the array is the value of the enum, so the two must keep the same order. Among
    // equal weights the first one wins.
    return VictoryType(std::ranges::max_element(metaStrategyWeights) - metaStrategyWeights.begin());
}

// Chooses the player's own strategy first, then measures how near the others are to winning, for
// use in GetRelationScore.
void OldAIPlayer::GetNewStrategy() {
    StrategyWeights weights;
    const VictoryType strategy = GetStrategy(*this, weights);
    if (strategy != _metaStrategy) {
        // The old traits must go while _metaStrategy still names the old strategy; otherwise they
        // would stay in the weights and pile up with each change.
        ApplyTraits(_metaStrategy, false);
        _metaStrategy = strategy;
        ApplyTraits(_metaStrategy, true);
    }
    for (PlayerRelation& relation : _relations)
        if (const Player* player = BaseGame::Instance()->GetPlayer(relation.PlayerId)) {
            // Only the weights matter here; the strategy returned is ignored.
            GetStrategy(*player, weights);
            const bool isWinner =
                IsActive(*player, SpecialStatusType::SpiritWalker) || IsAboutToWin(*player->Creature());
            // GetRelationScore takes off half of this value, so a hero who is about to win loses
            // 50 points there.
            relation.WinProgress = isWinner ? ProgressOfWinner : std::ranges::max(weights);
        }
}

// A Spirit Walker banishes the King without a fight. Whoever lives through one can strike again.
bool OldAIPlayer::CanFaceKing(const QuorvelEngine::Creature& creature) {
    // Without a King nobody can face him, not even a Spirit Walker.
    const King* king = BaseGame::Instance()->King();
    return king && (creature.HasActiveStatus(SpecialStatusType::SpiritWalker) ||
                    EstimatedBattleInformation::Estimate(creature, *king).EstimateSurviveBattle());
}

// The battle estimate stands last, so it is made only for heroes who are already in the palace. In
// the prologue nobody counts as about to win.
bool OldAIPlayer::IsAboutToWin(const QuorvelEngine::Creature& creature) {
    return !BaseGame::Instance()->IsPrologue() && creature.IsHero() && creature.StandsInPalace() &&
           CanFaceKing(creature);
}

// The strategy is the index into StrategyTraits, so the table needs an entry for every strategy,
// in the order of the enum.
void OldAIPlayer::ApplyTraits(VictoryType metaStrategy, bool add) {
    _aiConfig.ApplyTraits(StrategyTraits[size_t(metaStrategy)], add);
}

// The goal.

void OldAIPlayer::SetMetaGoal(MetaGoal goal, Pos pos) {
    // Sets the reason and the tile together. DefendKing and AttackKing set the reason by
    // themselves, since they may find no tile to go with it.
    _metaGoal = goal;
    _movementPlanner.SetMetaGoal(pos);
}

// Goes through the wishes by rank: stopping a winner comes before everything, then the end game if
// the player is ready for it, else stones, quest and revenge.
void OldAIPlayer::CalculateMetaGoal() {
    if (StopWinner()) return;
    if (!IsReadyForEndGame()) {
        const bool isCollecting = _metaStrategy == VictoryType::BanishKing && CollectSpiritStones();
        if (isCollecting) return;
        FollowQuest();
        // Has to run after FollowQuest, because the goal set last is the one that holds: a hated
        // hero in sight replaces the quest.
        TakeRevenge();
    } else if (_metaStrategy == VictoryType::Prestige) {
        DefendKing();
    } else {
        AttackKing();
    }
}

// Compares the plain hex distance with the action points and leaves the cost of the tiles aside:
// with 3 points, a winner 3 tiles away may be stopped, one 4 tiles away may not.
bool OldAIPlayer::MayStop(const QuorvelEngine::Creature& winner) const {
    return IsAboutToWin(winner) && !Creature()->StandsInPalace() && winner.IsCurrentlyVisibleTo(Creature()) &&
           Pos::HexDistance(winner.MapPos(), Creature()->MapPos()) <=
               Creature()->CreatureStats()->ActionPoints();
}

// Takes the first rival in the order of the players that can be stopped. The list needs no test
// for the player itself: MayStop asks that the winner is in the palace and that this hero is not,
// which cannot both hold for one creature.
bool OldAIPlayer::StopWinner() {
    for (const Player* player : BaseGame::Instance()->Players()) {
        const QuorvelEngine::Creature& rival = *player->Creature();
        if (!MayStop(rival)) continue;
        SetMetaGoal(MetaGoal::DefendKing, rival.MapPos());
        return true;
    }
    return false;
}

bool OldAIPlayer::IsReadyForEndGame() const {
    const BaseGame* game = BaseGame::Instance();
    const bool isAtThrone = Creature()->StandsInPalace();
    // Outside the palace, banishing depends on the Spirit Walker status alone. This return comes
    // before HasAttackTimeCome, so the time of attack does not send such a player in without it.
    if (_metaStrategy == VictoryType::BanishKing && !isAtThrone)
        return IsActive(*this, SpecialStatusType::SpiritWalker);
    const King* king = game->King();
    // Once this holds, neither the perils at the palace nor the estimate of the battle is looked
    // at.
    if (HasAttackTimeCome()) return true;

    const std::vector<Tile*> palace = game->TileManager()->GetPalaceTiles(false);
    const bool isPalaceOpen = std::ranges::any_of(palace, [](const Tile* tile) { return !tile->HasPeril(); });
    if (game->IsPrologue() || !king || !isPalaceOpen) return false;
    if (_metaStrategy == VictoryType::Prestige) return true;
    const EstimatedBattleInformation battle = EstimateBattleInformation(*king);
    // In the palace it is enough to survive, since the hero can strike again from there. From
    // outside, the estimate must also promise the King's death.
    return battle.EstimateSurviveBattle() && (isAtThrone || battle.EstimateKill());
}

// The leader in prestige wins once the King has died of his rot, so nobody may kill the King before. The
// player heads for a hero who is close to both the palace and its own hero.
void OldAIPlayer::DefendKing() {
    // The reason is set even if no other hero is in sight; the planner then keeps the tile it had
    // before.
    _metaGoal = MetaGoal::DefendKing;
    int lowestScore = std::numeric_limits<int>::max();
    for (const Player* player : BaseGame::Instance()->Players()) {
        const QuorvelEngine::Creature* other = player->Creature();
        if (player == this || !other->IsCurrentlyVisibleTo(Creature())) continue;
        // A low score is best. A hero 2 tiles away and 3 from the palace scores 2 + 7 = 9, as 7.5
        // is cut to 7; one 5 tiles away but 1 from the palace scores 5 + 2 = 7 and is chosen.
        // Between equal scores the earlier player stays.
        const int score = Pos::HexDistance(other->MapPos(), Creature()->MapPos()) +
                          int(DistanceToPalace(other->MapPos()) * PalaceDistanceWeight);
        if (score >= lowestScore) continue;
        lowestScore = score;
        _movementPlanner.SetMetaGoal(other->MapPos());
    }
}

void OldAIPlayer::AttackKing() {
    _metaGoal = MetaGoal::AttackKing;
    Message::ReachedEndGameForStrategy::Send(this, _metaStrategy);
    // The side is stored along with the goal because PalaceAttackBonus tells the sides apart by
    // it. Without an entrance both keep their old values.
    if (const Tile* entrance = ChoosePalaceEntrance()) {
        _movementPlanner.SetMetaGoal(entrance->MapPos());
        _palaceSide = entrance->Type();
    }
}

// An open one if there is any; else the one to which the hero's quests have led, or the one whose peril it
// can best overcome. Of equally good ones it takes the nearest.
const Tile* OldAIPlayer::ChoosePalaceEntrance() const {
    const BaseGame* game = BaseGame::Instance();
    // Pairs compare the stat first and the distance only if the stats are equal. A stat of 5 at
    // distance 4 beats a stat of 4 at distance 1. The distance is negated so that the nearer tile
    // is the greater: -2 beats -5.
    const auto ease = [this](const Tile* tile) {
        return std::pair(Creature()->CreatureStats()->GetStat(tile->Peril()->CharacterStatsType()),
                         -Pos::HexDistance(tile->MapPos(), Creature()->MapPos()));
    };
    std::vector<Tile*> open, guarded;
    const Tile* easiest = nullptr;
    for (Tile* tile : game->TileManager()->GetPalaceTiles(false)) {
        // Sorts the sides into three groups. Those held by a peril other than a palace peril are
        // the last resort, used only when no side is open, the quests point nowhere and there is
        // no easiest side.
        if (!tile->HasPeril())
            open.push_back(tile);
        else if (tile->Peril()->Card()->Type() != CardType::PalacePeril)
            guarded.push_back(tile);
        else if (!easiest || ease(tile) > ease(easiest))
            easiest = tile;
    }
    // Open sides are drawn at random, so two calls can give different entrances.
    if (!open.empty()) return BaseGame::Instance()->GameplayRandom().Pick(open);
    const PlayerQuestData* quests = game->QuestManager()->GetPlayerQuestDataForHero(Hero());
    if (quests && quests->CurrentTier == game->Config()->QuestManagerConfig.QuestTierCount)
        return game->TileManager()->GetTile(Hero()->PalaceQuestPos());
    return easiest ? easiest : BaseGame::Instance()->GameplayRandom().Pick(guarded);
}

float OldAIPlayer::PalaceAttackBonus(TileType side) const {
    if (_palaceSide == TileType::None) return _aiConfig.KingsPalaceBonus;
    return side == _palaceSide ? -_aiConfig.KingsPalaceBonus : 0;
}

// True when it heads for a stone. The last of the nearest circles wins, also over a quest that is as near.
bool OldAIPlayer::CollectSpiritStones() {
    const Pos from = Creature()->MapPos();
    Pos target = Pos::InvalidPos;
    // The way to the quest is the limit to beat: with the quest at 4, a circle at distance 5 is
    // passed over, while one at 3 is taken and becomes the new limit.
    int distance =
        _questTile ? Pos::HexDistance(from, _questTile->MapPos()) : std::numeric_limits<int>::max();
    for (const Tile* circle : BaseGame::Instance()->TileManager()->TilesByType(TileType::StoneCircle)) {
        if (!circle->StoneCircleHasSpiritStone() || Pos::HexDistance(from, circle->MapPos()) > distance)
            continue;
        target = circle->MapPos();
        distance = Pos::HexDistance(from, target);
    }
    // With a quest at hand, false leaves the goal to FollowQuest, either because no stone is near
    // enough or because the quest lies on that very circle.
    if (_questTile && (target == Pos::InvalidPos || target == _questTile->MapPos())) return false;
    SetMetaGoal(MetaGoal::SpiritStone, target);
    return true;
}

// Without a quest tile the goal is left as it was, and only a warning is logged.
void OldAIPlayer::FollowQuest() {
    if (_questTile)
        SetMetaGoal(MetaGoal::Quest, _questTile->MapPos());
    else
        Log::Warn(LogTag::AI, "AIPlayer {0} doesn't have a current quest, so doesn't have anything to do!",
                  Info().Id);
}

void OldAIPlayer::TakeRevenge() {
    for (const PlayerRelation& relation : _relations) {
        // Friendliness offsets hostility: 3.5 against 1 leaves 2.5 and calls for revenge, 3.5
        // against 2 leaves 1.5 and does not. The loop goes on after a match, so the last such hero
        // in sight sets the goal.
        if (relation.Hostility - relation.Friendliness <= MaxHostilityToBear) continue;
        const Player* player = BaseGame::Instance()->GetPlayer(relation.PlayerId);
        if (player && player->Creature()->IsCurrentlyVisibleTo(Creature()))
            SetMetaGoal(MetaGoal::Revenge, player->Creature()->MapPos());
    }
}

}  // namespace Veskaran::QuorvelEngine
