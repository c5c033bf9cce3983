// Drawing, playing, equipping and burning cards.

#include <algorithm>

#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/draw/UIDeck.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardDraggingState.h"
#include "client/hud/cards/states/CardEquippedState.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/encounters/Burndown.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/CustomSequence.h"
#include "client/prologue/steps/FocusAdviceSequenceElement.h"
#include "common/core/Random.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "piloting/Pilot.h"
#include "piloting/Thumbs.h"
#include "piloting/moves/Moves.h"
#include "vantle/scene/World.h"

namespace Piloting {
namespace {

using namespace Veskaran::QuorvelEngine;
using namespace Veskaran::QuorvelVantle;

Random cardWhim(1);

std::vector<UICardController*> HandCards() {
    const UILocalPlayerHandController* hand = UILocalPlayerHandController::Find();
    return hand ? hand->CardControllers() : std::vector<UICardController*>();
}

bool BelongsInSlot(const Card& card) {
    return card.Action() == CardAction::Equip || card.Action() == CardAction::Follower;
}

// An empty slot, or a tile in sight that the rules allow.
std::optional<Target> TargetOfCard(const Card& card) {
    const Player& player = *BaseGame::Instance()->LocalPlayer();
    if (!card.CanAfford(player.Hero())) return std::nullopt;
    if (BelongsInSlot(card)) {
        if (const ICardShelf* shelf = ICardShelf::Find())
            for (UICardSlot* slot : shelf->Slots(card.Action()))
                if (!slot->UICard()) return Target::Object(slot->SceneObject());
        return std::nullopt;
    }
    static const PlaceCardValidator validator;
    std::vector<Tile*> tiles = BaseGame::Instance()->TileManager()->Tiles();
    cardWhim.Shuffle(tiles);
    for (const Tile* tile : tiles) {
        if (!tile ||
            !validator.IsValid(tile->MapPos(), PlaceCardValidator::MakeContext(player.Creature(), &card)))
            continue;
        const Target target = Target::Tile(tile->MapPos().x, tile->MapPos().y);
        if (target.PlaceToClick()) return target;
    }
    return std::nullopt;
}

// Walks the hand to the card, and holds the trigger until it has been aimed and played. Slots and the fire
// need no aim.
void CarryCardByPad(Pilot& pilot, const Vantle::WeakReference<UICardController>& card, const Target& target) {
    using enum Vantle::PadControl;
    const auto isRaised = [&] { return card && card->IsIn<CardSelectedState>(); };
    for (size_t presses = 0; presses <= HandCards().size() && !isRaised(); ++presses) {
        pilot.PressPad(DPadLeft);
        pilot.Seconds(0.1f);
    }
    if (!isRaised()) return;
    pilot.SetPadButton(RightTrigger, true);
    pilot.Seconds(0.5f);
    Thumbs::Reach(pilot, target);
    pilot.PressPad(Action1);
    pilot.SetPadButton(RightTrigger, false);
}

// Holds the card over its target until the ring has filled, and lets go in any case.
void CarryCard(Pilot& pilot, UICardController& card, Vantle::Vector2 grip, const Target& target) {
    if (pilot.HasOnlyGamepad()) return CarryCardByPad(pilot, &card, target);
    constexpr float PatienceSeconds = 2;
    const Vantle::WeakReference<CardDraggingState> drag = card.SceneObject().Component<CardDraggingState>();
    pilot.MoveTo(grip);
    pilot.SetButton(Vantle::MouseButton::Left, true);
    pilot.MoveTo(grip + Vantle::Vector2(0, 200));
    pilot.Seconds(0.5f);
    for (float waited = 0; waited < PatienceSeconds && drag && drag->IsCurrentState(); waited += 0.4f) {
        if (const auto place = target.PlaceToClick()) pilot.MoveTo(*place);
        pilot.Seconds(0.4f);
        if (drag && drag->AllowsDrop()) break;
    }
    pilot.SetButton(Vantle::MouseButton::Left, false);
}

}  // namespace

// The prologue asks for a card, or for any two items.
bool FollowCardAdvice(Pilot& pilot) {
    for (const auto* advice : Vantle::World::FindAll<FocusAdviceSequenceElement>()) {
        if (!advice->IsWaiting()) continue;
        const bool wantsItems = advice->EndTrigger == FocusAdviceEndTrigger::EquipAnyTwoCards;
        for (UICardController* card : HandCards()) {
            if (wantsItems ? !BelongsInSlot(*card->Card()) : card->Card()->AssetId != advice->EndTriggerCard)
                continue;
            const Pos pos = advice->EndTriggerPos;
            const auto* fire = Vantle::World::Find<Burndown>();
            const auto grip = Target::Object(card->SceneObject()).PlaceToClick();
            const std::optional<Target> target = fire && fire->IsBurning()
                                                     ? Target::Object(fire->SceneObject())
                                                 : pos != Pos::InvalidPos ? Target::Tile(pos.x, pos.y)
                                                                          : TargetOfCard(*card->Card());
            if (!grip || !target) continue;
            CarryCard(pilot, *card, *grip, *target);
            return true;
        }
    }
    return false;
}

bool PutCardBack(Pilot& pilot) {
    const bool isScripted = Vantle::World::Find<CustomSequence>();
    for (UICardController* card : HandCards()) {
        // A script may be pointing at it, or waiting for it.
        const auto* drawn = dynamic_cast<const CardDrawFocusState*>(card->CurrentState());
        if (isScripted && !(drawn && drawn->HasFloor())) continue;
        if (pilot.HasOnlyGamepad() && card->IsIn<CardSelectedState, CardFocusState, CardDrawFocusState>()) {
            pilot.PressPad(Vantle::PadControl::DPadDown);
            return true;
        }
        if (card->IsIn<CardFocusState, CardDrawFocusState>())
            return pilot.TryClick(Target::Object(card->SceneObject()));
        if (!card->IsIn<CardSelectedState>()) continue;
        // One that was drawn in mid-turn is raised without the pointer, and sinks only when that leaves it.
        const auto grip = Target::Object(card->SceneObject()).PlaceToClick();
        if (grip && !card->IsHoverOver()) pilot.MoveTo(*grip);
        pilot.MoveTo({1, 300});  // a raised card keeps the hero from moving
        return true;
    }
    if (isScripted) return false;
    // An item of the shelf may be enlarged, too. On a tablet, a hand that was touched keeps the next tap from
    // the board.
    const bool hasItemInFocus = std::ranges::any_of(
        Vantle::World::FindAll<UICardController>(),
        [](const UICardController* card) { return card->IsIn<CardEquippedFocusState>(); });
    if (hasItemInFocus && pilot.HasOnlyGamepad()) {
        GoBack(pilot);
        return true;
    }
    return (hasItemInFocus || UIHandController::IsHandheld()) &&
           pilot.TryClick(Target::Named("Cards/Dismiss"));
}

// The hero keeps his last two.
bool BurnCard(Pilot& pilot) {
    const auto* fire = Vantle::World::Find<Burndown>();
    const std::vector<UICardController*> cards = HandCards();
    if (!fire || !fire->IsBurning() || !BaseGame::Instance()->LocalPlayerInEncounter() || cards.size() < 3)
        return false;
    for (UICardController* card : cards) {
        const auto grip =
            card->IsIn<CardIdleState>() ? Target::Object(card->SceneObject()).PlaceToClick() : std::nullopt;
        if (!grip) continue;
        CarryCard(pilot, *card, *grip, Target::Object(fire->SceneObject()));
        return true;
    }
    return false;
}

bool DrawCard(Pilot& pilot) {
    std::vector<UIDeck*> decks = Vantle::World::FindAll<UIDeck>();
    std::erase_if(decks, [](const UIDeck* deck) { return !deck->Enabled(); });
    if (decks.empty()) return false;
    UIDeck& deck = pilot.IsIdle() ? *decks.front() : *cardWhim.Pick(decks);
    return pilot.TryClick(Target::Object(deck.SceneObject()));
}

// Only now and then, so that a card which is refused again and again doesn't hold up the turn.
bool PlayCard(Pilot& pilot) {
    if (!PlayerInput::HasInstance() || !PlayerInput::Instance()->MayAct() || cardWhim.Next(0, 2) == 0)
        return false;
    for (UICardController* card : HandCards()) {
        const auto grip =
            card->IsIn<CardIdleState>() ? Target::Object(card->SceneObject()).PlaceToClick() : std::nullopt;
        const std::optional<Target> target = grip ? TargetOfCard(*card->Card()) : std::nullopt;
        if (!target) continue;
        CarryCard(pilot, *card, *grip, *target);
        return true;
    }
    return false;
}

}  // namespace Piloting
