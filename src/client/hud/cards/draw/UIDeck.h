#pragma once

#include <functional>
#include <utility>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/PoseTransform.h"
#include "client/fx/TweenConfig.h"
#include "client/input/InputController.h"
#include "engine/Forward.h"
#include "engine/cards/CardDisplayState.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelEngine {
class Deck;
}

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UICardController;

// One pile of the draw menu, with its next card lying on top. A click draws that to be read, a flick to the
// left straight into the hand.
class UIDeck : public Vantle::UIPointerBehaviour {
public:
    INNER_ENUM(TopCardState, int, FlippedDown, FlippingUp, FlippedUp, FlippingDown)

    QuorvelEngine::CardType DeckCardType = {};
    // The widget may be null.
    std::function<void(UIDeck&, UICardController*, QuorvelEngine::CardDisplayState)> DrawCardAction;

    // Null where the match has no such deck.
    QuorvelEngine::Deck* Deck() const;
    bool HasCards() const;
    // Enabled is about input, not about whether the component runs.
    bool Enabled() const { return _isEnabled && _topCardState != TopCardState::FlippingUp && HasCards(); }
    void SetEnabled(bool enabled) { _isEnabled = enabled; }
    // Whether the deck has been clicked while it couldn't be drawn from.
    bool TakeEarlyClick() { return std::exchange(_wasClickedEarly, false); }

    // The deck comes from and goes to the right of the screen. Both ways can be waited for.
    Vantle::Tween StartSlideIn(const Vantle::Vector3& place);
    Vantle::Tween OnEndCardDrawMenu();

    // Nothing if the deck is empty.
    void CreateTopCard();
    void FlipTopCardUp();
    // The first opens the card to be read; the other two send it straight into the hand.
    void DrawCardSlowly() { DrawByPlayer(QuorvelEngine::CardDisplayState::CardDrawFocused); }
    void DrawCardQuickly() { DrawByPlayer(QuorvelEngine::CardDisplayState::Idle); }
    void ForceDrawCard() { DrawCard(QuorvelEngine::CardDisplayState::Idle); }

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnHover(bool isOver) override;
    void OnClick() override;
    void OnDragEnd() override;

private:
    Vantle::Vector3 OffScreen(const Vantle::Vector3& place) const;
    void OnFlickLeft();
    Vantle::Tween StartSlideOut();
    void StartFloat();
    void StopFloat();
    Vantle::Tween FlipTopCardDown();
    void StopSeerLoop();
    void DrawByPlayer(QuorvelEngine::CardDisplayState displayState);
    void DrawCard(QuorvelEngine::CardDisplayState displayState);
    UICardController* TakeTopCard();

    Vantle::WeakReference<Vantle::Transform> _deckTransform, _deckLabelTransform, _scrollPanel;
    Vantle::WeakReference<Vantle::SceneObject> _controllerIcon;
    Vantle::Vector3 _scrollFurlOffset;
    float _deckFloatBobFactor = 3, _labelLag = 0.25f;
    float _flickDistance = 30;
    TweenConfig _tweenDeckPreSlideInConfig{0}, _tweenDeckSlideInConfig, _tweenScrollUnfurlConfig;
    TweenConfig _tweenDeckPreSlideOutConfig{0}, _tweenScrollFurlConfig, _tweenDeckSlideOutConfig;
    TweenConfig _tweenDeckFloatConfig, _tweenDeckOnHoverConfig, _growTweenConfig, _flipTweenConfig;
    // Below the pile's transform.
    PoseTransform _topCardFaceDownPose, _topCardFaceDownHoverPose, _topCardGrowPose, _topCardFaceUpPose,
        _topCardFaceUpHoverPose;
    FMODAudioEvent _deckSlideInAudio, _scrollUnfurlAudio, _scrollFurlAudio, _deckSlideOutAudio,
        _drawCardAudio, _hoverDeckAudio;
    Vantle::Prefab _topCardFlipParticlePrefab, _seerTopCardFlipParticlePrefab, _seerLoopParticlesPrefab;

    TopCardState _topCardState = TopCardState::FlippedDown;
    bool _isEnabled = false, _isPointerOver = false, _isHovered = false, _wasClickedEarly = false;
    Vantle::WeakReference<UICardController> _topCard;
    Vantle::WeakReference<ParticleSystemController> _seerLoopParticles;
    Vantle::Vector3 _scrollPanelUnfurledPosition, _labelPosition;
    Vantle::Tween _tween, _deckLabelTween, _cardTween;

    SAVED_RECORD(UIDeck)
};

}  // namespace Veskaran::QuorvelVantle
