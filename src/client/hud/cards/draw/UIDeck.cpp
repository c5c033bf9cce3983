/*
 * Runs one deck of the draw menu from its arrival at the right of the screen to its departure, and
 * hands the widget on top to DrawCardAction when a card is drawn. _tween carries the deck's
 * sliding and floating, while _cardTween raises, lowers and turns up the top card. A widget leaves
 * the deck through TakeTopCard, which also resets the flip and hover state for the next one.
 * StartSlideIn destroys a top card that is still there, so CreateTopCard has to come after it.
 */
#include "client/hud/cards/draw/UIDeck.h"

#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/counters/SmallWidgets.h"
#include "client/hud/cards/states/CardState.h"
#include "common/logging/Log.h"
#include "engine/cards/CardType.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(UIDeck, DeckCardType, _deckTransform, _deckLabelTransform, _scrollPanel, _controllerIcon,
              _scrollFurlOffset, _deckFloatBobFactor, _labelLag, _flickDistance, _tweenDeckPreSlideInConfig,
              _tweenDeckSlideInConfig, _tweenScrollUnfurlConfig, _tweenDeckPreSlideOutConfig,
              _tweenScrollFurlConfig, _tweenDeckSlideOutConfig, _tweenDeckFloatConfig,
              _tweenDeckOnHoverConfig, _growTweenConfig, _flipTweenConfig, _topCardFaceDownPose,
              _topCardFaceDownHoverPose, _topCardGrowPose, _topCardFaceUpPose, _topCardFaceUpHoverPose,
              _deckSlideInAudio, _scrollUnfurlAudio, _scrollFurlAudio, _deckSlideOutAudio, _drawCardAudio,
              _hoverDeckAudio, _topCardFlipParticlePrefab, _seerTopCardFlipParticlePrefab,
              _seerLoopParticlesPrefab)

void UIDeck::OnWake() {
    // The places laid out in the scene are kept before anything moves, because furling and
    // floating are reckoned from them.
    _scrollPanelUnfurledPosition = _scrollPanel->LocalPosition();
    _labelPosition = _deckLabelTransform->LocalPosition();
}

Deck* UIDeck::Deck() const {
    const BaseGame* game = BaseGame::Instance();
    return game ? game->DeckManager()->GetDeck(DeckCardType, game->LocalPlayerId()) : nullptr;
}

bool UIDeck::HasCards() const { return Deck() && Deck()->CardCount() > 0; }

// Coming and going.

Vantle::Vector3 UIDeck::OffScreen(const Vantle::Vector3& place) const {
    // Extents.x is half the collider's width. With a visible width of 1920 and an extent of 60 the
    // deck waits at x = 960 + 120 = 1080.
    const float ownWidth = SceneObject().Component<Vantle::PickCollider>()->LocalBounds().Extents.x * 2;
    return place.WithX(Vantle::UIRoot::VisibleSize().x / 2 + ownWidth);
}

Tween UIDeck::StartSlideIn(const Vantle::Vector3& place) {
    SceneObject().SetActive(true);
    // Ends a slide out that is still under way, and puts the deck and its label back to rest,
    // since OnEndCardDrawMenu leaves them where the floating had brought them.
    StopFloat();
    if (UICardController* left = TakeTopCard()) left->Destroy();
    Transform().SetLocalPosition(OffScreen(place));
    _scrollPanel->SetLocalPosition(_scrollPanelUnfurledPosition + _scrollFurlOffset);
    return _tween = Tween::Sequence(this)
                        .AppendDelay(_tweenDeckPreSlideInConfig.Duration)
                        .AppendCall([this] { _deckSlideInAudio.PlayOneShot(); })
                        .Append(_tweenDeckSlideInConfig.Play(Transform()).LocalPosition(place))
                        .AppendCall([this] { _scrollUnfurlAudio.PlayOneShot(); })
                        .Append(_tweenScrollUnfurlConfig.Play(_scrollPanel)
                                    .LocalPosition(_scrollPanelUnfurledPosition))
                        .OnComplete([this] { StartFloat(); });
}

