#include "client/hud/shelf/HeroShelfController.h"

#include <algorithm>

#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/shelf/ShelfCharacterPanel.h"
#include "client/hud/shelf/ShelfInventoryPanel.h"
#include "client/hud/shelf/ShelfJournalPanel.h"
#include "client/hud/tooltips/TurnTakerTabs.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/session/economy/VictoryServices.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/mobile/MobileBehaviours.h"
#include "common/core/Platform.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/king/King.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIToggle.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using VantleCommon::InputController;

SAVED_MEMBERS(HeroShelfController, ScrollingShelf, TurnTakerTabs, CharacterShelfTab, InventoryShelfTab,
              JournalShelfTab, CloseButton, ShelfBackground, HeroTabPanel, Glyphs, PageGlyphs,
              ShelfCharacterPanel, ShelfInventoryPanel, ShelfJournalPanel, ShowHideTween, _openShelfAudio,
              _closeShelfAudio, _tabChangedAudio)

namespace {

// A phone has no room for the shelf beside the rest.
void MakeRoomForShelf(bool isOpen) {
    for (auto* hider : Vantle::World::FindAll<MobileHeroShelfHider>())
        isOpen ? hider->Hide() : hider->Restore();
}

}  // namespace

// A page's tab that is turned off by a click was the chosen one, and closes the shelf.
template <HeroShelfInfoPanel Page>
void HeroShelfController::OnPageTab() {
    if (InteractionEnabled()) ShelfTabPressed(Page);
    ShowTabs();
}

void HeroShelfController::InitSingletonInstance() {
    using Self = HeroShelfController;
    _messageRegister.Add<Creature::Message::PrepareToUnequipCard>(this, &Self::OnPrepareToUnequipCard);
    _messageRegister.Add<Creature::Message::UnequipCard>(this, &Self::OnUnequipCard);
    _messageRegister.Add<InputController::Message::Press>(this, &Self::OnPress);
    InputController::Events::OnBackPressed.Add(this, &Self::OnBack);
    InputController::Events::Swipe.Add(this, &Self::OnSwipe);
    CharacterShelfTab->Changed.Add(this, &Self::OnPageTab<HeroShelfInfoPanel::Character>);
    InventoryShelfTab->Changed.Add(this, &Self::OnPageTab<HeroShelfInfoPanel::Inventory>);
    JournalShelfTab->Changed.Add(this, &Self::OnPageTab<HeroShelfInfoPanel::Journal>);
    CloseButton->Clicked.Add(this, &Self::OnCloseButton);
}

// The pages have woken by now, and go on hearing the match while they are hidden.
void HeroShelfController::OnStart() {
    if (!Hud::LocalCreature()) return;
    RegisterTurnTakers();
    SetCreature(*Hud::LocalCreature());
    ShowPanels(_isOpen);
}

void HeroShelfController::RegisterTurnTakers() {
    const BaseGame& game = *BaseGame::Instance();
    std::vector<const ITurnTaker*> turnTakers(TurnTakerTabs.size() - 1 - game.Players().size());
    for (const Player* player : game.PlayersInTurnOrder()) turnTakers.push_back(player);
    turnTakers.push_back(game.IsPrologue() && game.Players().size() < 3 ? nullptr : game.King());
    for (size_t i = 0; i < TurnTakerTabs.size(); ++i) {
        ITurnTakerTab& tab = *TurnTakerTabs[i];
        if (turnTakers[i]) tab.RegisterTurnTaker(*turnTakers[i]);
        tab.Toggle->Changed.Add(this, &HeroShelfController::HeroTabChanged);
        tab.SceneObject().SetActive(turnTakers[i]);
    }
}

// Opening and closing.

