#include "client/hud/encounters/BoardIcon.h"
#include "client/hud/encounters/BurnDropContainer.h"
#include "client/hud/encounters/Burndown.h"
#include "client/hud/encounters/DiceNameLabel.h"
#include "client/hud/encounters/DiceResolveEffectController.h"
#include "client/hud/encounters/EncounterBackground.h"
#include "client/hud/encounters/EncounterScreen.h"
#include "client/hud/encounters/EncounterStartStates.h"
#include "client/hud/encounters/EncounterStats.h"
#include "client/hud/encounters/StageRoom.h"
#include "client/hud/encounters/fights/BattlerAnimation.h"
#include "client/hud/encounters/fights/CombatBattlerPanel.h"
#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/fights/CombatMenu.h"
#include "client/hud/encounters/fights/CombatMenuVisualizeState.h"
#include "client/hud/encounters/fights/FighterWidgets.h"
#include "client/hud/encounters/fights/PiercedShields.h"
#include "client/hud/encounters/perils/PerilDiceResolveEffect.h"
#include "client/hud/encounters/perils/PerilWidgets.h"
#include "client/hud/encounters/perils/PerilsManager.h"
#include "client/hud/encounters/perils/PerilsMenuController.h"
#include "client/hud/encounters/perils/PerilsMenuVisualizeState.h"

namespace Veskaran::QuorvelVantle {

void RegisterEncounterComponents() {
    Vantle::RegisterComponents<EncounterScreen, EncounterBackground, BoardIcon, Burndown, BurnDropContainer,
                               DiceNameLabel, StageRoom>();
    Vantle::RegisterComponents<BattlerAnimation, CombatBattlerPanel, FighterPlate, SymbolLegend,
                               FighterWarning, PiercedShields>();
    Vantle::RegisterComponents<CombatManager, CombatMenu, CombatMenuStartState, CombatMenuVisualizeState>();
    Vantle::RegisterComponents<PerilsManager, PerilsMenuController, PerilsMenuStartState,
                               PerilsMenuVisualizeState>();
    Vantle::RegisterComponents<DiceResolveEffectController, PerilDiceResolveEffect, PerilEffect, UIPerilInfo,
                               UIPerilSymbolPanel, UICombatantStats>();
}

}  // namespace Veskaran::QuorvelVantle
