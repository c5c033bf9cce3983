/*
 * Judges the local hero's way into the palace: his chance at a gate, whether a step is hopeless,
 * and which gate to head for. The chances come from the peril forecast, but a gate without peril
 * or one that his quest opens counts as certain. BestGate first sieves the gates by chance and
 * then picks by the way in action points.
 */
#include "client/match/GateChance.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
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
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

bool IsFightFatal(const Creature& hero, const Tile& tile) {
    const Creature* foe = tile.GetCreature(&hero);
    // A foe that the local player can't see counts as none, so the answer doesn't betray it.
    if (!foe || !foe->IsVisibleToLocalPlayer() || ChangesPlaces(hero, *foe)) return false;
    const bool isBanished = foe->IsKing() && hero.HasActiveStatus(SpecialStatusType::SpiritWalker);
    return !isBanished && !EstimatedBattleInformation::Estimate(hero, *foe).EstimateSurviveBattle();
}

}  // namespace

std::string PercentText(double chance) {
    constexpr double Certain = .9999;  // the sum of many chances may fall just short of 1
    // For example, 0.997 rounds to 100 but is held at 99, and 0.99995 gives 100. A chance of 0.004
    // rounds to 0 and gets the text for less than one percent, while exactly 0 is shown as 0.
    const int percent = std::min(int(std::lround(chance * 100)), chance < Certain ? 99 : 100);
    return chance > 0 && percent < 1 ? VantleCommon::StringTable::Text("UI_PALACE_ENTRY_BELOW_ONE_PERCENT")
                                     : VantleCommon::StringTable::Text("UI_PALACE_ENTRY_PERCENT", percent);
}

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
    // A step that costs exactly the health he has left is hopeless too.
    if (HealthForStep(hero, tile) >= hero.CreatureStats()->Health() || IsFightFatal(hero, tile)) return true;
    if (tile.Category() != TileCategory::Palace || !tile.HasPeril() || DoesQuestOpen(tile)) return false;
    const auto peril = PerilForecast::Of(hero, tile);
    // His chance to enter must reach both 0.03 and his risk of dying. With a chance to live of 0.6
    // the bar is 0.4, so an entry chance of 0.35 is hopeless.
    return peril.ChanceWithCards < std::max(LeastHope, 1 - peril.ChanceToLive);
}

Tile* BestGate() {
    constexpr double WorthTheWay = 0.1, AsGood = 0.8;
    std::vector<std::pair<Tile*, double>> gates;  // with his chances there
    double easiest = 0;
    for (Tile* gate : BaseGame::Instance()->TileManager()->GetPalaceTiles(false)) {
        const Creature* creature = gate->GetCreature(&LocalHero::Creature());
        if (creature && creature->IsVisibleToLocalPlayer()) continue;
        gates.emplace_back(gate, GateChance(*gate));
        easiest = std::max(easiest, gates.back().second);
    }
    // A gate must come close to the easiest both by difference and by ratio. If the easiest has
    // 0.9, others need more than 0.8; if it has 0.3, they need at least 0.24. The easiest itself
    // stays, so the list is empty only if no gate was free.
    std::erase_if(gates, [=](const auto& gate) {
        return gate.second + WorthTheWay <= easiest || gate.second < easiest * AsGood;
    });
    // The shortest way wins, and the better chance settles a tie. A way of zero or less ranks
    // behind all others.
    const auto best = std::ranges::min_element(gates, {}, [](const auto& gate) {
        const int way = LocalHero::ActionPointsTo(*gate.first);
        return std::pair(way > 0 ? way : std::numeric_limits<int>::max(), -gate.second);
    });
    return best == gates.end() ? nullptr : best->first;
}

}  // namespace Veskaran::QuorvelVantle