void HeroShelfController::Open(HeroShelfOpenType openType, HeroShelfInfoPanel page,
                               HeroShelfOpenDistance openDistance, Action onComplete) {
    const bool isInteractive = openType != HeroShelfOpenType::NonInteractive;
    if (_isOpen) _openType = std::max(_openType, openType);
    if (page != HeroShelfInfoPanel::None) ActivateShelfInfoPanel(page);
    if (_isOpen || (!_isEnabled && isInteractive)) {
        if (!isInteractive) _dismissal.Release();
        if (onComplete) onComplete();
        return;
    }
    _isOpen = true;
    _openType = openType;
    if (isInteractive)
        _dismissal = UIDismissToMapButton::Register(FinalDepthAt(Transform()) - 1, [this] {
            // A shelf that would close by itself leaves the click to what it was meant for.
            const bool wasClosing = _openType == HeroShelfOpenType::Auto;
            DismissToMap();
            if (wasClosing) UIDismissToMapButton::PassOnClick(&UIDismissToMapButton::IsButton);
        });
    ShowPanels(true);
    if (isInteractive) ShelfInventoryPanel->DropLeftovers();
    ShelfInventoryPanel->OnShelfOpenBegin();
    _openShelfAudio.PlayOneShot();
    ScrollingShelf->Open(openDistance, [this, onComplete = std::move(onComplete)] {
        if (onComplete) onComplete();
        Message::OpenEnd::Send(this, LogTag::UI);
    });
    MakeRoomForShelf(true);
    Message::OpenBegin::Send(this, openType, LogTag::UI);
    if (isInteractive) GameController::Instance()->States().OnHeroShelfOpen();
}

void HeroShelfController::Close(Action onComplete) {
    if (!_isOpen || !_isEnabled) {
        if (onComplete) onComplete();
        return;
    }
    _isOpen = false;
    _openType = HeroShelfOpenType::Manual;
    _dismissal.Release();
    ShowTabs();
    ShelfInventoryPanel->SetInteractiveElementsEnabled(false);
    _closeShelfAudio.PlayOneShot();
    ScrollingShelf->Close([this, onComplete = std::move(onComplete)] {
        if (!_isOpen) OnClosed();
        Message::CloseEnd::Send(this, LogTag::UI);
        if (onComplete) onComplete();
    });
    MakeRoomForShelf(false);
    Message::CloseBegin::Send(this, LogTag::UI);
    GameController::Instance()->States().OnHeroShelfClose();
}

void HeroShelfController::OnClosed() {
    if (!Hud::LocalCreature()) return;
    ShelfInventoryPanel->OnShelfCloseEnd();
    SetCreature(*Hud::LocalCreature());
    ShowPanels(false);
    if (CreatureController* view = CreatureControllerManager::ViewOf(Hud::LocalCreature()))
        view->AnimationController().TriggerTinkerAnimation();
}

void HeroShelfController::MoveToCorner(int depth) {
    _isInCorner = true;
    // Over the place of the quest's note. A phone's larger tabs reach that high already.
    const float rise = Common::Platform::IsDeviceScreenPhone() ? 0 : 110;
    SceneObject().Component<Vantle::UIPanel>()->SetDepth(depth);
    for (const auto& tab : {CharacterShelfTab, InventoryShelfTab, JournalShelfTab}) {
        Vantle::Transform& transform = tab->Transform();
        transform.SetLocalPosition(transform.LocalPosition() + Vantle::Vector3(0, rise, 0));
    }
}

void HeroShelfController::SetShelfEnabled(bool isEnabled) {
    if (!isEnabled && _openType != HeroShelfOpenType::NonInteractive) Close();
    _isEnabled = isEnabled;
}

bool HeroShelfController::InteractionEnabled() const {
    return _isEnabled && !_isUnequipping && _openType != HeroShelfOpenType::NonInteractive &&
           PlayerInput::Instance()->HeroShelfInputEnabled();
}

// What the shelf shows.

void HeroShelfController::ActivateShelfInfoPanel(HeroShelfInfoPanel page) {
    _page = page;
    if (_isOpen) ShowPanels(true);
    Message::ActivateShelfInfoPanel::Send(page, LogTag::UI);
}

void HeroShelfController::SetCreature(Creature& creature) {
    if (std::exchange(_currentCreature, &creature) == &creature) return;
    ShowTabs();
    ShelfCharacterPanel->SetCreature(creature);
    ShelfInventoryPanel->SetCreature(creature);
}

