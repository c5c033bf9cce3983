/*
 * Collects the widgets of cards that the local player loses, then animates them. OnWake subscribes
 * to the rules' messages, the handlers fill _cards, and Run waits for the first card before it
 * starts the Show of the derived state. Stolen cards end at the owner portrait of the highlight
 * layout, while lost shelf cards burn. The widgets are weak references, so each use checks for
 * null, and each FinishState clears up what an interrupted animation left behind.
 */
#include "client/hud/states/VisualizeCardLossStates.h"

#include <algorithm>

#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;

SAVED_MEMBERS(VisualizeCardLossState, WaitForCards, StolenCardDepth, StolenCardScale, Flight)
SAVED_MEMBERS_OF(VisualizeCardsStolenFromHandState, VisualizeCardLossState, DelayPerCard)
SAVED_MEMBERS_OF(VisualizeCardsStolenFromShelfState, VisualizeCardLossState, PopScale, FlightDelay)

Routine VisualizeCardLossState::Run() {
    const double deadline = Time::ScaledTime() + WaitForCards;
    // Ends at the first card or at the deadline, whichever comes first. With no card, Show is
    // skipped and the state just finishes.
    co_await Vantle::Until([&] { return !_cards.empty() || Time::ScaledTime() >= deadline; });
    if (!_cards.empty()) co_await Show();
    FinishState();
}

void VisualizeCardLossState::FlyToThief(size_t index) {
    UICardController* card = _cards[index];
    if (!card) return;
    const UIHighlightLayout& layout = *UIHighlightLayout::Instance();
    // A tween still running on the card would compete with the flight for its transform.
    Vantle::Tween::StopAll(card->Transform());
    // Keeping the pose lets the flight start where the card is seen, though its local coordinates
    // now belong to the layout.
    card->Transform().SetParentKeepingPose(&layout.Transform());
    // Each later card gets its own depth step, so overlapping cards keep a fixed order: index 2
    // lies two separations from StolenCardDepth.
    SetFinalDepth(card->SceneObject(),
                  StolenCardDepth + UICardController::ElementWidgetkitDepthSeparation * int(index));
    // Fans the cards out between -15 and 9 degrees. Indexes 0 to 4 give -15, -3, 9, -9 and 3, and
    // index 5 starts again at -15.
    const float tilt = float(12 * index % 30) - 15;
    Flight.Play(card->Transform())
        .LocalPosition(layout.Transform().InverseTransformPoint(layout.OwnerPortrait->Transform().Position()))
        .LocalRotation(Vantle::Quaternion::AngleAxis(tilt, -Vantle::Vector3::Forward))
        .Scale(StolenCardScale);
}

// From the hand.

void VisualizeCardsStolenFromHandState::OnWake() {
    UILocalPlayerHandController* hand = UILocalPlayerHandController::Find();
    // Without a hand nothing is subscribed, so Run waits out WaitForCards and finishes.
    if (!hand) return;
    Keep(hand->KeepRemovedCards());
    _messageRegister.Add<Player::Message::RemoveCardFromHand>(
        this, &VisualizeCardsStolenFromHandState::AddStolenCardToQueue);
}

void VisualizeCardsStolenFromHandState::AddStolenCardToQueue(Player* player, Card* card) {
    if (player != BaseGame::Instance()->LocalPlayer()) return;
    if (UICardController* widget = UILocalPlayerHandController::Find()->GetCardController(card)) {
        widget->ChangeState<CardDisabledState>();
        _cards.emplace_back(widget);
    }
}

Routine VisualizeCardsStolenFromHandState::Show() {
    for (size_t index = 0; index < _cards.size(); ++index) {
        // Staggers the starts: with the default values, three cards leave at 0, 0.25 and 0.5
        // seconds, and the last arrives at 1.
        if (index > 0) co_await Vantle::Seconds(DelayPerCard);
        if (UICardController* card = _cards[index]) {
            // Taken out of the hand before the flight, so FinishState doesn't treat it as a card
            // still to be removed.
            UILocalPlayerHandController::Find()->RemoveCard(card->Card());
            card->ChangeState<CardDisabledState>();
        }
        FlyToThief(index);
    }
    co_await Vantle::Seconds(Flight.Duration);
}

