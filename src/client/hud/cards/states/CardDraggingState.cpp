#include "client/hud/cards/states/CardDraggingState.h"

#include <algorithm>
#include <utility>

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/camera/SelectedTileMarker.h"
#include "client/board/highlights/HighlightRules.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UICardSmokeController.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/drops/InteractTimer.h"
#include "client/hud/cards/drops/PlayerHandDropContainer.h"
#include "client/hud/cards/drops/TileDropContainer.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/turn/TurnOrder.h"
#include "client/hud/shelf/UILocalPlayerCreatureStats.h"
#include "client/hud/shelf/UIPortrait.h"
#include "client/match/PlayerInput.h"
#include "client/session/options/OptionsController.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Platform.h"
#include "engine/ai/CardPlayPlanner.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "localisation/StringTable.h"
#include "stage/input/Mouse.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIEventCamera.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/core/Device.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::InputController;
using Glow = UICardController::CardGlowState;

namespace {

// An invisible button around the open shelf closes it. A card can be dropped on the board behind that button.
int LayerBehind(const Vantle::SceneObject& picked) {
    if (!picked.Component<UIDismissToMapButton>() || !MapController::HasInstance()) return picked.Layer();
    const TileController* tile =
        MapController::Instance()->GetTileController(CardSurroundings::LocalPlayer().Creature()->MapPos());
    return tile ? tile->SceneObject().Layer() : picked.Layer();
}

// A card can also be dropped on a hero's pennant or portrait, since his figure may be out of view.
const Creature* CreatureBehind(const Vantle::SceneObject& picked) {
    if (const auto* pennant = picked.ComponentAbove<TurnPennant>()) return pennant->ShownCreature();
    if (const auto* portrait = picked.ComponentAbove<UIPortrait>()) return portrait->ShownCreature();
    return picked.ComponentAbove<UILocalPlayerCreatureStats>() ? CardSurroundings::LocalPlayer().Creature()
                                                               : nullptr;
}

// The place where a card would be dropped. A figure counts as its tile.
DropContainer* ContainerOf(const Vantle::SceneObject& picked) {
    if (auto* container = picked.Component<DropContainer>()) return container;
    const auto* figure = picked.ComponentAbove<CreatureController>();
    const Creature* creature = figure ? figure->Creature() : CreatureBehind(picked);
    // The pennant of a hidden hero mustn't tell where he is.
    if (!creature || (!figure && !creature->IsVisibleToLocalPlayer())) return nullptr;
    const TileController* tile = MapController::Instance()->GetTileController(creature->MapPos());
    return tile ? tile->SceneObject().Component<DropContainer>() : nullptr;
}

// What is sought under the pointer: the place where a card can be dropped, or the creature behind a pennant.
// Anything else that lies over it is ignored.
template <class Sought>
Sought* FindUnderSelection(Sought* (*find)(const Vantle::SceneObject&)) {
    const InputController& input = *InputController::Instance();
    const Vantle::SceneObject* selected =
        input.IsController() ? input.SelectedSceneObject()
                             : Vantle::UIEventCamera::Pick(input.SelectedScreenPos().XY()).Object;
    if (!selected) return nullptr;
    if (Sought* found = find(*selected)) return found;
    for (const int layer : {selected->Layer(), LayerBehind(*selected)}) {
        const Vantle::UIEventCamera* eye = Vantle::UIEventCamera::ForLayer(layer);
        if (!eye) continue;
        const Vantle::Ray ray = eye->Camera()->ScreenPointToRay(input.SelectedScreenPos().XY());
        for (const Vantle::PickHit& hit :
             Vantle::UIEventCamera::RaycastAll(ray, eye->EventMask & eye->Camera()->CullingMask))
            if (Sought* found = find(*hit.Object)) return found;
    }
    return nullptr;
}

bool IsOwnHeros(const DropContainer& container) {
    const auto* tile = dynamic_cast<const TileDropContainer*>(&container);
    return tile && tile->GetTile()->GetCreature() == CardSurroundings::LocalPlayer().Creature();
}

bool IsPointerOn(const ICardShelf& shelf) {
    const Vantle::SceneObject* picked =
        Vantle::UIEventCamera::Pick(InputController::Instance()->SelectedScreenPos().XY()).Object;
    return picked && picked->ComponentAbove<ICardShelf>() == &shelf;
}

// The free slot for a card that is dropped on the player's hero or on his open inventory, but not on a slot
// of its kind.
DropContainer* FreeSlotFor(const Card& card, const DropContainer* target) {
    const ICardShelf* shelf = ICardShelf::Find();
    if (CardState::IsController() || !shelf || !shelf->IsOpen() || !shelf->IsShowingInventory())
        return nullptr;
    const auto* slot = dynamic_cast<const UICardSlot*>(target);
    const bool isMeant = slot     ? slot->DroppableType != card.Action()
                         : target ? IsOwnHeros(*target)
                                  : IsPointerOn(*shelf);
    return isMeant ? shelf->FreeSlot(card.Action()) : nullptr;
}

bool Helps(const Card& card, const Creature& target) {
    // Rot only helps a corrupted hero who has at least as much of it as the King.
    const Creature* king = BaseGame::Instance()->King();
    const bool wantsRot = target.HasActiveStatus(SpecialStatusType::Corrupted) && king &&
                          target.CreatureStats()->Rot() >= king->CreatureStats()->Rot();
    switch (card.AIBeneficialValidator()) {
        case AIBeneficialValidator::RotPath: return wantsRot;
        case AIBeneficialValidator::NotRotPath: return !wantsRot;
        case AIBeneficialValidator::PlagueBearers: return false;  // it kills
        default: return CardPlayPlanner::IsBeneficialForTarget(card, target);
    }
}

// How unlikely it is that the player means a target; the likeliest is proposed first.
enum Reluctance { Likely, Unlikely, HarmsOneself };

// A player rarely wants to hit nobody or a guard, to help others, or to bar the way to his own quest.
Reluctance ReluctanceToPlay(const Card& card, Pos pos) {
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos);
    const bool burnsWhoeverIsThere =
        std::ranges::count(card.Effects(), CardEffectType::Arson, &CardEffect::Type) > 0;
    if (burnsWhoeverIsThere || card.HasTargetTypeFlag(CardTargetType::Creature)) {
        const Creature* target = tile->GetCreature();
        if (!target || !target->IsVisibleToLocalPlayer()) return Unlikely;
        const bool helps = !burnsWhoeverIsThere && Helps(card, *target);
        if (target == CardSurroundings::LocalPlayer().Creature()) return helps ? Likely : HarmsOneself;
        return helps || target->IsKingsGuard() ? Unlikely : Likely;
    }
    const PlayerQuestData* quests = BaseGame::Instance()->LocalPlayerQuestData();
    const bool isGoal = quests && quests->ActiveQuest && quests->ActiveQuest->Tile() == tile;
    return card.Action() == CardAction::Peril && isGoal ? Unlikely : Likely;
}

