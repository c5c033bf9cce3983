// Which victory the player plays for, what it wants next because of that, and where that lies.

#include <algorithm>

#include "common/logging/Log.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Places = std::vector<Pos>;

bool IsSpiritWalker(const Player& player) {
    return player.Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker);
}

// The player's prestige, measured against the best of the others.
float PrestigeProgress(const Player& player) {
    const BaseGame* game = BaseGame::Instance();
    // The first in the ranking who isn't the player is taken as the best rival, so this relies on
    // the ranking's order. With 7 prestige against 4 the result is 1.3, with 4 against 7 it is
    // 0.7, and without a rival it is 1.
    for (const PlayerId playerId : game->PlayerPrestigeRanking())
        if (const Player* rival = game->GetPlayer(playerId); rival && rival != &player)
            return 1 + 0.1f * float(player.Creature()->CreatureStats()->Prestige() -
                                    rival->Creature()->CreatureStats()->Prestige());
    return 1;
}

int RotInHand(const Player& player) {
    int rot = 0;
    // A card can count twice over, once for Rot gained as its cost and once for its instant
    // change. A card that lowers Rot at once brings the sum down.
    for (const Card* card : player.Cards()) {
        if (card->Cost().Type == CardCostType::Gain && card->Cost().StatsType == CreatureStatsType::Rot)
            rot += card->GetCurrentCostValue(player.Hero());
        rot += card->GetInstantStatChange(CreatureStatsType::Rot);
    }
    return rot;
}

template <class Condition>
void AddTiles(Places& places, const std::vector<Tile*>& tiles, Condition qualifies) {
    // std::invoke lets callers pass a member function of Tile as well as a lambda.
    for (const Tile* tile : tiles)
        if (std::invoke(qualifies, tile)) places.push_back(tile->MapPos());
}

void AddBanes(Places& places) {
    for (const Bane* bane : BaseGame::Instance()->Banes()) places.push_back(bane->MapPos());
}

void AddQuestFor(Places& places, const Quest* quest, QuestTestRewardType reward) {
    if (quest && quest->QuestInfo()->HasTestReward() && quest->QuestInfo()->TestRewardType() == reward)
        places.push_back(quest->Tile()->MapPos());
}

// The open sides and the one that the last quest leads to; where there is none, any.
Places PalaceEntrances(const Quest* quest) {
    const BaseGame* game = BaseGame::Instance();
    const std::vector<Tile*> sides = game->TileManager()->GetPalaceTiles(false);
    Places places;
    AddTiles(places, sides, [](const Tile* tile) { return !tile->HasPeril() && !tile->IsOccupied(); });
    // The tile of a last-tier quest is added even if it has a peril or is occupied. It may then be
    // in the list twice, which doesn't alter which candidate is nearest.
    if (quest && quest->QuestInfo()->Tier == game->Config()->QuestManagerConfig.QuestTierCount)
        places.push_back(quest->Tile()->MapPos());
    if (places.empty()) AddTiles(places, sides, [](const Tile*) { return true; });
    return places;
}

}  // namespace

// The strategy.

float NewAIPlayer::GetMetaStrategyWeight(const Player& player, VictoryType metaStrategy) {
    // The weighting belongs to the hero's asset, so two heroes in the same position can lean
    // towards different victories. Defeating the King has a fixed 0.5 in place of a measure of
    // progress: with a weighting of 2 it scores 1, while prestige level with the best rival scores
    // 2.
    const float weighting =
        GetNewAIConfig(player.Creature()->AssetId()).GetMetaStrategyWeighting(metaStrategy);
    switch (metaStrategy) {
        case VictoryType::DefeatKing: return 0.5f * weighting;
        case VictoryType::BanishKing: return BanishProgress(player) * weighting;
        case VictoryType::Prestige: return PrestigeProgress(player) * weighting;
        case VictoryType::Rot: return RotProgress(player, RotInHand(player)) * weighting;
        default:
            Log::Warn("Cannot calculate MetaStrategyWeight Unsupported VictoryType: {0}", metaStrategy);
            return 0;
    }
}

