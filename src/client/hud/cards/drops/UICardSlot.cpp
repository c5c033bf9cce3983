/*
 * Runs one slot of the shelf in two roles. As a target it checks a card against the rules and, on
 * a drop, only sends a request; as a holder it receives the widget through GiveUICard, which
 * places it at once or flies it in. _flyingCard is set while an equip is unfinished, and
 * GiveUICardComplete alone ends it, so whatever replaces, takes or hides the card goes through
 * that first. Replaced cards burn in _burningCardList, and a flight waits until that is empty.
 */
#include "client/hud/cards/drops/UICardSlot.h"

#include "assets/CardAssets.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UICardSmokeController.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardEquippedState.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/match/PlayerInput.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclarationManager.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/tween/UITweener.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::EaseType;
using Vantle::Tween;
using VantleCommon::StringTable;

namespace {

constexpr int SlotCardDepth = 10;
constexpr float SlotLiftScale = 1.25f;

bool ShelfShowsLocalHero() {
    const ICardShelf* shelf = ICardShelf::Find();
    return shelf && shelf->ShowingLocalPlayerCreature();
}

void SwitchHighlight(Vantle::UITweener* highlight, bool isOn) {
    // A highlight that is already on is left alone, so that its tween doesn't begin again.
    if (!highlight || highlight->SceneObject().ActiveSelf() == isOn) return;
    highlight->SceneObject().SetActive(isOn);
    if (isOn) highlight->Restart();
}

}  // namespace

SAVED_MEMBERS(UICardSlot, Index, DroppableType, CardScale, CardQueueOffset, CardMoveTime, CardScaleUpTime,
              DropDelayTime, CardDropTime, EndDropDelayTime, CardBurnDurationModifier, HoldToReplaceTime,
              CardDroppedParticle, _dropAudio, _dragHighlight, _notifyHighlight, _toolTipController)

UICardController* UICardSlot::UICard() const { return _uiCard; }

// A dropped card reserves the slot only while it waits for its answer; once it leaves that state,
// the slot counts as free again unless the card has arrived.
bool UICardSlot::IsFree() const {
    return !_uiCard && !(_awaitedCard && _awaitedCard->IsIn<CardWaitForMessageState>());
}

int UICardSlot::GetParentPanelDepth() const { return FinalDepthAt(Transform()); }

// The slot's card.

void UICardSlot::GiveUICard(UICardController* uiCard, TransactionPtr onCompleteTransaction, bool animate) {
    if (uiCard != UICard()) ClearUICard(animate);
    // ClearUICard has already ended a flight of another card; this call serves the case in which
    // the same widget is given again.
    GiveUICardComplete();
    _uiCard = uiCard;
    if (!uiCard) return;
    if (UIHandController* hand = uiCard->HandController()) hand->RemoveCard(uiCard->Card());
    uiCard->SceneObject().SetLayerRecursively(SceneObject().Layer());
    uiCard->Transform().SetParentKeepingPose(&Transform());
    SetToolTipEnabled(false);

    const bool isLocalHeros =
        uiCard->Creature() && uiCard->Creature() == CardSurroundings::LocalPlayer().Creature();
    // An inactive slot can't run the routine, so its card is placed at once and no equip messages
    // are sent.
    if (!animate || !isLocalHeros || !IsActiveAndEnabled()) return PlaceCard();
    _onCompleteTransaction.Hold(onCompleteTransaction ? onCompleteTransaction : SimpleTransaction::Create());
    _flyingCard = uiCard->Card();
    _addCardCoroutine = StartRoutine(FlyIn());
}

Vantle::Routine UICardSlot::FlyIn() {
    Message::StartEquipCard::Send(_flyingCard, LogTag::UI);
    if (!_uiCard) co_return;
    _uiCard->ChangeState<CardDroppedState>();
    // One step in front of a card at rest: with a parent depth of 100 it flies at 111, and
    // PlaceCard later sets 110.
    _uiCard->UpdatePanelDepth(GetParentPanelDepth() + SlotCardDepth + 1);
    if (!_burningCardList.empty()) {
        Tween::To(_uiCard, CardMoveTime)
            .LocalPosition(CardQueueOffset)
            .Scale(CardScale)
            .Ease(EaseType::QuadIn);
        // The move is only the least wait. After it, the routine looks each frame whether the end
        // of the burn has emptied the list.
        co_await Vantle::Seconds(CardMoveTime);
        while (!_burningCardList.empty()) co_await Vantle::NextFrame();
    }
    // With the defaults the card grows to 0.5 * 1.25 = 0.625 within 0.3 seconds, hangs there until
    // the delay of 1 second is over, and then falls back to 0.5.
    Tween::To(_uiCard, CardScaleUpTime).Scale(CardScale * SlotLiftScale).Ease(EaseType::BackIn);
    Tween::To(_uiCard, CardScaleUpTime).LocalPosition({}).Ease(EaseType::QuadOut);
    co_await Vantle::Seconds(DropDelayTime);
    Tween::To(_uiCard, CardDropTime).Scale(CardScale).Ease(EaseType::QuadIn);
    co_await Vantle::Seconds(CardDropTime);
    if (CardDroppedParticle) CardDroppedParticle->Play();
    _dropAudio.PlayOneShot();
    co_await Vantle::Seconds(EndDropDelayTime);
    // Emptied first, because GiveUICardComplete stops the routine that the handle names, which
    // would be this one.
    _addCardCoroutine = {};
    GiveUICardComplete();
}

