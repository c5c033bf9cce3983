#include "client/hud/encounters/EncounterComponents.h"

#include "client/hud/encounters/BattlerAnimation.h"
#include "client/hud/encounters/BoardIcon.h"
#include "client/hud/encounters/BurnDropContainer.h"
#include "client/hud/encounters/Burndown.h"
#include "client/hud/encounters/CombatBattlerPanel.h"
#include "client/hud/encounters/CombatManager.h"
#include "client/hud/encounters/CombatMenu.h"
#include "client/hud/encounters/CombatMenuVisualizeState.h"
#include "client/hud/encounters/DiceNameLabel.h"
#include "client/hud/encounters/EncounterScreen.h"
#include "client/hud/encounters/EncounterStartStates.h"
#include "client/hud/encounters/EncounterStats.h"
#include "client/hud/encounters/FighterWidgets.h"
#include "client/hud/encounters/PerilDiceResolveEffect.h"
#include "client/hud/encounters/PerilWidgets.h"
#include "client/hud/encounters/PerilsManager.h"
#include "client/hud/encounters/PerilsMenuController.h"
#include "client/hud/encounters/PerilsMenuVisualizeState.h"

namespace Veskaran::QuorvelVantle {

void RegisterEncounterComponents() {
    Vantle::RegisterComponents<EncounterScreen, BoardIcon, Burndown, BurnDropContainer, DiceNameLabel>();
    Vantle::RegisterComponents<BattlerAnimation, CombatBattlerPanel, FighterPlate, SymbolLegend>();
    Vantle::RegisterComponents<CombatManager, CombatMenu, CombatMenuStartState, CombatMenuVisualizeState>();
    Vantle::RegisterComponents<PerilsManager, PerilsMenuController, PerilsMenuStartState,
                               PerilsMenuVisualizeState>();
    Vantle::RegisterComponents<PerilDiceResolveEffect, PerilEffect, UIPerilInfo, UIPerilSymbolPanel>();
    Vantle::RegisterComponents<UICombatantStats, UIPerilHeroStats>();
}

}  // namespace Veskaran::QuorvelVantle