// Of equally good ones the first.
VictoryType NewAIPlayer::GetStrategy(const Player& player, StrategyWeights& metaStrategyWeights) {
    // The index is used as the VictoryType, so the array must follow the order of the enum's
    // values.
    for (size_t i = 0; i < metaStrategyWeights.size(); ++i)
        metaStrategyWeights[i] = GetMetaStrategyWeight(player, VictoryType(i));
    const auto* planner = dynamic_cast<const NewAIPlayer*>(&player);
    // The strategy in force gets a bonus, so that small shifts don't make the seat change its mind
    // each turn. Were the bonus 0.1, a current strategy at 1.0 would hold against another at 1.05.
    // The size check keeps a strategy without a slot from indexing past the array, and other kinds
    // of player get no bonus.
    if (planner && size_t(planner->_metaStrategy) < metaStrategyWeights.size())
        metaStrategyWeights[size_t(planner->_metaStrategy)] += LoyaltyBonus;
    return VictoryType(std::ranges::max_element(metaStrategyWeights) - metaStrategyWeights.begin());
}

// The goal.

void NewAIPlayer::CalculateMetaGoal() {
    // The goal must be set first, since CalculateMetaGoalPos looks for tiles by _goal.
    _goal = ChooseMetaGoal();
    _aiPlanner.SetMetaGoal(CalculateMetaGoalPos());
}

NewAIPlayer::MetaGoal NewAIPlayer::ChooseMetaGoal() {
    const bool wouldFight = _metaStrategy == VictoryType::DefeatKing || _metaStrategy == VictoryType::Rot;
    // Playing to defeat the King or for Rot ends in a fight, so readiness is tried out in a
    // simulated one. Banishing needs the spirit walker status instead, and a seat that plays for
    // prestige is never ready.
    const bool isReady = wouldFight ? CalculateReadyToAttackKing()
                                    : _metaStrategy == VictoryType::BanishKing && IsSpiritWalker(*this);
    // The order sets the priorities. An attack that can be made now goes before stopping a rival
    // in the palace, and that goes before this seat's own way into the palace. A seat that would
    // fight also turns to the end game once the attack time has come, ready or not.
    if (isReady && CanAttackKing()) return MetaGoal::AttackKing;
    if (!HeroesThreateningKing().empty()) return MetaGoal::DefendKing;
    if (isReady || (wouldFight && HasAttackTimeCome())) return ChooseEndGame();

    const bool hasQuest = BaseGame::Instance()->QuestManager()->GetPlayerActiveQuest(this) != nullptr;
    switch (_metaStrategy) {
        case VictoryType::DefeatKing: return hasQuest ? MetaGoal::Quest : MetaGoal::GainCombatStrength;
        case VictoryType::BanishKing: return MetaGoal::GainSpiritStones;
        case VictoryType::Prestige: return hasQuest ? MetaGoal::Quest : MetaGoal::GainPrestige;
        case VictoryType::Rot: return MetaGoal::GainRot;
        // With no strategy that is known here, the earlier goal stays.
        default: return _goal;
    }
}

NewAIPlayer::MetaGoal NewAIPlayer::ChooseEndGame() {
    // An open quest is finished first, unless the attack time has come.
    if (BaseGame::Instance()->QuestManager()->GetPlayerActiveQuest(this) && !HasAttackTimeCome())
        return MetaGoal::Quest;
    // Sent each time the choice falls on entering the palace, so listeners may get it more than
    // once in a match.
    Message::ReachedEndGameForStrategy::Send(this, _metaStrategy);
    return MetaGoal::EnterPalace;
}

// A player is ready when its copy would win against the King's.
bool NewAIPlayer::CalculateReadyToAttackKing() {
    King* king = BaseGame::Instance()->King();
    // With no King, or no levels left for a trial fight, the seat counts as not ready.
    if (!king || !HasRoomForStep()) return false;
    RefreshSimTargets();
    // The level is opened after the refresh and encloses the whole fight, because
    // RefreshSimTargets does nothing while a simulation is running.
    const SimLevel level(*_simPlayer, SimChangeSourceType::Combat);
    _simPlayer->SimCreature().StartCombat(king, nullptr);
    PlanningNode fight(_simPlayer->SimCreature(), GetSimTarget(*king));
    _simPlayer->RunCombatSim(fight);
    // Any result other than a victory, such as one where neither side wins, means not ready.
    return fight.CombatResult->GetResult(CombatRole::Attacker) == CombatResult::Result::Victory;
}

