/*
 * Keeps a card in the fan while it is over the hand: entering adds it, leaving takes it out and
 * brings it to the front, and dropping it makes it idle.
 */
#include "client/hud/cards/drops/PlayerHandDropContainer.h"

#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/states/CardHandStates.h"

namespace Veskaran::QuorvelVantle {

void PlayerHandDropContainer::OnDragEnter(UICardController& item) { item.FanElement()->AddToFan(false); }

void PlayerHandDropContainer::OnDragExit(UICardController& item) {
    item.FanElement()->RemoveFromFan();
    item.FanElement()->BringToFront();
}

void PlayerHandDropContainer::DropItem(UICardController& item) { item.ChangeState<CardIdleState>(); }

}  // namespace Veskaran::QuorvelVantle
