#include "client/hud/shelf/ShelfInventoryPanel.h"

#include <algorithm>

#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/states/CardState.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PlayerInput.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/creatures/Creature.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEventListener.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(ShelfInventoryPanel, ItemCardSlotList, FollowerCardSlotList, ReadingHint)

void ShelfInventoryPanel::OnWake() {
    _messageRegister.Add<Creature::Message::EquipCard>(this, &ShelfInventoryPanel::OnEquipCard);
    _messageRegister.Add<Creature::Message::UnequipCard>(this, &ShelfInventoryPanel::OnUnequipCard);
    _messageRegister.Add<PlayerInput::Message::DragCardStart>(this, &ShelfInventoryPanel::OnDragCardStart);
    _messageRegister.Add<PlayerInput::Message::DragCardEnd>(this, &ShelfInventoryPanel::OnDragCardEnd);
    for (UICardSlot* slot : AllSlots())
        Vantle::UIEventListener::Of(slot->SceneObject())
            .Selected.Add(this, &ShelfInventoryPanel::OnSlotSelected);
}

// The gamepad marks the slot, and its card comes out to be read. Another card that is held over it marks it,
// too.
void ShelfInventoryPanel::OnSlotSelected(Vantle::SceneObject* slot, bool isSelected) {
    if (PlayerInput::Instance()->IsDraggingCard()) return;
    const UICardController* card = slot->Component<UICardSlot>()->UICard();
    if (card && card->CurrentState()) card->CurrentState()->StateOnSelect(isSelected);
}

void ShelfInventoryPanel::OnDisable() {
    if (ICardShelf* shelf = ICardShelf::Find()) shelf->CardWaitingToEquip = nullptr;
}

void ShelfInventoryPanel::OnUpdate() {
    bool hasCard = false;
    for (const UICardSlot* slot : AllSlots()) {
        slot->SceneObject().Component<UIControllerSelectionItem>()->SetEnabled(slot->UICard());
        hasCard |= slot->UICard() != nullptr;
    }
    ReadingHint->SetActive(hasCard);
    SceneObject().Component<UIControllerSelection>()->SetInputEnabled(
        !PlayerInput::Instance()->IsDraggingCard());
}

std::vector<UICardSlot*> ShelfInventoryPanel::AllSlots() const {
    std::vector<UICardSlot*> slots(ItemCardSlotList.begin(), ItemCardSlotList.end());
    slots.insert(slots.end(), FollowerCardSlotList.begin(), FollowerCardSlotList.end());
    return slots;
}

UICardSlot* ShelfInventoryPanel::GetSlot(CardType cardType, int slot) const {
    const auto& slots = Card::IsCardTypeEquippableItem(cardType) ? ItemCardSlotList : FollowerCardSlotList;
    return size_t(slot) < slots.size() ? slots[slot].Target() : nullptr;
}

bool ShelfInventoryPanel::IsCardFlyingIn() const {
    return std::ranges::any_of(AllSlots(), &UICardSlot::IsFlyingIn);
}

void ShelfInventoryPanel::SetInteractiveElementsEnabled(bool isEnabled) {
    for (UICardSlot* slot : AllSlots())
        slot->SceneObject().Component<Vantle::PickCollider>()->SetEnabled(isEnabled);
}

void ShelfInventoryPanel::OnShelfOpenBegin() {
    SetInteractiveElementsEnabled(true);
    for (UICardSlot* slot : AllSlots()) slot->OnShelfOpenBegin();
}

void ShelfInventoryPanel::OnShelfCloseEnd() {
    for (UICardSlot* slot : AllSlots()) slot->OnShelfCloseEnd();
}

// A stolen or fickle card is left in its slot for whoever shows its going, which may be nobody.
void ShelfInventoryPanel::DropLeftovers() {
    for (UICardSlot* slot : AllSlots())
        if (slot->UICard() && std::ranges::count(_creature->EquippedCards(), slot->UICard()->Card()) == 0)
            slot->ClearUICard(false);
}

UICardController* ShelfInventoryPanel::CreateWidget(Card* card) const {
    UICardController* widget = UICardController::Create(card, _creature);
    widget->SetLayer(CardLayer::World);
    return widget;
}

void ShelfInventoryPanel::SetCreature(Creature& creature) {
    if (std::exchange(_creature, &creature) == &creature) return;
    if (&creature != Hud::LocalCreature()) ICardShelf::Find()->CardWaitingToEquip = nullptr;
    const auto fill = [&](const auto& slots, const Creature::Slots& cards) {
        for (size_t i = 0; i < std::min(slots.size(), cards.size()); ++i) {
            slots[i]->ClearUICard(false);
            if (cards[i]) slots[i]->GiveUICard(CreateWidget(cards[i]), nullptr, false);
        }
    };
    fill(ItemCardSlotList, creature.EquippedItemSlots());
    fill(FollowerCardSlotList, creature.EquippedFollowerSlots());
}

void ShelfInventoryPanel::OnEquipCard(Creature* creature, Card* card, int slotIndex,
                                      TransactionPtr transaction) {
    UICardSlot* slot = creature == _creature ? GetSlot(card->Type(), slotIndex) : nullptr;
    if (!slot) return;
    auto& waiting = ICardShelf::Find()->CardWaitingToEquip;
    UICardController* widget =
        waiting && waiting->Card() == card ? std::exchange(waiting, nullptr).Target() : CreateWidget(card);
    if (slot->UICard()) slot->ClearUICard(false);
    slot->GiveUICard(widget, std::move(transaction), SceneObject().ActiveInHierarchy());
}

// The shelf has turned to the local hero before one of its cards comes off.
void ShelfInventoryPanel::OnUnequipCard(Creature* creature, Card* card, UnequippedCardDestination destination,
                                        int slotIndex) {
    using enum UnequippedCardDestination;
    UICardSlot* slot = creature == _creature ? GetSlot(card->Type(), slotIndex) : nullptr;
    if (!slot || !slot->UICard() || destination == Stolen || destination == Fickle) return;
    if ((destination == Kept || destination == StolenBySelf) && creature == Hud::LocalCreature())
        return slot->GiveCardToHandController();
    slot->ClearUICard(SceneObject().ActiveInHierarchy());
}

void ShelfInventoryPanel::OnDragCardStart(Card* card) {
    for (UICardSlot* slot : card->Type() == CardType::Follower ? FollowerCardSlotList : ItemCardSlotList)
        slot->SetHighlightFlag(UICardSlot::HighlightTypeFlag::Notify);
}

void ShelfInventoryPanel::OnDragCardEnd() {
    for (UICardSlot* slot : AllSlots()) slot->ClearHighlightFlag(UICardSlot::HighlightTypeFlag::Notify);
}

}  // namespace Veskaran::QuorvelVantle
