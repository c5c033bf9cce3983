#include "client/hud/states/ConfirmGameState.h"

#include <cmath>
#include <utility>

#include "assets/DiceAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/MapController.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/match/CostlyStrike.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/menus/UIConfirmPanel.h"
#include "common/text/LetterCase.h"
#include "engine/ai/planning/PerilForecast.h"
#include "engine/board/TileManager.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringIndex.h"
#include "localisation/StringTable.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Tile;
using VantleCommon::StringIndex;
using VantleCommon::StringTable;

namespace {

using QuorvelEngine::PerilForecast;

std::string Percent(double chance) {
    const int percent = int(std::lround(chance * 100));
    return chance > 0 && percent < 1 ? StringTable::Text("UI_PALACE_ENTRY_BELOW_ONE_PERCENT")
                                     : StringTable::Text("UI_PALACE_ENTRY_PERCENT", percent);
}

// Whoever will hardly pass reads what would help: his cards, or else another gate, or else more dice.
std::string ChanceText(const Tile& tile, const PerilForecast& forecast, const std::string& stat,
                       QuorvelEngine::Hero& hero) {
    constexpr double GoodChance = 0.5, WorthTheWay = 0.1, Noticeable = 0.005;
    const std::string chance = Percent(forecast.Chance);
    const Tile* easiest = nullptr;
    double best = forecast.ChanceWithCards + WorthTheWay;
    if (forecast.Chance < GoodChance)
        for (const Tile* gate : QuorvelEngine::BaseGame::Instance()->TileManager()->GetPalaceTiles(false)) {
            if (gate == &tile || !gate->HasPeril()) continue;
            const double other = PerilForecast::Of(*hero.Creature(), *gate).Chance;
            if (other < best) continue;
            easiest = gate;
            best = other;
        }
    if (easiest)
        return StringTable::Text("UI_PALACE_ENTRY_EASIER_GATE", chance,
                                 MapController::Instance()->GetTileName(easiest), Percent(best));
    if (forecast.ChanceWithCards > forecast.Chance + Noticeable)
        return StringTable::Text("UI_PALACE_ENTRY_BURN_CARDS", chance, Percent(forecast.ChanceWithCards));
    return forecast.Chance < GoodChance ? StringTable::Text("UI_PALACE_ENTRY_RAISE_STAT", chance, stat)
                                        : StringTable::Text("UI_PALACE_ENTRY_CHANCE", chance);
}

// A peril lies face down, so its symbols are only named to whoever sees through it. How many there are is
// known of every gate.
std::string PerilText(const Tile& tile, QuorvelEngine::Hero& hero) {
    const auto forecast = PerilForecast::Of(*hero.Creature(), tile);
    std::string symbols;
    if (hero.Scout()->HasScoutedTile(&tile))
        for (const QuorvelEngine::DiceSymbol symbol : forecast.OpenSymbols)
            symbols += "[icon=" + QuorvelEngine::GetDiceSymbolAsset(symbol)->PerilSymbolIconName + "]";
    else
        symbols = StringTable::Text("UI_PALACE_ENTRY_SYMBOLS", forecast.OpenSymbols.size());
    const std::string stat =
        StringTable::Text("STAT_" + Common::ToUpper(NameOf(tile.Peril()->CharacterStatsType())));
    return StringTable::Text("UI_PALACE_ENTRY_PERIL", stat, forecast.Dice, symbols) + "\n" +
           ChanceText(tile, forecast, stat, hero) + "\n" + StringTable::Text("UI_PALACE_ENTRY_FAILURE");
}

// What waits at this gate now.
std::string PalaceEntryText(const Tile& tile) {
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    QuorvelEngine::Hero& hero = *game.LocalPlayer()->Hero();
    const bool hasQuest = game.QuestManager()->CheckTileForClanQuest(&tile, &hero);
    const bool canBanish =
        game.LocalPlayer()->Creature()->HasActiveStatus(QuorvelEngine::SpecialStatusType::SpiritWalker);
    const std::string gate = hasQuest && tile.HasPeril() ? StringTable::Text("UI_PALACE_ENTRY_QUEST")
                             : hasQuest                  ? StringTable::Text("UI_PALACE_ENTRY_QUEST_ONLY")
                             : tile.HasPeril()           ? PerilText(tile, hero)
                                                         : StringTable::Text("UI_PALACE_ENTRY_OPEN");
    const QuorvelEngine::Creature* foe = tile.GetCreature(hero.Creature());
    const std::string fight = foe && foe->IsVisibleToLocalPlayer(false)
                                  ? StringTable::Text("UI_PALACE_ENTRY_FOE", NameOfCreature(*foe)) + "\n"
                                  : "";
    return fight + gate + "\n" +
           (canBanish ? StringTable::Text("UI_PALACE_ENTRY_BANISH")
                      : std::string(StringIndex::Strings(StringIndex::UI_PALACE_ENTRY_BODY_TEXT)));
}

}  // namespace

void ConfirmGameState::OnWake() {
    Keep(PlayerInput::Instance()->SuspendCardInput());
    _messageRegister.Add<PlayerInput::Message::CompleteTurn>(this, &ConfirmGameState::OnPlayerCompleteTurn);
}

void ConfirmGameState::StartConfirmPalaceMovement(const Tile* tile, Answer confirmMovementTransaction) {
    StartConfirmTileEntryCostMovement(tile, StringIndex::Strings(StringIndex::UI_PALACE_ENTRY_TITLE),
                                      PalaceEntryText(*tile), true, std::move(confirmMovementTransaction));
}

void ConfirmGameState::StartConfirmTileEntryCostMovement(const Tile* tile, std::string_view titleText,
                                                         std::string_view bodyText, bool canConfirm,
                                                         Answer confirmMovementTransaction) {
    _isConfirmedByWaiting = canConfirm;
    Ask(tile, titleText, bodyText, canConfirm, std::move(confirmMovementTransaction));
}

void ConfirmGameState::StartConfirmStrike(const CostlyStrike& strike, Answer confirmMovementTransaction) {
    Ask(strike.Place, strike.Title, strike.Description, true, std::move(confirmMovementTransaction));
    if (_confirmPanel && strike.Target) _confirmPanel->ShowFoe(*strike.Target);
}

void ConfirmGameState::Ask(const Tile* tile, std::string_view titleText, std::string_view bodyText,
                           bool canConfirm, Answer confirmMovementTransaction) {
    _confirmPanel = Vantle::World::Find<UIConfirmPanel>();
    if (!_confirmPanel) return FinishState();
    Keep(TimerManager::Limit(
        TimerType::Confirmation, [this](bool turnEnding) { OnLocalTimerEnded(turnEnding); }, 0,
        _isConfirmedByWaiting ? "" : "TIMER_OUTCOME_STAY"));
    _confirmPanel->Show(tile, titleText, bodyText, canConfirm, std::move(confirmMovementTransaction),
                        [self = Vantle::WeakReference<ConfirmGameState>(this)] {
                            if (self && std::exchange(self->_confirmPanel, nullptr)) self->FinishState();
                        });
}

void ConfirmGameState::OnLocalTimerEnded(bool turnEnding) { Choose(_isConfirmedByWaiting && !turnEnding); }

void ConfirmGameState::Choose(bool moves) {
    if (_confirmPanel) moves ? _confirmPanel->ConfirmSelected() : _confirmPanel->CancelSelected();
}

void ConfirmGameState::FinishState() {
    UIConfirmPanel* asking = std::exchange(_confirmPanel, nullptr);
    GameState::FinishState();
    if (asking) asking->CancelSelected();
}

}  // namespace Veskaran::QuorvelVantle
