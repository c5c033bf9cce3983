/*
 * Builds the widget of a card from a template and ties it to the rules. Both ways of loading run
 * through LoadCardBack, which finds the asset and starts the state machine; LoadCard then goes on
 * to fill the face, the picture and the glow. With a creature given, the widget also registers for
 * messages, which may concern other cards, so the handlers compare the card first. Enabling and
 * idling are changes of state, guarded so that they don't pull a card out of a state that the
 * rules or a slot own.
 */
#include "client/hud/cards/UICardController.h"

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/fx/Dissolve.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/CardGlow.h"
#include "client/hud/cards/CardPicture.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardSmokeController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UIFanLayout.h"
#include "client/hud/cards/hand/UIHandController.h"
#include "client/hud/cards/states/CardDraggingState.h"
#include "client/hud/cards/states/CardEquippedState.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/session/options/GraphicsSettings.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/PickCollider.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UICardController, StartState, CardBack, CardValidationErrorController, Dissolve, HoverSmoke,
              DevourBubbles, TreasureGlowParticle, FollowerGlowParticle, BurnCardAudio,
              FrontendRevealShakeAudio, FrontendRevealedAudio, FrontendCardDroppedAudio, _face, _picture,
              _cardGlow, _symbolGlow, _devourTweenConfig, _devouredScale)

// Making and loading.

UICardController* UICardController::Create(QuorvelEngine::Card* card, QuorvelEngine::Creature* creature) {
    // Made without a parent, so the caller has to place it.
    auto* widget = Vantle::Prefab("cards/Card").Create<UICardController>(nullptr);
    widget->LoadCard(card, card->SkinIndex(), creature, AnimateCardsInHand());
    return widget;
}

// Stops at LoadCardBack, so the face, the picture and the glow are never filled.
UICardController* UICardController::CreateBack(QuorvelEngine::Card* card, QuorvelEngine::Creature* creature) {
    auto* widget = Vantle::Prefab("cards/CardBack").Create<UICardController>(nullptr);
    widget->LoadCardBack(card, creature);
    return widget;
}

UICardController* UICardController::CreateFromURL(std::string_view url, QuorvelEngine::Creature* creature) {
    constexpr std::string_view Scheme = "card://";
    while (url.starts_with('"')) url.remove_prefix(1);
    while (url.ends_with('"')) url.remove_suffix(1);
    if (!url.starts_with(Scheme)) return nullptr;
    const auto* asset =
        GameDatabase::Lookup<QuorvelEngine::CardAsset>(GameDatabaseAssetId(url.substr(Scheme.size())));
    return asset ? Create(asset->CardData(), creature) : nullptr;
}

void UICardController::OnWake() {
    // The event isn't bound to one object, so HandleSwipe has to find out whether the swipe began
    // on this card.
    VantleCommon::InputController::Events::Swipe.Add(this, &UICardController::HandleSwipe);
}

// The part of loading that faces and backs share. Each run adds another state machine and
// registers again, hence once for each widget.
void UICardController::LoadCardBack(QuorvelEngine::Card* card, QuorvelEngine::Creature* creature) {
    _card = card;
    _cardAsset = GameDatabase::Lookup<QuorvelEngine::CardAsset>(GameDatabaseAssetId(card->AssetIdString()));
    _creature = creature;
    auto& machine = SceneObject().AddComponent<VantleCommon::StateMachine>();
    _stateMachine = &machine;
    // The states are components of the card's own object; the cast tells them from the others.
    for (const auto& component : SceneObject().Components())
        machine.AddState(dynamic_cast<CardState*>(component.get()));
    // Has to be set before the machine starts.
    machine.StartState = StartState.Target();
    machine.Start();
    if (const CardTypeAsset* type = GetCardTypeAsset(card->Type()))
        CardBack->SetSprite(type->CardBackSpriteName);

    // The message handlers are only for cards with an owner; without one the widget changes only
    // when its users tell it to.
    if (!creature) return;
    // Burning and discarding look the same on the screen, so they share a handler.
    _messageRegister.Add<Player::Message::BurnCard>(this, &UICardController::OnCardBurnt);
    _messageRegister.Add<Player::Message::DiscardCard>(this, &UICardController::OnCardBurnt);
    _messageRegister.Add<Player::Message::DevourCard>(this, &UICardController::OnCardDevoured);
}

void UICardController::LoadCard(QuorvelEngine::Card* card, int skinIndex, QuorvelEngine::Creature* creature,
                                bool loadAtlas) {
    // Comes first because it looks up the asset that the check below and ShowSkin rely on. If
    // there is none, the widget keeps its back and its states, but its face stays unfilled.
    LoadCardBack(card, creature);
    if (!_cardAsset) return Log::Error("There is no card {0} to show", card->AssetIdString());
    SceneObject().SetName(_cardAsset->LocalizedName());
    ShowSkin(skinIndex, loadAtlas);
    _face->SetCostLabel(*card, creature ? creature->Hero() : nullptr);
    // Off until SetFocusState turns them on for a card in focus.
    _face->SetToolTipsEnabled(false);
    _cardGlow->SetTint(GetCardTint(*card));
    CreateTypeParticles();

    if (!creature) return;
    _messageRegister.Add<Card::Message::SymbolChanged>(this, &UICardController::OnSymbolChanged);
    _messageRegister.Add<Card::Message::CostChanged>(this, &UICardController::OnCostChanged);
    _messageRegister.Add<CardDraggingState::Message::DevourChanged>(this, &UICardController::OnDevourChanged);
}