// Looks at the target, so that the player sees what the card does there. The marker goes back to his own
// hero, where the stick takes it up again.
void KeepInSight(Pos target) {
    if (auto* marker = Vantle::World::Find<SelectedTileMarker>())
        marker->Select(CardSurroundings::LocalPlayer().Creature()->MapPos());
    MapCameraController& camera = *MapCameraController::Instance();
    if (!camera.IsEngaged()) camera.LookAt(target);
}

// The camera follows a hero whom the player has looked up by his button, and would take the marker along.
void StopFollowing(const Creature& target) {
    MapCameraController& camera = *MapCameraController::Instance();
    if (camera.IsFollowingCreature(&target)) camera.LookAt(target.MapPos());
}

// From the middle of the tile to its corner, on the screen.
float HalfWidthOfTile(Pos pos) {
    constexpr float Corner = .58f;  // of the way to a neighbour's middle
    const Vantle::Camera* board = Vantle::Camera::Main();
    if (!board) return 0;
    const MapController& map = *MapController::Instance();
    const Vantle::Vector3 middle = map.MapPosToWorldPos(pos);
    const float reach = Corner * Distance(middle, map.MapPosToWorldPos(pos + Pos{1, 0}));
    const auto onScreen = [&](const Vantle::Vector3& point) {
        return CardSurroundings::FromScreen(board->WorldToScreenPoint(point)).x;
    };
    return onScreen(middle + board->Transform().Right() * reach) - onScreen(middle);
}

}  // namespace

SAVED_MEMBERS(CardDraggingState, DragScale, PhoneDragScale, DragOffset, MobileOffsetByInches, DepthOffset,
              TweenConfig)

DropContainer* CardDraggingState::Container() const { return _container; }

