#include "client/match/GateChance.h"

#include <algorithm>
#include <vector>

#include "client/match/LocalHero.h"
#include "engine/ai/EstimatedBattleInformation.h"
#include "engine/ai/planning/PerilForecast.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

bool IsFightFatal(const Creature& hero, const Tile& tile) {
    const Creature* foe = tile.GetCreature(&hero);
    if (!foe || !foe->IsVisibleToLocalPlayer(false) || ChangesPlaces(hero, *foe)) return false;
    const bool isBanished = foe->IsKing() && hero.HasActiveStatus(SpecialStatusType::SpiritWalker);
    return !isBanished && !EstimatedBattleInformation::Estimate(hero, *foe).EstimateSurviveBattle();
}

}  // namespace

bool DoesQuestOpen(const Tile& gate) {
    const Quest* quest =
        BaseGame::Instance()->QuestManager()->CheckTileForClanQuest(&gate, LocalHero::Creature().Hero());
    return quest && quest->QuestInfo()->TestReward.Type == QuestRewardType::PalaceEntry;
}

double GateChance(const Tile& gate) {
    Creature& hero = LocalHero::Creature();
    if (!gate.HasPeril() || DoesQuestOpen(gate)) return 1;
    return PerilForecast::Of(hero, gate).ChanceWithCards;
}

bool IsStepHopeless(const Tile& tile) {
    constexpr double LeastHope = 0.03;
    Creature& hero = LocalHero::Creature();
    if (HealthForStep(hero, tile) >= hero.CreatureStats()->Health() || IsFightFatal(hero, tile)) return true;
    if (tile.Category() != TileCategory::Palace || !tile.HasPeril() || DoesQuestOpen(tile)) return false;
    const auto peril = PerilForecast::Of(hero, tile);
    return peril.ChanceWithCards < std::max(LeastHope, 1 - peril.ChanceToLive);
}

Tile* BestGate() {
    constexpr double WorthTheWay = 0.1, AsGood = 0.8, AfterFight = 0.5;
    struct Candidate {
        Tile* Gate;
        double Chance;
    };
    std::vector<Candidate> gates;
    for (Tile* gate : BaseGame::Instance()->TileManager()->GetPalaceTiles(false)) {
        const Creature* creature = gate->GetCreature(&LocalHero::Creature());
        const bool mustFight = creature && creature->IsVisibleToLocalPlayer(false);
        gates.push_back({gate, GateChance(*gate) * (mustFight ? AfterFight : 1)});
    }
    const auto easiest = std::ranges::max_element(gates, {}, &Candidate::Chance);
    if (easiest == gates.end()) return nullptr;
    Candidate best = *easiest;
    int way = LocalHero::ActionPointsTo(*best.Gate);
    for (const Candidate& other : gates) {
        if (other.Chance + WorthTheWay <= easiest->Chance || other.Chance < easiest->Chance * AsGood)
            continue;
        const int otherWay = LocalHero::ActionPointsTo(*other.Gate);
        const bool isReachable = otherWay > 0, isNearer = otherWay < way || way == 0;
        if (!isReachable || !(isNearer || (otherWay == way && other.Chance > best.Chance))) continue;
        best = other;
        way = otherWay;
    }
    return best.Gate;
}

}  // namespace Veskaran::QuorvelVantle