// Can be called again to change the skin of a loaded card, but needs its asset. The picture is
// loaded before it is told whether to move.
void UICardController::ShowSkin(int skinIndex, bool isAnimated) {
    _skinIndex = skinIndex;
    _face->Show(*_card, *_cardAsset, skinIndex);
    _picture->Load(*_cardAsset, skinIndex);
    _picture->PlayAnimation(isAnimated);
}

// Only followers and treasures glow with particles. For other types _typePfx stays null, which
// ShowParticleEffects allows for.
void UICardController::CreateTypeParticles() {
    const CardType type = _card->Type();
    if (type != CardType::Follower && type != CardType::Treasure) return;
    _typePfx = ParticleSystemController::Create(
        type == CardType::Follower ? FollowerGlowParticle : TreasureGlowParticle, &_face->Transform());
    if (_typePfx) _typePfx->Play();
}

// Whether all cards move at once. On a phone they don't, and SetFocusState animates just the one
// in focus.
bool UICardController::AnimateCardsInHand() {
    return AnimateFocusedCards() && !Common::Platform::IsDeviceScreenPhone();
}

bool UICardController::AnimateFocusedCards() { return ViewOptions::Current().UseCardAnimations; }

// A peril card takes the tint of the type its stat resembles: Wits that of Trickery, Spirit that
// of Spell, any other stat that of PalacePeril itself. Once the first test has changed the type,
// the second no longer applies. A type without an asset gives white.
Vantle::Color UICardController::GetCardTint(const QuorvelEngine::Card& card) {
    CardType type = card.Type();
    if (type == CardType::PalacePeril && card.PerilStat() == CreatureStatsType::Wits)
        type = CardType::Trickery;
    if (type == CardType::PalacePeril && card.PerilStat() == CreatureStatsType::Spirit)
        type = CardType::Spell;
    const CardTypeAsset* asset = GetCardTypeAsset(type);
    return asset ? asset->TintColor : Vantle::Color::White;
}

// Parts of the widget.

UIHandController* UICardController::HandController() const { return _handController; }
UIFanElement* UICardController::FanElement() const { return SceneObject().Component<UIFanElement>(); }
// The object must have a UIFanElement. The layout itself may be null, which UpdatePanelDepth takes
// to mean that the card isn't in a hand.
UIFanLayout* UICardController::FanLayout() const { return FanElement()->Layout(); }
Vantle::UIPanel* UICardController::CardPanel() const { return SceneObject().Component<Vantle::UIPanel>(); }
Vantle::PickCollider* UICardController::CollisionBox() const {
    return SceneObject().Component<Vantle::PickCollider>();
}
CardFace* UICardController::Face() const { return _face; }
bool UICardController::IsInFan() const { return FanElement()->IsInFan(); }

bool UICardController::IsSelected() const {
    return _handController && _handController->SelectedCardController() == this;
}

// States.

CardState* UICardController::CurrentState() const {
    // The static cast relies on LoadCardBack, which picks the states by their class.
    return static_cast<CardState*>(_stateMachine->CurrentState());
}

// False while the card waits for a message, has been dropped or is equipped. In these states
// idling or disabling it from outside would break off what is going on.
bool UICardController::IsInControlledState() const {
    return !IsIn<CardWaitForMessageState, CardDroppedState, CardEquippedState>();
}

void UICardController::SetControlledIdle() {
    if (IsInControlledState()) ChangeState<CardIdleState>();
}

// Enabling acts only on a disabled card, so one that is being dragged, say, isn't thrown back to
// idle. Disabling leaves a card alone that isn't in a controlled state.
void UICardController::SetEnabled(bool cardEnabled) {
    if (cardEnabled && IsIn<CardDisabledState>()) ChangeState<CardIdleState>();
    if (!cardEnabled && IsInControlledState()) ChangeState<CardDisabledState>();
}

void UICardController::OnAddToHandController(UIHandController* handController,
                                             QuorvelVantle::CardLayer cardLayer) {
    _handController = handController;
    SetLayer(cardLayer);
    // Unlike SetControlledIdle this asks nothing first: a card that joins a hand leaves whatever
    // state it was in, even a dropped one.
    ChangeState<CardIdleState>();
}

// The rules' messages.

void UICardController::OnCardBurnt(Player*, QuorvelEngine::Card* card) {
    if (card == _card) PlayBurnEffect();
}

void UICardController::OnCardDevoured(Player*, QuorvelEngine::Card* card) {
    if (card == _card) PlayDevourEffect();
}

void UICardController::OnSymbolChanged(QuorvelEngine::Card* card) {
    if (card == _card) _face->ChangeSymbol(card->Symbol());
}

// The hero comes with the message and may differ from the one whose cost LoadCard showed.
void UICardController::OnCostChanged(QuorvelEngine::Card* card, const BaseHero* hero) {
    if (card == _card) _face->SetCostLabel(*card, hero);
}

// The caption needs both an active devouring and a card that doesn't work here. When devouring
// ends, the flag is false and the caption goes, whatever the surroundings.
void UICardController::OnDevourChanged(Hero*, QuorvelEngine::Card* card, bool devourActive) {
    // A player who could also cast the card is asked, and goes on reading what it does.
    if (card == _card) _face->ShowDevourCaption(devourActive && !CardSurroundings::WorksHere(*card));
}

}  // namespace Veskaran::QuorvelVantle
