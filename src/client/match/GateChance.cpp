#include "client/match/GateChance.h"

#include "client/match/LocalHero.h"
#include "engine/ai/planning/PerilForecast.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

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

bool IsGateHopeless(const Tile& gate) {
    constexpr double LeastHope = 0.03;
    return GateChance(gate) < LeastHope;
}

Tile* GoodGateBeside() {
    constexpr double WorthTheWay = 0.1;
    Tile* beside = nullptr;
    double best = 0, bestBeside = 0;
    for (Tile* gate : BaseGame::Instance()->TileManager()->GetPalaceTiles(false)) {
        if (gate->IsOccupied()) continue;
        const double chance = GateChance(*gate);
        best = std::max(best, chance);
        if (chance <= bestBeside || !gate->IsAdjacentTo(LocalHero::Creature().MapPos())) continue;
        beside = gate;
        bestBeside = chance;
    }
    return beside && !IsGateHopeless(*beside) && bestBeside + WorthTheWay > best ? beside : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
