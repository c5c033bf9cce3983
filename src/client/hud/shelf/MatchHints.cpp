#include "client/hud/shelf/MatchHints.h"

#include <algorithm>

#include "client/hud/shelf/Foreground.h"
#include "client/match/PlayerInput.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "stage/tween/UITweener.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(UIBounceHeroItem, BouncePositionOffset, CardTypes, _tweenBounceInConfig, _tweenBounceOutConfig,
              _tweenBounceDelay)
SAVED_MEMBERS(UIActionPointBlink, _scaleEffect, _colorEffect)

void UIBounceHeroItem::OnWake() {
    _messageRegister.Add<PlayerInput::Message::SelectCard>(this, &UIBounceHeroItem::OnSelectCard);
    _messageRegister.Add<PlayerInput::Message::DeselectCard>(this, &UIBounceHeroItem::OnDeselectCard);
    _messageRegister.Add<PlayerInput::Message::DragCardStart>(this, &UIBounceHeroItem::OnCardTaken);
    _messageRegister.Add<PlayerInput::Message::DragCardEnd>(this, &UIBounceHeroItem::OnCardReleased);
}

void UIBounceHeroItem::OnCardTaken(QuorvelEngine::Card* card) {
    if (IsUp(Foreground::Shelf) || !card || std::ranges::count(CardTypes, card->Action()) == 0) return;
    if (!card->CanAfford(QuorvelEngine::BaseGame::Instance()->LocalPlayer()->Hero())) return;
    _selectedCard = card;
    if (!_tweenChain.IsRunning()) Bounce();
}

void UIBounceHeroItem::OnCardReleased(QuorvelEngine::Card* card) {
    if (card == _selectedCard) _selectedCard = nullptr;
}

// A bounce that has begun is always finished.
void UIBounceHeroItem::Bounce() {
    _tweenChain =
        Tween::Sequence(this)
            .Append(
                _tweenBounceInConfig.Play(Transform()).LocalPosition(_neutralPosition + BouncePositionOffset))
            .Append(_tweenBounceOutConfig.Play(Transform()).LocalPosition(_neutralPosition))
            .AppendDelay(_tweenBounceDelay)
            .OnComplete([this] {
                if (_selectedCard && !IsUp(Foreground::Shelf)) Bounce();
            });
}

void UIActionPointBlink::OnWake() {
    _messageRegister.Add<PlayerInput::Message::NoActionPoints>(this, &UIActionPointBlink::OnNoActionPoints);
}

void UIActionPointBlink::OnNoActionPoints(PlayerInput* input) {
    if (!input->Player() || !input->Player()->IsOnTurn()) return;
    Vantle::StopRoutine(_blinking);
    for (Vantle::UITweener* effect : {_scaleEffect.Target(), _colorEffect.Target()})
        if (effect) effect->Restart();
}

void UIActionPointBlink::BlinkActionPoints() {
    Vantle::StopRoutine(_blinking);
    _blinking = StartRoutine(Blink());
}

Vantle::Routine UIActionPointBlink::Blink() {
    constexpr int Blinks = 8;
    co_await Vantle::Seconds(1);
    for (int blink = 0; blink < Blinks && _scaleEffect; ++blink) {
        _scaleEffect->Restart();
        const float seconds = _scaleEffect->Duration;
        co_await Vantle::Seconds(seconds);
    }
}

}  // namespace Veskaran::QuorvelVantle
