#include "client/hud/cards/hand/UIHandController.h"

#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UIFanLayout.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/Platform.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIHandController, FullOffscreenTween, _cardLayer)

void UIHandController::OnWake() {
    _messageRegister.Add<Player::Message::RemoveCardFromHand>(this, &UIHandController::RemoveCardInternal);
    _messageRegister.Add<Creature::Message::StartCardBurning>(this, &UIHandController::StartCardBurning);
    _messageRegister.Add<Creature::Message::CompleteCardBurning>(this,
                                                                 &UIHandController::CompleteCardBurning);
}

bool UIHandController::IsHandheld() { return Common::Platform::IsMobilePlatform(); }

std::vector<UICardController*> UIHandController::CardControllers() const {
    std::vector<UICardController*> cards;
    for (UICardController* card : _cardControllers)
        if (card) cards.push_back(card);
    return cards;
}

UIFanLayout& UIHandController::FanLayout() const { return *SceneObject().Component<UIFanLayout>(); }

UICardController* UIHandController::SelectedCardController() const {
    UICardController* first = nullptr;
    for (UICardController* card : _cardControllers) {
        if (card && card == _selectedCardController.Target()) return card;
        if (card && (!first || card->FanElement()->FanIndex > first->FanElement()->FanIndex)) first = card;
    }
    return first;
}

UICardController* UIHandController::FindCardController(const Card* card) const {
    for (UICardController* widget : _cardControllers)
        if (widget && widget->Card() == card) return widget;
    return nullptr;
}

bool UIHandController::IsOwners(const Creature* creature) const {
    return Owner() && Owner()->Creature() == creature;
}

void UIHandController::SetCardLayer(QuorvelVantle::CardLayer layer) {
    _cardLayer = layer;
    for (UICardController* card : CardControllers()) card->SetLayer(layer);
}

UICardController* UIHandController::AddCard(Card* card, bool backOnly) {
    Creature* creature = Owner()->Creature();
    UICardController* widget =
        backOnly ? UICardController::CreateBack(card, creature) : UICardController::Create(card, creature);
    widget->Transform().SetParent(&Transform());
    widget->Transform().SetLocalRotation(FanLayout().AdditionalRotation);
    AddCard(widget);
    return widget;
}

void UIHandController::AddCard(UICardController* cardController) {
    // A card has one widget: the one that comes from a slot takes the place of any that was made meanwhile.
    UICardController* twin = RemoveCard(cardController->Card());
    if (twin && twin != cardController) twin->Destroy();
    _cardControllers.emplace_back(cardController);
    cardController->OnAddToHandController(this, _cardLayer);
    FanLayout().RegisterElement(*cardController->FanElement());
    if (Owner() && Owner()->IsLocalHumanPlayer())
        UIPrologueElement::Name(cardController->SceneObject(),
                                Common::Format(UIPrologueElement::ProloguePlayerHandCardFormatKey,
                                               cardController->Card()->AssetIdString()));
}

UICardController* UIHandController::RemoveCard(const Card* card) {
    UICardController* widget = FindCardController(card);
    if (!widget) return nullptr;
    FanLayout().DeregisterElement(*widget->FanElement());
    std::erase_if(_cardControllers, [widget](UICardController* held) { return !held || held == widget; });
    return widget;
}

// The widget ends with the frame, unless the next message gives it something to do: to burn, or to fly into a
// slot or the cauldron.
void UIHandController::RemoveCardInternal(Player*, Card* card) {
    UICardController* widget = _keepsRemovedCards.IsHeld() ? nullptr : RemoveCard(card);
    if (!widget) return;
    widget->ChangeState<CardDisabledState>();
    widget->After(0, [widget] {
        if (widget->IsIn<CardDisabledState>()) widget->Destroy();
    });
}

void UIHandController::ClearHand() {
    for (UICardController* card : CardControllers()) {
        RemoveCard(card->Card());
        card->SceneObject().SetActive(false);
        card->Destroy();
    }
}

UICardController* UIHandController::GetOffsetCardController(UICardController* card, int offset) const {
    const std::vector<UIFanElement*>& elements = FanLayout().Elements();
    const int index = FanLayout().ElementIndex(card->FanElement()), count = int(elements.size());
    if (index < 0) return card;
    return elements[size_t(((index - offset) % count + count) % count)]
        ->SceneObject()
        .Component<UICardController>();
}

void UIHandController::OnUICardControllerDragEnd(UICardController*) {
    if (IsHandheld() && !_dismissal)
        _dismissal = UIDismissToMapButton::Register(FanLayout().BaseWidgetkitDepth() - 1, nullptr);
}

void UIHandController::CompleteCardBurning(Creature* creature, CardBurnContext) {
    if (IsOwners(creature)) FullOffscreenTween->Hide();
}

}  // namespace Veskaran::QuorvelVantle