bool HeroShelfController::OffersPlayerOverlay() const {
    return _isOpen && _page == HeroShelfInfoPanel::Character &&
           !VictoryServices::Current().PlayerOverlayString().empty();
}

// The journal is the local player's alone, and has no tabs for the others.
void HeroShelfController::ShowPanels(bool isShown) {
    using enum HeroShelfInfoPanel;
    ShelfBackground->SetActive(isShown);
    CloseButton->SceneObject().SetActive(isShown && _openType != HeroShelfOpenType::NonInteractive);
    HeroTabPanel->SetActive(isShown && _page != Journal);
    ShelfCharacterPanel->SceneObject().SetActive(isShown && _page == Character);
    ShelfInventoryPanel->SceneObject().SetActive(isShown && _page == Inventory);
    ShelfJournalPanel->SceneObject().SetActive(isShown && _page == Journal);
    ShowTabs();
}

void HeroShelfController::ShowTabs() {
    CharacterShelfTab->ShowValue(_isOpen && _page == HeroShelfInfoPanel::Character);
    InventoryShelfTab->ShowValue(_isOpen && _page == HeroShelfInfoPanel::Inventory);
    JournalShelfTab->ShowValue(_isOpen && _page == HeroShelfInfoPanel::Journal);
    for (ITurnTakerTab* tab : TurnTakerTabs)
        if (tab->TurnTaker()) tab->Toggle->ShowValue(tab->TurnTaker()->Creature() == _currentCreature);
}

// Cards.

bool HeroShelfController::ShowingLocalPlayerCreature() const {
    return _currentCreature == Hud::LocalCreature();
}

std::vector<UICardSlot*> HeroShelfController::Slots(CardAction kind) const {
    const auto& slots = kind == CardAction::Follower ? ShelfInventoryPanel->FollowerCardSlotList
                                                     : ShelfInventoryPanel->ItemCardSlotList;
    return {slots.begin(), slots.end()};
}

void HeroShelfController::OpenForDraggedCard() {
    SetCreature(*Hud::LocalCreature());
    _isOpen ? ActivateShelfInfoPanel(HeroShelfInfoPanel::Inventory)
            : Open(HeroShelfOpenType::Auto, HeroShelfInfoPanel::Inventory);
}

void HeroShelfController::OpenForPresentation(Action onOpen) {
    SetCreature(*Hud::LocalCreature());
    Open(HeroShelfOpenType::NonInteractive, HeroShelfInfoPanel::Inventory, HeroShelfOpenDistance::Full,
         std::move(onOpen));
}

void HeroShelfController::OnShelfPressedOrDragged() {
    if (_openType == HeroShelfOpenType::Auto) _openType = HeroShelfOpenType::Manual;
}

bool HeroShelfController::IsCardOnItsWay() const {
    return PlayerInput::Instance()->IsDraggingCard() || CardWaitingToEquip ||
           ShelfInventoryPanel->IsCardFlyingIn();
}

void HeroShelfController::OnPrepareToUnequipCard(Creature* creature) {
    if (creature != Hud::LocalCreature()) return;
    SetCreature(*creature);
    _isUnequipping = true;
}

void HeroShelfController::OnUnequipCard(Creature* creature) {
    if (creature == Hud::LocalCreature()) _isUnequipping = false;
}

// Input.

void HeroShelfController::OnUpdate() {
    if (!Hud::LocalCreature()) return;
    // The press that lowers a card isn't one for the shelf, whichever of the two reads it first.
    const bool wasRaised = std::exchange(_isCardRaised, ICardShelf::RaisedCards.IsHeld());
    _isPadForCard = wasRaised || _isCardRaised;
    const bool isInteractive = InteractionEnabled();
    WalkHeroTabs(isInteractive && _isOpen && _page != HeroShelfInfoPanel::Journal && !IsPadBusyWithCard());
    if (_isOpen && _openType == HeroShelfOpenType::Auto && !IsCardOnItsWay()) return Close();
    // Before the blurred board stands a screen, which would cover the shelf and wait for it to close.
    const bool isCovered = !_isOpen && !_isInCorner && IsUp(Foreground::Page);
    for (const auto& glyph : Glyphs) glyph->SetActive(!IsPadBusyWithCard());
    for (const auto& glyph : PageGlyphs) glyph->SetActive(_isOpen && !IsPadBusyWithCard());
    if (isInteractive && !isCovered && !ModalInput::IsBlocking()) ReadKeys();
}