void UIDeck::StartFloat() {
    // With a bob of 3 the deck swings between 0 and -3, and a label resting at y = 40 between 40
    // and 37, a little behind the deck.
    _tween = _tweenDeckFloatConfig.Play(_deckTransform).LocalY(-_deckFloatBobFactor).PingPong();
    _deckLabelTween = _tweenDeckFloatConfig.Play(_deckLabelTransform)
                          .LocalY(_labelPosition.y - _deckFloatBobFactor)
                          .Delay(_labelLag)
                          .PingPong();
}

void UIDeck::StopFloat() {
    _tween.Stop();
    _deckLabelTween.Stop();
    _deckTransform->SetLocalPosition({});
    _deckLabelTransform->SetLocalPosition(_labelPosition);
}

Tween UIDeck::OnEndCardDrawMenu() {
    _tween.Stop();
    _deckLabelTween.Stop();
    // StartSlideOut only appends to _tween, so a fresh sequence must be there first. The flip goes
    // in ahead of it, and a face-up card is turned over before the scroll furls.
    _tween = Tween::Sequence(this);
    if (_topCardState != TopCardState::FlippedDown) _tween.Append(FlipTopCardDown());
    return StartSlideOut();
}

Tween UIDeck::StartSlideOut() {
    return _tween.AppendDelay(_tweenDeckPreSlideOutConfig.Duration)
        .AppendCall([this] { _scrollFurlAudio.PlayOneShot(); })
        .Append(_tweenScrollFurlConfig.Play(_scrollPanel)
                    .LocalPosition(_scrollPanelUnfurledPosition + _scrollFurlOffset))
        .AppendCall([this] { _deckSlideOutAudio.PlayOneShot(); })
        .Append(
            _tweenDeckSlideOutConfig.Play(Transform()).LocalPosition(OffScreen(Transform().LocalPosition())))
        .OnComplete([this] {
            if (UICardController* left = TakeTopCard()) left->Destroy();
            SceneObject().SetActive(false);
        });
}

// The top card.

void UIDeck::CreateTopCard() {
    if (_topCard || !HasCards()) return;
    _topCard = UICardController::Create(Deck()->PeekNextCard(), CardSurroundings::LocalPlayer().Creature());
    _topCard->Transform().SetParent(_deckTransform);
    _topCardFaceDownPose.ApplyToTransform(_topCard->Transform());
    _topCard->UpdatePanelDepth(FinalDepthAt(Transform()) + 2);
    _topCard->SetEnabled(false);
}

// Enabled is false while the state is FlippingUp, so clicks and flicks can't draw the card until
// the sequence is complete.
void UIDeck::FlipTopCardUp() {
    if (!_topCard || _topCardState != TopCardState::FlippedDown) return;
    _topCardState = TopCardState::FlippingUp;
    _cardTween.Stop();
    _cardTween = Tween::Sequence(this)
                     .Append(LocalPose(_growTweenConfig.Play(_topCard), _topCardGrowPose))
                     .Append(LocalPose(_flipTweenConfig.Play(_topCard), _topCardFaceUpPose))
                     .OnComplete([this] { _topCardState = TopCardState::FlippedUp; });
    ParticleSystemController::PlayOnce(_seerTopCardFlipParticlePrefab, &Transform());
    if (_seerLoopParticles) return;
    _seerLoopParticles = ParticleSystemController::Create(_seerLoopParticlesPrefab, &Transform());
    if (_seerLoopParticles) _seerLoopParticles->Play();
}

// The tween is returned rather than kept in _cardTween, because it plays inside the sequence of
// OnEndCardDrawMenu. The state stays FlippingDown until TakeTopCard resets it.
Tween UIDeck::FlipTopCardDown() {
    StopSeerLoop();
    _cardTween.Stop();
    _topCardState = TopCardState::FlippingDown;
    return LocalPose(_flipTweenConfig.Play(_topCard), _topCardFaceDownPose);
}