void CardDraggingState::StateEnter() {
    UICardController& card = UIController();
    PlayerInput* input = PlayerInput::Instance();
    input->DragCardStart(card.Card());
    Keep(input->Block({InputKind::Move}));
    Keep({input, [input, dragged = card.Card()] {
              if (BaseGame::HasInstance()) input->DragCardEnd(dragged);
          }});
    KeepBack();
    KeepColliderOff();
    if (UICardController::AnimateFocusedCards() && OptionsController::Instance()->AnimateDraggingCards())
        card.PlayAnimation(true);

    UIFanElement* element = &FanElement();
    element->SetState(CardDisplayState::Dragging);
    element->CancelTween();
    element->UpdatePanelDepth(card.PanelDepth() + DepthOffset);
    Keep({element, [element, was = std::exchange(element->PanelDepthOverridden, true)] {
              element->PanelDepthOverridden &= was;  // a lesson may have let go of it meanwhile
          }});

    _allowDrop = _hasWarned = false;
    _startPose = {Transform().Position() - Goal(), Transform().Rotation(), Transform().LocalScale()};
    _arrival = 0;
    _arrivalTween = TweenConfig.Play(this).Field(_arrival, 1);
    if (!BaseGame::Instance()->LocalPlayerInEncounter()) PrepareShelf();
    if (IsController() && GoesOnBoard()) PointMarkerAtTarget();
    if (!IsController()) Follow();
}

void CardDraggingState::StateExit() {
    _arrivalTween.Stop();
    _sideTween.Stop();
    LeaveTarget();
    CardState::StateExit();
    if (!UICardController::AnimateCardsInHand()) UIController().PlayAnimation(false);
    FanElement().AddToFan(false);
}

bool CardDraggingState::GoesIntoSlot() const { return UIController().Card()->GoesIntoSlot(); }

bool CardDraggingState::GoesOnBoard() const {
    return !GoesIntoSlot() && !BaseGame::Instance()->LocalPlayerInEncounter();
}

void CardDraggingState::PrepareShelf() {
    ICardShelf* shelf = ICardShelf::Find();
    if (!shelf) return;
    if (!GoesIntoSlot()) return shelf->Close();
    shelf->OpenForDraggedCard();
    if (const UICardSlot* slot = shelf->SlotToFill(UIController().Card()->Action()))
        _equippedSlotIndex = slot->Index;
}

// The pointer's events of this frame have been handled already, so the card doesn't lag behind the pointer.
void CardDraggingState::OnUpdate() {
    if (IsController() && (IsNew() || !ReadPad())) return;
    Follow();
    if (BurnsAtOnce()) return StopDragging(true);
    if (Vantle::Mouse::WentDown(Vantle::MouseButton::Right)) Vantle::UIEvents::LetGo();
    if (IsMouseAndKeyboard() && !Vantle::Mouse::IsDown())
        StopDragging(false);  // it was picked up with the pad
}

// With a gamepad a card burns as soon as it reaches the fire: there is nothing to aim at, and the button that
// took it there said so. A card that wouldn't help is held back, and the player is warned.
bool CardDraggingState::BurnsAtOnce() const {
    return IsController() && _allowDrop && _arrival >= 1 && !InputActions().ReadyCard().IsPressed() &&
           CardSurroundings::IsLocalPlayerBurningCards() &&
           CardSurroundings::HelpsInEncounter(*UIController().Card());
}

// The card goes back into the hand, and the button that still holds it does nothing more.
void CardDraggingState::OnBack(InputController::BackButtonEvent& event) {
    if (!ModalInput::IsBlocking() && event.Consume()) Vantle::UIEvents::LetGo();
}

void CardDraggingState::StateOnDragEnd() {
    if (!IsController()) StopDragging(!Vantle::UIEvents::IsInterrupted());
}

// Whether to warn that the card won't help in this fight. The hand closes up after each card, so a quick grab
// may take the wrong one. A player who drops it again means it. For the gamepad, the button's label is
// warning enough.
bool CardDraggingState::WouldBurnInVain() {
    constexpr float SecondsToRepeat = 10;
    if (IsController() || !_container->IsBurnArea() ||
        CardSurroundings::HelpsInEncounter(*UIController().Card()))
        return false;
    const double now = Vantle::Clock::UnscaledTime();
    return now - std::exchange(_warnedOfFire, now) > SecondsToRepeat;
}

