#include "client/hud/cards/hand/HandPadNavigation.h"

#include <algorithm>
#include <cmath>

#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UIFanLayout.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardDraggingState.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/input/UIControllerIcon.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {
namespace {

// The first step takes a card up, too.
bool WalksWithCross() {
    const auto& pad = VantleCommon::InputController::Actions();
    return pad.SelectPreviousCard().HasBinding(Vantle::PadControl::DPadLeft) &&
           pad.SelectNextCard().HasBinding(Vantle::PadControl::DPadRight);
}

// In a fight the hand offers a card that helps.
bool IsAtRest(const UICardController& card) {
    return card.IsIn<CardIdleState>() && !card.ForceSelect &&
           !QuorvelEngine::BaseGame::Instance()->LocalPlayerInEncounter();
}

bool FillsSlot(const CardDraggingState& drag) {
    return !drag.GoesOnBoard() && !QuorvelEngine::BaseGame::Instance()->LocalPlayerInEncounter();
}

}  // namespace

SAVED_MEMBERS(HandPadNavigation, CardIconsContainer, MoreInfoControllerIcon, ReorderControllerIcon,
              PlayCardControllerIcon, DismissControllerIcon, FocusCardControllerIcon,
              SelectCardControllerIcon, AimControllerIcon, NextHeroControllerIcon, ReorderIcon, IconSpacing,
              RoomBetweenDice, BelowOffset, AboveOffset, _backdrop)

UILocalPlayerHandController& HandPadNavigation::Hand() const {
    return *SceneObject().Component<UILocalPlayerHandController>();
}

void HandPadNavigation::OnWake() {
    _messageRegister.Add<VantleCommon::InputController::Message::ControlSchemesChanged>(
        this, &HandPadNavigation::OnControlSchemesChanged);
}

// The pad begins where it was last, wherever the pointer has passed meanwhile. A card that is being read
// stays in hand.
void HandPadNavigation::OnControlSchemesChanged() {
    const UICardController* card = Hand().SelectedCardController();
    if (CardState::IsController() && card && card->IsIn<CardIdleState, CardSelectedState>() &&
        !card->ForceSelect)
        Hand().SetSelectedCardController(_lastHeld);
}

void HandPadNavigation::OnUpdate() {
    const auto& pad = VantleCommon::InputController::Actions();
    const auto* game = QuorvelEngine::BaseGame::Instance();
    _hasFoundStick |= PlayerInput::Instance()->MayAct() && pad.ScrollMap().WasPressed();
    _hasFoundStick &= game && game->LocalPlayer()->IsOnTurn();
    const CardState* state = Hand().CurrentCardState();
    if (state && IsAtRest(state->UIController())) {
        Hand().SetSelectedCardController(_lastHeld);
        state = Hand().CurrentCardState();
    }
    // The hints would cover the summary of the players, and the way to the cards the lower edge of an open
    // sheet.
    const bool isUnderSheet = state && state->UIController().IsIn<CardIdleState>() &&
                              GameController::HasInstance() &&
                              GameController::Instance()->States().ModalGameState();
    CardIconsContainer->SceneObject().SetActive(state && !isUnderSheet &&
                                                !pad.ShowSummaryPanel().IsPressed());
    if (!state) return ReorderIcon->SetActive(false);

    UICardController& card = state->UIController();
    if (card.IsIn<CardSelectedState, CardFocusState, CardDraggingState>()) _lastHeld = &card;
    AlignCardIcons(card, BuildCardIcons(IconsFor(state)));

    const int step = int(pad.SelectPreviousCard().WasPressed()) - int(pad.SelectNextCard().WasPressed());
    const bool reorders =
        card.IsIn<CardFocusState>() && !card.ForceSelect && pad.ReorderCardInHand().IsPressed();
    ReorderIcon->SetActive(reorders);
    if (reorders)
        Reorder(card, step);
    else if (step != 0 && !card.ForceSelect)
        step < 0 ? OnSelectNextCard() : OnSelectPreviousCard();
}

void HandPadNavigation::Reorder(UICardController& card, int step) const {
    UIFanLayout& fan = Hand().FanLayout();
    UIFanElement& element = *card.FanElement();
    const int count = int(fan.Elements().size());
    if (step != 0) fan.ReinsertElementAtIndex(element, (element.FanIndex + step + count) % count);
    fan.CalculateIdlePose(element.FanIndex).ApplyToTransform(ReorderIcon->Transform());
}

void HandPadNavigation::SelectNextCard(bool next) {
    UICardController* card = Hand().SelectedCardController();
    if (!card || !PlayerInput::Instance()->MayPlayCards()) return;
    if (card->IsIn<CardIdleState>()) return void(card->ChangeState<CardSelectedState>());
    if (!card->IsIn<CardSelectedState, CardFocusState, CardDrawFocusState>()) return;

    const CardState& state = *card->CurrentState();
    UICardController* neighbour = Hand().GetOffsetCardController(card, next ? 1 : -1);
    if (neighbour == card) return;
    card->ChangeState<CardIdleState>();
    Hand().SetSelectedCardController(neighbour);
    neighbour->StateMachine()->ChangeState(typeid(state));
}