void UICardSlot::PlaceCard() {
    // Tweens that still run on the widget or its transform would move it away from the pose set
    // below.
    Tween::StopAll(_uiCard);
    Tween::StopAll(_uiCard->Transform());
    PoseTransform{{}, {}, Vantle::Vector3::One * CardScale}.ApplyToTransform(_uiCard->Transform());
    _uiCard->UpdatePanelDepth(GetParentPanelDepth() + SlotCardDepth);
    _uiCard->ChangeState<CardEquippedState>();
}

void UICardSlot::GiveUICardComplete() {
    // Taken out before anything else, so that a call without a flight, or one that a listener
    // makes from within the message below, does nothing.
    Card* card = std::exchange(_flyingCard, nullptr);
    if (!card || !BaseGame::HasInstance()) return;
    StopRoutine(_addCardCoroutine);
    // The widget may be gone by now; the end is still reported and the transaction completed.
    if (_uiCard) PlaceCard();
    const TransactionPtr transaction = _onCompleteTransaction.Release();
    Message::EndEquipCard::Send(card, transaction, LogTag::UI);
    if (!transaction->Completed()) transaction->Complete();
}

UICardController* UICardSlot::TakeUICard() {
    // Ends a flight while the slot still has its card, so that the caller gets a widget that has
    // been placed.
    GiveUICardComplete();
    SetToolTipEnabled(true);
    return std::exchange(_uiCard, {});
}

void UICardSlot::GiveCardToHandController() {
    UICardController* card = TakeUICard();
    UILocalPlayerHandController* hand = UILocalPlayerHandController::Find();
    if (!card) return;
    // The slot has already let go of the widget, so without a hand nobody would own it.
    if (!hand) return card->Destroy();
    card->FanElement()->FanIndex = 0;
    hand->AddCard(card);
}

void UICardSlot::ClearUICard(bool animate) {
    ClearHighlightFlag(HighlightTypeFlag::Drag);
    UICardController* card = TakeUICard();
    if (!card) return;
    if (!animate || !IsActiveAndEnabled()) return card->Destroy();
    // Moves the burning card back, so that its successor appears in front of it.
    card->UpdatePanelDepth(card->PanelDepth() - UICardController::ElementWidgetkitDepthSeparation);
    _burningCardList.emplace_back(card);
    // The callback clears the whole list, so the first burn to finish also ends any others in this
    // slot.
    card->PlayBurnEffect([this] { CleanUpBurningCards(); }, CardBurnDurationModifier);
}

void UICardSlot::CleanUpBurningCards() {
    // The list is emptied before the loop, so that a call which leads back here finds nothing to
    // destroy twice.
    for (UICardController* card : std::exchange(_burningCardList, {})) {
        if (!card) continue;
        card->CancelBurnEffect();
        card->Destroy();
    }
}

// The shelf.

void UICardSlot::OnShelfOpenBegin() {
    if (_uiCard) _uiCard->ShowParticleEffects(true);
    UpdateHighlights(_activeHighlightFlags);
}

void UICardSlot::OnShelfCloseEnd() {
    if (_uiCard) {
        _uiCard->ShowParticleEffects(false);
        _uiCard->HoverSmoke->StopHoverSmoke();
    }
    GiveUICardComplete();
    CleanUpBurningCards();
}

// The slot's routine ends with it, and the rules mustn't wait for that.
void UICardSlot::OnDisable() {
    if (!SceneObject().IsDoomed()) GiveUICardComplete();
    CleanUpBurningCards();
}

void UICardSlot::UpdateHighlights(int flags) {
    _activeHighlightFlags = flags;
    // Drag outranks Notify: flags of 3 light only the drag highlight, and clearing Drag leaves 2,
    // which brings the other one back.
    const bool isDraggedOver = flags & int(HighlightTypeFlag::Drag);
    SwitchHighlight(_dragHighlight, isDraggedOver);
    SwitchHighlight(_notifyHighlight, !isDraggedOver && flags != 0);
}

void UICardSlot::SetToolTipEnabled(bool isEnabled) {
    if (_toolTipController) _toolTipController->SetEnabled(isEnabled);
}

// As a target.

