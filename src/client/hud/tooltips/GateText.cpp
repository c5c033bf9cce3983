/*
 * Writes what a palace gate holds for the local player, worked out afresh at each call. GateText
 * chooses between a quest, the peril and an open gate; PerilText puts together the dice, the
 * symbols and what a failure means, and ChanceText adds the chance with advice that depends on it.
 * A game with a local hero has to be running, and the advice to take another gate also needs the
 * map.
 */
#include "client/hud/tooltips/GateText.h"

#include <algorithm>

#include "assets/DiceAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/MapController.h"
#include "client/match/GateChance.h"
#include "common/text/LetterCase.h"
#include "engine/ai/planning/PerilForecast.h"
#include "engine/board/Tile.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

// Seen from the local player's seat, each gate lies in a corner of the palace.
std::string CornerOf(const Tile& gate) {
    constexpr std::string_view Corners[]{"UI_PALACE_ENTRY_TOP_RIGHT", "UI_PALACE_ENTRY_TOP_LEFT",
                                         "UI_PALACE_ENTRY_BOTTOM_RIGHT", "UI_PALACE_ENTRY_BOTTOM_LEFT"};
    const MapController& map = *MapController::Instance();
    // The inverse rotation turns the gate's place into the axes of the player's seat. The signs of
    // z and x, measured from the world's origin, then pick the corner: z = -3 and x = 4 give index
    // 2 * 0 + 1 = 1, the top left.
    const Vantle::Vector3 towardsSeat = map.SeatRotation().Inverse() * map.GetWorldPos(&gate);
    return StringTable::Text(Corners[2 * (towardsSeat.z > 0) + (towardsSeat.x > 0)]);
}

// A player who will hardly pass reads what would help: his cards, or else another gate, or else more dice.
std::string ChanceText(const Tile& tile, const PerilForecast& forecast, const std::string& stat) {
    constexpr double GoodChance = 0.5, WorthTheWay = 0.1;
    const std::string chance = PercentText(forecast.Chance),
                      withCards = PercentText(forecast.ChanceWithCards);
    // Another gate is only looked for if the chance without cards is below one half.
    const Tile* best = forecast.Chance < GoodChance ? BestGate() : nullptr;
    // The other gate has to beat this one by ten points even after the cards are burnt: if they
    // raise 0.30 to 0.35 here, it must offer 0.45. BestGate may also return this very gate, which
    // is no advice.
    if (best && best != &tile && GateChance(*best) >= forecast.ChanceWithCards + WorthTheWay)
        return StringTable::Text("UI_PALACE_ENTRY_EASIER_GATE", withCards,
                                 MapController::Instance()->GetTileName(best), CornerOf(*best),
                                 PercentText(GateChance(*best)));
    // Compared as printed, so that cards whose gain wouldn't show in the text aren't mentioned.
    const std::string known = withCards != chance
                                  ? StringTable::Text("UI_PALACE_ENTRY_BURN_CARDS", chance, withCards)
                                  : StringTable::Text("UI_PALACE_ENTRY_CHANCE", chance);
    // The hint about the stat or the quest is left out once the cards bring the chance to one
    // half.
    if (forecast.ChanceWithCards >= GoodChance) return known;
    const PlayerQuestData* quests = BaseGame::Instance()->LocalPlayerQuestData();
    // True once a completed quest had palace entry as its reward. Missing quest data counts as
    // true as well, so the player is then told to raise the stat rather than to wait for a quest.
    const bool wasLedIn = !quests || std::ranges::any_of(quests->CompletedQuests, [](const Quest* quest) {
        return quest->QuestInfo()->TestReward.Type == QuestRewardType::PalaceEntry;
    });
    return known + " " +
           StringTable::Text(wasLedIn ? "UI_PALACE_ENTRY_RAISE_STAT" : "UI_PALACE_ENTRY_AWAIT_QUEST", stat);
}

// Each gate has the same peril in every match, so that it is no secret, as others are that lie face down.
std::string PerilText(const Tile& tile, const Hero& hero) {
    const auto forecast = PerilForecast::Of(*hero.Creature(), tile);
    std::string symbols;
    for (const DiceSymbol symbol : forecast.OpenSymbols)
        symbols += "[icon=" + GetDiceSymbolAsset(symbol)->PerilSymbolIconName + "]";
    // Without open symbols, the text says so with a 0 instead of leaving a gap.
    if (symbols.empty()) symbols = StringTable::Text("UI_PALACE_ENTRY_SYMBOLS", 0);
    const std::string stat =
        StringTable::Text("STAT_" + Common::ToUpper(NameOf(tile.Peril()->CharacterStatsType())));
    // With a chance to live of 0.9, the text warns of a 10 percent risk of death. The plain
    // wording is for a failure that can't kill.
    const std::string failure =
        forecast.ChanceToLive < 1
            ? StringTable::Text("UI_PALACE_ENTRY_FATAL", PercentText(1 - forecast.ChanceToLive))
            : StringTable::Text("UI_PALACE_ENTRY_FAILURE");
    return StringTable::Text("UI_PALACE_ENTRY_PERIL", stat, forecast.Dice, symbols) + "\n" +
           ChanceText(tile, forecast, stat) + "\n" + failure;
}

}  // namespace

std::string GateText(const Tile& gate) {
    const BaseGame& game = *BaseGame::Instance();
    const Hero& hero = *game.LocalPlayer()->Hero();
    // On a gate with a peril, a quest that opens it replaces the text of the peril. The clan quest
    // of the tile is only looked up where there is no peril.
    if (gate.HasPeril())
        return DoesQuestOpen(gate) ? StringTable::Text("UI_PALACE_ENTRY_QUEST") : PerilText(gate, hero);
    const bool hasQuest = game.QuestManager()->CheckTileForClanQuest(&gate, &hero) != nullptr;
    return StringTable::Text(hasQuest ? "UI_PALACE_ENTRY_QUEST_ONLY" : "UI_PALACE_ENTRY_OPEN");
}

}  // namespace Veskaran::QuorvelVantle