// What to tell a player whose card comes back when it is let go; empty if it doesn't, or over a menu.
std::string CardDraggingState::WhyReturned() {
    if (_container && _allowDrop) return WouldBurnInVain() ? "UI_CARD_BURNS_IN_VAIN" : "";
    if (_container && InteractTimer::Instance()->IsCancellable()) return "UI_CARD_DROPPED_TOO_SOON";
    // A card that is let go over a menu isn't dropped anywhere.
    if (!PlayerInput::Instance()->MayPlayCards()) return "";
    if (_container) {
        // The tile's own reason for refusing the card, such as that it is too far away.
        const auto& refusal = *UIController().CardValidationErrorController;
        return !dynamic_cast<TileDropContainer*>(Container()) ? ""
               : refusal.IsVisible()                          ? refusal.TextLabel->Text()
                                                              : "VALIDATIONCODE_NOTVALIDCARDTARGET";
    }
    if (BaseGame::Instance()->LocalPlayerInEncounter()) return "UI_CARD_ONLY_BURNS";
    if (GoesIntoSlot())
        return ICardShelf::Find()->FreeSlot(UIController().Card()->Action()) ? "UI_CARD_DROPPED_BESIDE_SLOT"
                                                                             : "UI_CARD_DROPPED_BESIDE_FULL";
    return FindUnderSelection(&CreatureBehind) ? "TOOLTIP_CREATURE_HIDDEN" : "UI_CARD_DROPPED_BESIDE";
}

void CardDraggingState::StopDragging(bool mayDrop) {
    UICardController& card = UIController();
    const std::string reason = mayDrop ? WhyReturned() : "";
    const Creature* target = IsController() && GoesOnBoard() ? DetermineCreatureTarget() : nullptr;
    const Pos place = target ? target->MapPos() : Pos();
    if (mayDrop && _container && _allowDrop && reason.empty() && !_container->NeedsRefresh()) {
        if (target) StopFollowing(*target);
        _container->DropItem(card);
    }
    if (!IsCurrentState()) return target ? KeepInSight(place) : void();
    if (IsController())
        card.ChangeState<CardSelectedState>();
    else
        card.ChangeState<CardIdleState>();
    if (!reason.empty()) card.Remark(reason);
}

// The pad.

// Moves the marker from the player's own hero, who is seldom meant, to the likeliest target. It goes back
// there unless the player moves it.
void CardDraggingState::PointMarkerAtTarget() {
    auto* marker = Vantle::World::Find<SelectedTileMarker>();
    const Card& card = *UIController().Card();
    if (!marker || !CardSurroundings::WhyUnplayable(card).empty()) return;
    const Pos before = PlayerInput::Instance()->SelectedTilePos();
    CardHighlights marked;
    CalculateCardHighlights(*CardSurroundings::LocalPlayer().Creature(), card, std::nullopt, marked);
    _hasSeveralTargets = marked.Targets.size() > 1;
    const auto nearest = std::ranges::min_element(marked.Targets, {}, [&](const TileHighlight& target) {
        return std::pair(ReluctanceToPlay(card, target.Pos), Pos::HexDistance(before, target.Pos));
    });
    if (nearest == marked.Targets.end() || nearest->Pos == before) return;
    marker->Select(nearest->Pos);
    Keep({marker, [marker, before, proposed = nearest->Pos] {
              if (PlayerInput::HasInstance() && PlayerInput::Instance()->SelectedTilePos() == proposed)
                  marker->Select(before);
          }});
}

// A press where the card can't go says why, and leaves it held.
bool CardDraggingState::ReadPad() {
    const auto& pad = InputActions();
    const bool cancels =
        pad.ReadyCard().WasReleased() || pad.UnselectCard().WasPressed() || pad.Back().WasPressed();
    Vantle::SceneObject* target = PadTarget();
    const bool isRefused = pad.Select().WasPressed() && Container() && !_allowDrop;
    if (isRefused && target && !cancels) {
        UIController().CardValidationErrorController->Remind("VALIDATIONCODE_NOTVALIDCARDTARGET");
    } else if (pad.Select().WasPressed() && !cancels && WouldHarmOneself() &&
               !std::exchange(_hasWarned, true)) {
        UIController().Remark("UI_CARD_HARMS_YOU");
    } else if (pad.Select().WasPressed() || cancels || !target) {
        StopDragging(pad.Select().WasPressed());
        return false;
    }
    InputController::Instance()->SetSelection(target, CardSurroundings::ToScreen(*target));
    return true;
}