// An interruption must not leave a card in the hand that the player no longer has.
void VisualizeCardsStolenFromHandState::FinishState() {
    // Only a card that still has a hand controller, and that the controller does remove, is
    // destroyed. Cards already in flight stay.
    for (UICardController* card : _cards)
        if (card && card->HandController() && card->HandController()->RemoveCard(card->Card()))
            card->Destroy();
    VisualizeCardLossState::FinishState();
}

// From the shelf.

void VisualizeShelfLossState::OnWake() {
    ICardShelf* shelf = ICardShelf::Find();
    if (!shelf) return;
    _messageRegister.Add<Creature::Message::UnequipCard>(this, &VisualizeShelfLossState::AddCardToQueue);
    shelf->OpenForPresentation(nullptr);
}

void VisualizeShelfLossState::AddCardToQueue(Creature* creature, Card* card,
                                             UnequippedCardDestination destination, int slotIndex) {
    // The message comes for other creatures and other destinations too; only thefts from the local
    // player's creature are queued.
    if (destination != UnequippedCardDestination::Stolen ||
        creature != BaseGame::Instance()->LocalPlayer()->Creature())
        return;
    // Taking the widget from its slot makes this state responsible for it, and FinishState
    // destroys it unless it has moved to the highlight layout.
    UICardController* widget = ICardShelf::Find()->TakeCardControllerFromSlot(card->Action(), slotIndex);
    if (!widget)
        return Log::Warn("Attempted to {0} card {1} from slot {2} but could not find a uiCard", _deed,
                         card->AssetIdString(), slotIndex);
    widget->SetEnabled(false);
    _cards.emplace_back(widget);
}

Routine VisualizeShelfLossState::Show() {
    constexpr float ShelfOpening = 0.1f;
    co_await Vantle::Seconds(ShelfOpening);
    co_await ShowOnShelf();
}

void VisualizeShelfLossState::CloseShelf() {
    if (ICardShelf* shelf = ICardShelf::Find()) shelf->Close();
}

void VisualizeShelfLossState::FinishState() {
    // A card below the highlight layout has left the shelf for its flight and is kept. The others
    // would remain on a closing shelf.
    for (UICardController* card : _cards)
        if (card && !card->SceneObject().ComponentAbove<UIHighlightLayout>()) card->Destroy();
    CloseShelf();
    VisualizeCardLossState::FinishState();
}

Routine VisualizeCardsLostFromShelfState::ShowOnShelf() {
    for (UICardController* card : _cards)
        if (card) card->PlayBurnEffect();
    // The burn has no fixed length here: the wait ends once every weak reference is empty, which
    // means that all the widgets are gone.
    co_await Vantle::Until(
        [&] { return std::ranges::none_of(_cards, [](const UICardController* card) { return card; }); });
}

Routine VisualizeCardsStolenFromShelfState::ShowOnShelf() {
    // First the cards swell together at their parent's origin; a scale of 1 becomes 1.2.
    for (UICardController* card : _cards)
        if (card)
            Flight.Play(card->Transform()).LocalPosition({}).Scale(card->Transform().LocalScale() * PopScale);
    co_await Vantle::Seconds(Flight.Duration);
    // Moved off the shelf before it closes, or they would close with it. This also makes
    // FinishState leave them alone.
    for (UICardController* card : _cards)
        if (card) card->Transform().SetParentKeepingPose(&UIHighlightLayout::Instance()->Transform());
    CloseShelf();
    co_await Vantle::Seconds(FlightDelay);
    for (size_t index = 0; index < _cards.size(); ++index) FlyToThief(index);
    co_await Vantle::Seconds(Flight.Duration);
}

}  // namespace Veskaran::QuorvelVantle