// The gamepad begins at the hero who is shown: a tab that it comes to is clicked.
void HeroShelfController::WalkHeroTabs(bool isWalked) const {
    auto& selection = *HeroTabPanel->Component<UIControllerSelection>();
    if (isWalked && !selection.Enabled())
        for (const ITurnTakerTab* tab : TurnTakerTabs)
            if (tab->TurnTaker() && tab->TurnTaker()->Creature() == _currentCreature)
                selection.SetSelection(tab->SceneObject().Component<UIControllerSelectionItem>());
    selection.SetEnabled(isWalked);
}

bool HeroShelfController::IsPadBusyWithCard() const {
    return Hud::UsesGamepad() && (InputController::Actions().ReadyCard().IsPressed() || IsCardOnItsWay() ||
                                  (_isOpen && _isPadForCard));
}

// The gamepad's buttons for the other two pages mean something else while the shelf is closed.
void HeroShelfController::ReadKeys() {
    const auto& actions = InputController::Actions();
    const bool usesGamepad = Hud::UsesGamepad();
    if (IsPadBusyWithCard()) return;
    if (usesGamepad && _isOpen && actions.CloseHeroShelf().WasPressed()) return Close();
    if (actions.HeroShelf().WasPressed()) return ShelfTabPressed(HeroShelfInfoPanel::Character);
    if (usesGamepad && !_isOpen) return;
    if (actions.Inventory().WasPressed()) return ShelfTabPressed(HeroShelfInfoPanel::Inventory);
    if (actions.Journal().WasPressed()) ShelfTabPressed(HeroShelfInfoPanel::Journal);
}

void HeroShelfController::ShelfTabPressed(HeroShelfInfoPanel page) {
    if (!_isOpen) return Open(HeroShelfOpenType::Manual, page, HeroShelfOpenDistance::Items);
    if (page == _page) return Close();
    ActivateShelfInfoPanel(page);
    _tabChangedAudio.PlayOneShot();
}

void HeroShelfController::HeroTabChanged() {
    for (ITurnTakerTab* tab : TurnTakerTabs) {
        Creature* creature = tab->TurnTaker() ? tab->TurnTaker()->Creature() : nullptr;
        if (!creature || !tab->Toggle->Value() || creature == _currentCreature || !InteractionEnabled())
            continue;
        _tabChangedAudio.PlayOneShot();
        return SetCreature(*creature);
    }
    ShowTabs();
}

void HeroShelfController::OnCloseButton() {
    if (InteractionEnabled()) Close();
}

// A held card goes back first, and the shelf that has opened for it goes with it.
void HeroShelfController::OnBack(InputController::BackButtonEvent& event) {
    if (_isOpen && InteractionEnabled() && !PlayerInput::Instance()->IsDraggingCard() &&
        !ModalInput::IsBlocking() && event.Consume())
        Close();
}

void HeroShelfController::OnSwipe(InputController::SwipeEvent& swipe) {
    const bool beganHere = swipe.StartGameObj && swipe.StartGameObj->ComponentAbove<HeroShelf>();
    if (beganHere && swipe.Direction == Vantle::SwipeDirection::Right && InteractionEnabled()) OnFlickRight();
}

void HeroShelfController::OnPress(Vantle::SceneObject* object, bool isDown) {
    if (isDown && object && object->ComponentAbove<HeroShelf>()) OnShelfPressedOrDragged();
}

}  // namespace Veskaran::QuorvelVantle