bool UICardSlot::CanDrop(UICardController& item) {
    // The order decides which reason the card shows: a follower held over an equipment slot of
    // another hero is refused for the wrong player, not for its kind.
    const Card* card = item.Card();
    const bool isForFollowers = DroppableType == CardAction::Follower;
    if (BaseGame::Instance()->KingsDecManager()->IsChoosingDeclaration())
        return item.Refuse("VALIDATIONCODE_CHOOSINGKINGSDEC");
    if (!ShelfShowsLocalHero())
        return item.Refuse(isForFollowers ? "VALIDATIONCODE_CARDFOLLOWERWRONGPLAYER"
                                          : "VALIDATIONCODE_CARDEQUIPPABLEWRONGPLAYER");
    if (card->Action() != DroppableType)
        return item.Refuse(isForFollowers ? "VALIDATIONCODE_CARDNOTFOLLOWER"
                                          : "VALIDATIONCODE_CARDNOTEQUIPPABLE");
    if (!PlayerInput::Instance()->MayPlayCards()) return item.Refuse("VALIDATIONCODE_INPUTDISABLED");

    // The check concerns the slot that would really get the card. If this one is taken but another
    // is free, held is null and the validator hears of no replacement.
    const UICardController* replaced = Receiver().UICard();
    const Card* held = replaced ? replaced->Card() : nullptr;
    const ValidationCode code =
        EquipCardValidator(held != nullptr)
            .Validate(card, EquipCardValidator::MakeContext(&CardSurroundings::LocalPlayer(), card, held));
    return code == ValidationCode::IsValid || item.Refuse(ToLocalizedString(code));
}

void UICardSlot::OnDragEnter(UICardController& item) {
    if (!ShelfShowsLocalHero()) return;
    SetToolTipEnabled(false);
    if (item.Card()->Action() != DroppableType) return;
    SetHighlightFlag(HighlightTypeFlag::Drag);
    if (!_uiCard || !CanDrop(item)) return;
    // The shelf has no free slot for this kind, so there is nothing to wait for and the
    // replacement is offered at once.
    if (&Receiver() == this) return OfferReplacement(item);
    if (_uiCard->Card()->Clingy()) return;
    item.Warn(StringTable::Text("UI_CARD_TO_EMPTY_SLOT", _uiCard->CardAsset()->LocalizedName()));
    // The card is held weakly, as it may be gone when the time is up, and the slot may have been
    // emptied too.
    _offer = After(HoldToReplaceTime, [this, held = Vantle::WeakReference<UICardController>(&item)] {
        if (held && _uiCard) OfferReplacement(*held);
    });
}

// Beside an empty slot, nobody loses a card by a quick drop: the new one goes there.
UICardSlot& UICardSlot::Receiver() {
    const ICardShelf* shelf = ICardShelf::Find();
    // Once _replaces is set, a taken slot keeps the drop for itself even beside a free one.
    if (IsFree() || _replaces || !shelf) return *this;
    UICardSlot* free = shelf->FreeSlot(DroppableType);
    return free ? *free : *this;
}

void UICardSlot::OfferReplacement(UICardController& item) {
    _replaces = true;
    _uiCard->HoverSmoke->StartHoverSmoke(_uiCard->PanelDepth() +
                                         UICardController::ElementWidgetkitDepthSeparation);
    const Creature& wearer = *CardSurroundings::LocalPlayer().Creature();
    const int points = wearer.BaseCreatureStatusEffectManager()->ActionPointsLostWith(*_uiCard->Card());
    item.Warn(StringTable::Text(points > 0 ? "UI_CARD_REPLACES_WITH_POINTS" : "UI_CARD_REPLACES",
                                _uiCard->CardAsset()->LocalizedName(), points));
}

void UICardSlot::OnDragExit(UICardController&) {
    // An offer still pending would otherwise fire after the card has left and turn the next drop
    // into a replacement.
    StopRoutine(_offer);
    _replaces = false;
    if (_uiCard) _uiCard->HoverSmoke->StopHoverSmoke();
    ClearHighlightFlag(HighlightTypeFlag::Drag);
    SetToolTipEnabled(!_uiCard);
}

void UICardSlot::DropItem(UICardController& item) {
    if (!CanDrop(item)) return;
    // CanDrop has passed only with a shelf present, so the result of Find needs no check.
    ICardShelf::Find()->CardWaitingToEquip = &item;
    UICardSlot& receiver = Receiver();
    // Set on the receiver, which may be another slot, so that its IsFree turns false while the
    // request is under way.
    receiver._awaitedCard = &item;
    const PlayerId player = CardSurroundings::LocalPlayer().Info().Id;
    CardWaitForMessageState::Request(
        item, [player, card = item.Card()->InstanceId(), index = receiver.Index] {
            NetworkGameEvents::PlayerEquipCardRequest::SendPeer(player, card, index);
        });
}

std::optional<CursorType> UICardSlot::CursorShape(const CursorDrag& drag) const {
    const auto* card =
        drag.HasStarted && drag.Dragged ? drag.Dragged->Component<UICardController>() : nullptr;
    // Only a dragged card of the wrong kind blocks the cursor; a fitting one, or no card at all,
    // gives no shape.
    if (!card || card->Card()->Action() == DroppableType) return std::nullopt;
    return CursorType::GraspBlock;
}

}  // namespace Veskaran::QuorvelVantle