void NewAIPlayer::ResolveSymbolsToDamage(const std::vector<DiceResolution>& resolutions, int damageFromDealer,
                                         int& pierceFromDealer, int& damageToDealer) {
    const auto count = [&](DiceResolution resolution) {
        return int(std::ranges::count(resolutions, resolution));
    };
    pierceFromDealer += count(DiceResolution::Pierce);
    // The pierces are added first because this sum uses them. The min stops spare pierces from
    // turning into damage. From a balance of 0 and 2 damage, 3 hits, 2 blocks and 1 pierce give 2
    // + 3 - 1 = 4; with 3 pierces the last term is 0 and the result 5.
    damageToDealer = damageFromDealer + count(DiceResolution::Hit) +
                     std::min(0, damageToDealer - count(DiceResolution::Block) + pierceFromDealer);
}

// The tiles that lead to the goal.

std::vector<Pos> NewAIPlayer::HeroesThreateningKing() const {
    Places places;
    // The seat's own hero is left out, so its own stay in the palace doesn't set off DefendKing.
    for (const Player* player : BaseGame::Instance()->Players())
        if (player != this && player->Creature()->StandsInPalace())
            places.push_back(player->Creature()->MapPos());
    return places;
}

std::vector<Pos> NewAIPlayer::MetaGoalCandidates() const {
    const BaseGame* game = BaseGame::Instance();
    const Quest* quest = game->QuestManager()->GetPlayerActiveQuest(this);
    Places places;
    switch (_goal) {
        case MetaGoal::DefendKing: return HeroesThreateningKing();
        case MetaGoal::EnterPalace: return PalaceEntrances(quest);
        case MetaGoal::AttackKing: return {Pos::KingPos};
        // An empty list on purpose: CalculateMetaGoalPos then looks for the closest dungeon.
        case MetaGoal::GainCombatStrength: return {};
        case MetaGoal::GainPrestige:
            AddTiles(places, game->TileManager()->TilesByType(TileType::Settlement),
                     &Tile::IsSettlementTerrorised);
            AddBanes(places);
            for (const QuorvelEngine::Hero* hero : game->Heroes())
                if (hero != Hero()) places.push_back(hero->Creature()->MapPos());
            // Returns without the quest fallback below. If there is no terrorised settlement, no
            // bane and no other hero, the goal has no position.
            return places;
        case MetaGoal::GainSpiritStones:
            AddQuestFor(places, quest, QuestTestRewardType::SpiritStone);
            AddTiles(places, game->TileManager()->TilesByType(TileType::StoneCircle),
                     &Tile::StoneCircleHasSpiritStone);
            break;
        case MetaGoal::GainRot:
            AddQuestFor(places, quest, QuestTestRewardType::Rot);
            AddBanes(places);
            break;
        case MetaGoal::Quest: break;
        default: Log::Error("Cannot calcualte MetaGoalPos for unknown MetaGoal: {0}", _goal); return {};
    }
    // For the Quest goal this is the one source of a candidate. For stones and Rot it steps in
    // only when nothing on the board offers them, and then any active quest will do, whatever its
    // reward.
    if (places.empty() && quest) places.push_back(quest->Tile()->MapPos());
    return places;
}

// The nearest candidate, of equally near ones the first. What is nowhere in sight may lie in a dungeon.
Pos NewAIPlayer::CalculateMetaGoalPos() const {
    const Pos from = Creature()->MapPos();
    const Places places = MetaGoalCandidates();
    // Hex distance takes no account of perils or of what the way costs. Of candidates at distances
    // 3, 2 and 2 the second is chosen.
    if (!places.empty())
        return *std::ranges::min_element(places, {}, [from](Pos pos) { return Pos::HexDistance(from, pos); });

    // The remaining goals have no use for a dungeon, so without a candidate they yield InvalidPos.
    // GainCombatStrength gets here each time, as its list is empty.
    if (_goal != MetaGoal::GainCombatStrength && _goal != MetaGoal::GainSpiritStones &&
        _goal != MetaGoal::GainRot)
        return Pos::InvalidPos;
    BaseGame* game = BaseGame::Instance();
    const Tile* dungeon =
        game->TileManager()->GetClosestTileOfType(TileType::Dungeon, from, game->GameplayRandom(), false);
    return dungeon ? dungeon->MapPos() : Pos::InvalidPos;
}

}  // namespace Veskaran::QuorvelEngine
