#include "client/hud/encounters/BurnDropContainer.h"

#include "client/dice/EncounterCues.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UICardSmokeController.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/hud/encounters/Burndown.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(BurnDropContainer, DropPose)

bool BurnDropContainer::IsBurning() const { return SceneObject().Component<Burndown>()->IsBurning(); }

void BurnDropContainer::OnDragEnter(UICardController& item) {
    _burndownWasBurning = IsBurning();
    if (!_burndownWasBurning) return;
    if (!CardSurroundings::HelpsInEncounter(*item.Card())) item.Warn("UI_CARD_BURNT_IN_VAIN");
    item.HoverSmoke->StartHoverSmoke(item.PanelDepth() + UICardController::ElementWidgetkitDepthSeparation);
    Rumble(0, 0.35f);
}

void BurnDropContainer::OnDragExit(UICardController& item) { item.HoverSmoke->StopHoverSmoke(); }

void BurnDropContainer::DropItem(UICardController& item) {
    CardWaitForMessageState::Request(item, [&item] { item.Burn(); });
    Rumble(0.35f, 0.35f);
}

}  // namespace Veskaran::QuorvelVantle
