#include "client/hud/encounters/perils/PerilDiceResolveEffect.h"

#include "client/dice/DiceController.h"
#include "client/dice/DiceGrid.h"
#include "client/dice/EncounterCues.h"
#include "client/dice/PhysicalDie.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/encounters/perils/PerilWidgets.h"
#include "client/hud/encounters/perils/PerilsMenuController.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(PerilDiceResolveEffect, NextDieDelay, EndDelay, _escapedAudio, _failedAudio)

Vantle::Routine PerilDiceResolveEffect::StrikeOutSymbols() {
    _isComplete = false;
    const PerilsMenuController& menu = *PerilsMenuController::Instance();
    DiceController& dice = *DiceController::Instance();
    dice.ClearUnexplodedDice();
    dice.ClearUnrolledDice();
    dice.RemoveActiveDice(false);

    DiceGrid& grid = *dice.SideGridSet(Side::Left).PerilsGrid;
    while (PhysicalDie* die = grid.Pop()) {
        menu.PerilSymbolPanel->DestroySymbolAtIndex(die->ResolutionData.ResolutionIndex);
        die->Remove(DiceResolution::Hit);
        co_await Vantle::Seconds(EncounterSeconds(NextDieDelay));
    }
    const bool isBeaten = BaseGame::Instance()->ActivePerilChallenge()->RequirementsMet();
    PlayIfSeen(isBeaten ? _escapedAudio : _failedAudio);
    co_await Vantle::Seconds(EncounterSeconds(EndDelay));

    if (isBeaten && menu.PerilCard()) {
        menu.PerilCard()->PlayBurnEffect();
        while (menu.PerilCard()) co_await Vantle::NextFrame();
    }
    _isComplete = true;
}

}  // namespace Veskaran::QuorvelVantle