std::vector<UIControllerIcon*> HandPadNavigation::IconsFor(const CardState* state) const {
    const UICardController& card = state->UIController();
    const bool isDrawn = card.IsIn<CardDrawFocusState>();
    DismissControllerIcon->SetInputActionName(isDrawn ? "Select" : "Back");
    DismissControllerIcon->Label->SetText(isDrawn ? "UI_CARD_DISMISS" : "UI_BACK");
    if (card.IsIn<CardFocusState, CardSelectedState>())
        PlayCardControllerIcon->Label->SetText(
            CardSurroundings::IsLocalPlayerBurningCards() ? "UI_BURN_CARD" : "UI_CARD_PLAY");
    const bool isPlayable = CardSurroundings::WhyUnplayable(*card.Card()).empty();
    if (card.IsIn<CardFocusState>()) {
        std::vector<UIControllerIcon*> icons = {MoreInfoControllerIcon};
        if (isPlayable) icons.push_back(PlayCardControllerIcon);
        icons.push_back(DismissControllerIcon);
        if (card.ForceSelect || Hand().CardControllers().size() < 2) return icons;
        SelectCardControllerIcon->Label->SetText("UI_CARD_REORDER");
        SelectCardControllerIcon->SetInputActionName(WalksWithCross() ? "DPadHorizontal" : "SelectNextCard");
        icons.insert(icons.end(), {ReorderControllerIcon, SelectCardControllerIcon});
        return icons;
    }
    if (isDrawn) return {MoreInfoControllerIcon, DismissControllerIcon};
    if (card.IsIn<CardSelectedState>()) {
        if (!isPlayable) return {FocusCardControllerIcon, DismissControllerIcon};
        if (card.ForceSelect) return {PlayCardControllerIcon.Target()};
        return {PlayCardControllerIcon, FocusCardControllerIcon, DismissControllerIcon};
    }
    if (card.IsIn<CardIdleState>()) {
        SelectCardControllerIcon->Label->SetText(SelectHint);
        SelectCardControllerIcon->SetInputActionName(WalksWithCross() ? "DPadHorizontal" : "SelectCard");
        // A player who has found the stick needs no hint of it until his next turn.
        if (_hasFoundStick || !PlayerInput::Instance()->MayAct()) return {SelectCardControllerIcon.Target()};
        AimControllerIcon->Label->SetText("UI_TILE_CHOOSE");
        AimControllerIcon->SetInputActionName("ScrollMap");
        return {AimControllerIcon, SelectCardControllerIcon};
    }

    const auto* drag = dynamic_cast<const CardDraggingState*>(state);
    return drag ? IconsForDrag(*drag) : std::vector<UIControllerIcon*>();
}

std::vector<UIControllerIcon*> HandPadNavigation::IconsForDrag(const CardDraggingState& drag) const {
    std::vector<UIControllerIcon*> icons;
    const bool goesIntoSlot = FillsSlot(drag);
    AimControllerIcon->Label->SetText("UI_CARD_AIM");
    AimControllerIcon->SetInputActionName(goesIntoSlot ? "DPadHorizontal" : "ScrollMap");
    if (goesIntoSlot) icons.push_back(AimControllerIcon);
    using enum QuorvelEngine::CardCreatureTarget;
    const QuorvelEngine::Card& card = *drag.UIController().Card();
    const bool isForHeroes = drag.HasSeveralTargets() &&
                             card.HasTargetTypeFlag(QuorvelEngine::CardTargetType::Creature) &&
                             HasAny(card.CreatureTarget(), Hero | HeroNotSelf);
    // Over a target there is room for one hint: to aim, or to go on to the next hero.
    if (drag.GoesOnBoard() && !(isForHeroes && drag.AllowsDrop())) icons.push_back(AimControllerIcon);
    if (drag.GoesOnBoard() && isForHeroes) icons.push_back(NextHeroControllerIcon);
    if (drag.AllowsDrop()) icons.push_back(PlayCardControllerIcon);
    PlayCardControllerIcon->Label->SetText(drag.DropLabel());
    // A player who holds the card by the trigger lets go of that.
    if (!VantleCommon::InputController::Actions().ReadyCard().IsPressed())
        icons.push_back(DismissControllerIcon);
    return icons;
}

float HandPadNavigation::BuildCardIcons(const std::vector<UIControllerIcon*>& shown) const {
    float width = 0;
    for (UIControllerIcon* icon : SceneObject().ComponentsBelow<UIControllerIcon>()) {
        icon->SceneObject().SetActive(std::ranges::count(shown, icon) > 0);
        if (!icon->SceneObject().ActiveSelf()) continue;
        const float glyph = icon->SceneObject().Component<Vantle::UISprite>()->Width();
        icon->Transform().SetLocalPosition({width + glyph / 2, 0, 0});
        width += glyph / 2 + icon->Label->Transform().LocalPosition().x + icon->Label->Width() + IconSpacing;
    }
    return width - IconSpacing;
}