// Whether the gamepad's next press would play a harmful card on the player's own hero. The marker rests on
// him, so that happens easily.
bool CardDraggingState::WouldHarmOneself() const {
    const Creature* target = _allowDrop && GoesOnBoard() ? DetermineCreatureTarget() : nullptr;
    return target && target == CardSurroundings::LocalPlayer().Creature() &&
           ReluctanceToPlay(*UIController().Card(), target->MapPos()) == HarmsOneself;
}

Vantle::SceneObject* CardDraggingState::PadTarget() {
    if (CardSurroundings::IsLocalPlayerBurningCards()) {
        for (DropContainer* container : Vantle::World::FindAll<DropContainer>())
            if (container->IsBurnArea()) return &container->SceneObject();
        return nullptr;
    }
    if (GoesIntoSlot()) return PadSlot();
    const TileController* tile =
        MapController::Instance()->GetTileController(PlayerInput::Instance()->SelectedTilePos());
    return tile ? &tile->SceneObject() : nullptr;
}

Vantle::SceneObject* CardDraggingState::PadSlot() {
    ICardShelf* shelf = ICardShelf::Find();
    if (!shelf) return nullptr;
    const std::vector<UICardSlot*> slots = shelf->Slots(UIController().Card()->Action());
    if (!shelf->IsOpen() || !shelf->ShowingLocalPlayerCreature() || !shelf->IsShowingInventory() ||
        slots.empty()) {
        shelf->OnShelfPressedOrDragged();
        return nullptr;
    }
    const int count = int(slots.size());
    const int step =
        int(InputActions().DPadRight().WasPressed()) - int(InputActions().DPadLeft().WasPressed());
    _equippedSlotIndex = (_equippedSlotIndex + step + count) % count;
    return &slots[size_t(_equippedSlotIndex)]->SceneObject();
}

// Following.

Vantle::Vector3 CardDraggingState::Goal() const {
    const Vantle::Vector3 pointer =
        CardSurroundings::FromScreen(InputController::Instance()->SelectedScreenPos());
    // A card for a slot is itself what the player aims with. Any other card is held beside the pointer, so
    // that its target stays in sight.
    if (!Common::Platform::IsMobilePlatform()) {
        if (GoesIntoSlot()) return pointer;
        Vantle::Vector2 offset = DragOffset;
        // A pad has no pointer that would show which tile is meant, so all of it stays in sight.
        if (IsController() && GoesOnBoard())
            offset.x = std::max(offset.x, HalfWidthOfTile(PlayerInput::Instance()->SelectedTilePos()) +
                                              DragScale * UIController().CardBack->Width() / 2);
        return pointer + offset.Scaled({_side, 1}).AddZ(0);
    }
    const float gap =
        Vantle::Device::Current().ScreenDotsPerInch * MobileOffsetByInches / Vantle::UIRoot::PixelsPerUnit();
    return pointer + Vantle::Vector3::Up * (UIController().CardBack->Height() / 2 * PhoneDragScale + gap);
}

void CardDraggingState::ChooseSide() {
    const float pointer = CardSurroundings::FromScreen(InputController::Instance()->SelectedScreenPos()).x;
    const bool isOnLeft = pointer + 2 * DragOffset.x > Vantle::UIRoot::VisibleSize().x / 2;
    if (std::exchange(_isOnLeft, isOnLeft) == isOnLeft) return;
    _sideTween.Stop();
    _sideTween = TweenConfig.Play(this).Field(_side, isOnLeft ? -1 : 1);
}

void CardDraggingState::Follow() {
    ChooseSide();
    const float scale = Common::Platform::IsMobilePlatform() ? PhoneDragScale : DragScale;
    PoseTransform pose = PoseTransform::Lerp(_startPose, {{}, {}, Vantle::Vector3::One * scale}, _arrival);
    pose.Position += Goal();
    pose.ApplyToTransform(Transform(), false);

    TrackTarget();
    if (dynamic_cast<PlayerHandDropContainer*>(Container()))
        FanElement().UpdateDrag();
    else
        FanElement().RemoveFromFan();
}

void CardDraggingState::TrackTarget() {
    DropContainer* target = FindUnderSelection(&ContainerOf);
    if (DropContainer* slot = GoesIntoSlot() ? FreeSlotFor(*UIController().Card(), target) : nullptr)
        target = slot;
    if (target == Container() && !(target && target->NeedsRefresh())) return;
    LeaveTarget();
    if (target) EnterTarget(*target);
}