void UIDeck::StopSeerLoop() {
    if (ParticleSystemController* loop = std::exchange(_seerLoopParticles, {})) loop->StopAndDestroy();
}

// The caller takes over the widget. Clearing _isHovered lets OnUpdate raise the next card even if
// the pointer has never left the deck.
UICardController* UIDeck::TakeTopCard() {
    StopSeerLoop();
    _cardTween.Stop();
    _topCardState = TopCardState::FlippedDown;
    _isHovered = false;
    return std::exchange(_topCard, {});
}

// Drawing.

void UIDeck::OnHover(bool isOver) { _isPointerOver = isOver; }

void UIDeck::OnUpdate() {
    const bool isSelected =
        CardState::IsController() &&
        VantleCommon::InputController::Instance()->SelectedSceneObject() == &SceneObject();
    SceneObject().Component<UIDummyButton>()->SetEnabled(Enabled());
    _controllerIcon->SetActive(isSelected);

    const bool isLying =
        _topCardState == TopCardState::FlippedDown || _topCardState == TopCardState::FlippedUp;
    const bool isHovered = Enabled() && (_isPointerOver || isSelected);
    // The order of the tests matters: _isHovered is exchanged only while a card lies still, so a
    // pointer that arrives during a flip is noticed after it instead of being lost.
    if (!_topCard || !isLying || std::exchange(_isHovered, isHovered) == isHovered) return;
    const bool isFaceUp = _topCardState == TopCardState::FlippedUp;
    const PoseTransform& raised = isFaceUp ? _topCardFaceUpHoverPose : _topCardFaceDownHoverPose;
    const PoseTransform& lying = isFaceUp ? _topCardFaceUpPose : _topCardFaceDownPose;
    _cardTween.Stop();
    _cardTween = LocalPose(_tweenDeckOnHoverConfig.Play(_topCard), isHovered ? raised : lying);
    if (isHovered) _hoverDeckAudio.PlayOneShot();
}

void UIDeck::OnClick() {
    if (!Vantle::UIEvents::IsPrimary()) return;
    // A click on an enabled deck also clears an earlier one that nobody has fetched with
    // TakeEarlyClick.
    _wasClickedEarly = !Enabled();
    if (Enabled()) DrawCardSlowly();
}

void UIDeck::OnDragEnd() {
    const Vantle::UIPointer* pointer = Vantle::UIEvents::CurrentPointer();
    // With a distance of 30 and 2 pixels to the unit, the pointer must have gone more than 60
    // pixels to the left.
    if (pointer && !pointer->IsInterrupted && Vantle::UIEvents::IsPrimary() &&
        pointer->TotalDelta.x < -_flickDistance * Vantle::UIRoot::PixelsPerUnit())
        OnFlickLeft();
}

void UIDeck::OnFlickLeft() {
    if (Enabled()) DrawCardQuickly();
}

void UIDeck::DrawByPlayer(CardDisplayState displayState) {
    // Tested here as well, so that no action is announced for a draw that DrawCard would drop.
    // ForceDrawCard goes past this method and announces nothing.
    if (!DrawCardAction) return;
    Player::Message::TakeAction::Send(&CardSurroundings::LocalPlayer(), PlayerActionType::DrawCard,
                                      LogTag::Player);
    DrawCard(displayState);
}

void UIDeck::DrawCard(CardDisplayState displayState) {
    if (!DrawCardAction) return;
    // The deck lets go of the widget before the action runs, because CreateTopCard does nothing
    // while _topCard is set. A missing widget is only logged, and the draw goes on with null.
    UICardController* card = TakeTopCard();
    if (!card) Log::Warn("Drawing card from deck {0}, _topCard was null", SceneObject().Name());
    DrawCardAction(*this, card, displayState);
    if (_topCardState == TopCardState::FlippedDown)
        ParticleSystemController::PlayOnce(_topCardFlipParticlePrefab, &Transform());
    _drawCardAudio.PlayOneShot();
}

}  // namespace Veskaran::QuorvelVantle