// The hints keep to their card: below one that is being read, and above any other. They stay in front of it
// and of its slots, which a lesson may lift.
void HandPadNavigation::AlignCardIcons(const UICardController& card, float width) const {
    constexpr int LeastDepth = 800, InFrontOfCard = 100;
    SetFinalDepth(CardIconsContainer->SceneObject(), std::max(LeastDepth, card.PanelDepth() + InFrontOfCard));
    const Vantle::Vector3 top = card.Transform().TransformPoint({0, card.CardBack->Height() / 2, 0});
    Vantle::Vector3 place = card.IsIn<CardFocusState, CardDrawFocusState>()
                                ? card.GetBottomCenterAnchor() + BelowOffset.AddZ(0)
                                : top + AboveOffset.AddZ(0);
    float scale = 1;
    if (card.IsIn<CardIdleState>()) {
        // A longer row grows towards the middle, clear of what stands beside the hand.
        const float edge = std::abs(place.x) + card.CardBack->Width() / 2;
        const float farthest = std::max(edge - (width + IconSpacing) / 2, 0.f);
        place.x = std::clamp(place.x, -farthest, farthest);
        // Over all the cards, the middle ones of which lie higher.
        for (const UICardController* other : Hand().CardControllers())
            if (other->IsIn<CardIdleState>())
                place.y = std::max(
                    place.y,
                    other->Transform().TransformPoint({0, card.CardBack->Height() / 2, 0}).y + AboveOffset.y);
    }
    if (card.IsIn<CardIdleState>() && CardSurroundings::IsLocalPlayerBurningCards()) {
        place.x = 0;
        scale = std::min(1.f, RoomBetweenDice / (width + IconSpacing));
    }
    if (card.IsIn<CardSelectedState>()) {
        constexpr float ReasonHeight = 56, EndOfRollHint = -305;
        // The reason why the card can't be played stands between it and its hints.
        if (!CardSurroundings::WhyUnplayable(*card.Card()).empty()) place.y += ReasonHeight;
        if (CardSurroundings::IsLocalPlayerBurningCards())
            place.x = std::max(place.x, EndOfRollHint + (width + IconSpacing) / 2);
    }
    // Below a card that is held over the board, and what is said of its target, nothing hides that target.
    constexpr float RoomForWarning = 36;
    const auto* drag = dynamic_cast<const CardDraggingState*>(card.CurrentState());
    const bool isAiming = drag && drag->GoesOnBoard(), fillsSlot = drag && FillsSlot(*drag);
    if (isAiming)
        place = card.GetBottomCenterAnchor() + BelowOffset.AddZ(0) - Vantle::Vector3::Up * RoomForWarning;
    // Over the hand, where nothing is aimed at, unless the card itself reaches down there.
    constexpr float LowestRow = 30, OverHand = 155;  // from the lower edge
    const float foot = -Vantle::UIRoot::VisibleSize().y / 2;
    if (isAiming) place.y = std::clamp(place.y, foot + LowestRow, foot + OverHand);
    // An open sheet is full of what is being chosen.
    if (fillsSlot) place = {Transform().Position().x, foot + LowestRow, place.z};
    const float cardWidth = card.CardBack->Width() * card.Transform().WorldScale().x;
    // A card that has just been drawn lies at the screen's edge, close beside the decks.
    const float row = width + IconSpacing, screen = Vantle::UIRoot::VisibleSize().x;
    if (card.IsIn<CardDrawFocusState>() && std::abs(place.x) > (screen - row) / 2)
        scale = std::min(scale, cardWidth / row);
    constexpr float Margin = 14, RoomForShelf = 306;  // on either side of the hand
    const float margin = isAiming || fillsSlot ? RoomForShelf : Margin;
    if (isAiming || fillsSlot) scale = std::min(1.f, (screen - 2 * RoomForShelf) / row);
    const float outermost = std::max((screen - scale * row) / 2 - margin, 0.f);
    place.x = std::clamp(place.x, -outermost, outermost);
    constexpr float RoomForLog = 262;
    if (card.IsIn<CardDrawFocusState>()) place.x = std::min(place.x, (screen - scale * row) / 2 - RoomForLog);
    CardIconsContainer->SetLocalScale(Vantle::Vector3::One * scale);
    CardIconsContainer->SetPosition(place - Vantle::Vector3::Right * (scale * width / 2));
    _backdrop->SceneObject().SetActive(width > 0);
    _backdrop->Transform().SetLocalPosition({width / 2, 0, 0});
    _backdrop->SetWidth(width + IconSpacing);
}

}  // namespace Veskaran::QuorvelVantle