void CardDraggingState::EnterTarget(DropContainer& container) {
    UICardController& card = UIController();
    _container = &container;
    container.OnDragEnter(card);
    if (!container.CanDrop(card)) return;

    _allowDrop = IsController() || !container.DropRequiresConfirmation(card);
    if (!_allowDrop) {
        card.SetCardGlowEnabled(Glow::InnerOn);
        InteractTimer::Instance()->PlayInteractTimingRingTween(
            card.PanelDepth(), [self = Vantle::WeakReference<CardDraggingState>(this)] {
                if (!self) return;
                self->_allowDrop = true;
                self->UIController().SetCardGlowEnabled(Glow::BothOn);
            });
    }
    if (IsActionDevour()) ShowDevour(true);
}

void CardDraggingState::LeaveTarget() {
    UICardController& card = UIController();
    _allowDrop = false;
    if (InteractTimer::HasInstance()) InteractTimer::Instance()->CancelTween();
    card.CardValidationErrorController->PrepareToHideValidationError();
    card.SetCardGlowEnabled(Glow::Off);
    if (DropContainer* container = std::exchange(_container, {})) {
        ShowDevour(false);
        container->OnDragExit(card);
    }
}

void CardDraggingState::ShowDevour(bool isOffered) const {
    UICardController& card = UIController();
    if (isOffered)
        card.DevourBubbles->StartHoverSmoke(card.PanelDepth() -
                                            UICardController::ElementWidgetkitDepthSeparation);
    else
        card.DevourBubbles->StopHoverSmoke();
    if (CreatureController* hero =
            CreatureControllerManager::ViewOf(CardSurroundings::LocalPlayer().Creature()))
        hero->AnimationController().SetDevourActive(isOffered);
    Message::DevourChanged::Send(CardSurroundings::LocalPlayer().Hero(), card.Card(), isOffered, LogTag::UI);
}

// What a drop would do.

// The creature on the target tile; null if it is hidden from the player.
Creature* CardDraggingState::DetermineCreatureTarget() const {
    const auto* tile = dynamic_cast<TileDropContainer*>(Container());
    Creature* creature = tile ? tile->GetTile()->GetCreature() : nullptr;
    return creature && creature->IsVisibleToLocalPlayer() ? creature : nullptr;
}

bool CardDraggingState::IsActionDevour() const {
    return CardSurroundings::IsDevour(*UIController().Card(), DetermineCreatureTarget());
}

std::string CardDraggingState::DetermineCreaturePlayText() const {
    const Card& card = *UIController().Card();
    const Creature* creature = DetermineCreatureTarget();
    if (!creature) return "";
    const auto aimsAt = [&](CardCreatureTarget kind) {
        return card.HasTargetTypeFlag(CardTargetType::Creature) && HasAny(card.CreatureTarget(), kind);
    };
    if (creature->IsKingsGuard() && aimsAt(CardCreatureTarget::KingsGuard)) return "UI_PLAY_TO_KINGSGUARD";
    if (creature->IsBane() && aimsAt(CardCreatureTarget::Bane)) return "UI_PLAY_TO_BANE";
    return creature->IsHero() ? VantleCommon::StringTable::Text("UI_PLAY_TO_HERO", NameOfCreature(*creature))
                              : "";
}

std::string CardDraggingState::DropLabel() const {
    const Card& card = *UIController().Card();
    if (!_allowDrop || card.Action() == CardAction::None) return "";
    if (WouldHarmOneself()) return "UI_PLAY_HARMS_YOU";
    if (CardSurroundings::IsLocalPlayerBurningCards()) return "UI_BURN_CARD";
    if (IsActionDevour() && !CardSurroundings::WorksHere(card)) return "UI_DEVOUR_CARD";
    if (card.Action() == CardAction::Follower) return "UI_RECRUIT_FOLLOWER";
    if (card.Action() == CardAction::Equip) return "UI_EQUIP_ITEM";

    const std::string onCreature = DetermineCreaturePlayText();
    if (card.Action() == CardAction::Peril) return onCreature.empty() ? "UI_PLAY_AS_PERIL" : onCreature;
    if (card.TargetType() == CardTargetType::Peril) return "UI_PLAY_TO_PERIL";
    const bool aimsAtTileOnly =
        card.HasTargetTypeFlag(CardTargetType::Tile) && !card.HasTargetTypeFlag(CardTargetType::Creature);
    return aimsAtTileOnly ? "UI_PLAY_TO_TILE" : onCreature;
}

}  // namespace Veskaran::QuorvelVantle
