/*
 * Makes the component classes of the dice known to the engine in a single call. They are
 * registered in groups: the die's own classes, the controller with its box and grids, the rollers
 * with their flick and jiggle helpers, the states of the roll menu, and one for the wind. A new
 * dice component that needs registering belongs in one of these lists.
 */
#include "client/dice/DiceAudio.h"
#include "client/dice/DiceBoxBuilder.h"
#include "client/dice/DiceController.h"
#include "client/dice/DiceFlickArrow.h"
#include "client/dice/DiceFlickListener.h"
#include "client/dice/DiceJiggler.h"
#include "client/dice/DicePreventWindEffect.h"
#include "client/dice/DiceRollMenuStates.h"
#include "client/dice/DiceTray.h"
#include "client/dice/DieCaption.h"
#include "client/dice/PhysicalDie.h"
#include "client/dice/RollPanel.h"

namespace Veskaran::QuorvelVantle {

void RegisterDiceComponents() {
    Vantle::RegisterComponents<PhysicalDie, DiceAudio, DieCaption>();
    Vantle::RegisterComponents<DiceController, DiceBoxBuilder, DiceMatchScreenWidth, DiceGrid, DicePerilsGrid,
                               DiceTray>();
    Vantle::RegisterComponents<AutomaticDiceRoller, RemoteDiceRoller, DiceFlickListener, DiceFlickArrow,
                               DiceJiggler>();
    Vantle::RegisterComponents<DiceRollMenuNoneState, DiceRollMenuBurnState, DiceRollMenuRollState,
                               DiceRollMenuResolveState, DiceRollMenuDoneState, RollPanel>();
    Vantle::RegisterComponents<DicePreventWindEffect>();
}

}  // namespace Veskaran::QuorvelVantle
