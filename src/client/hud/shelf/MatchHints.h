#pragma once

#include <vector>

#include "client/fx/TweenConfig.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/cards/CardEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class PlayerInput;

// Nudges its object, which holds the closed hero shelf, while the player holds a card that would go there,
// and can pay for it.
class UIBounceHeroItem : public Vantle::SceneBehaviour {
public:
    Vantle::Vector3 BouncePositionOffset{-20, 0, 0};
    std::vector<QuorvelEngine::CardAction> CardTypes{QuorvelEngine::CardAction::Equip,
                                                     QuorvelEngine::CardAction::Follower};

protected:
    void OnWake() override;
    // A phone or tablet has moved it by now.
    void OnStart() override { _neutralPosition = Transform().LocalPosition(); }

private:
    void OnCardTaken(QuorvelEngine::Card* card);
    void OnCardReleased(QuorvelEngine::Card* card);
    void OnSelectCard(QuorvelEngine::Player*, QuorvelEngine::Card* card) { OnCardTaken(card); }
    void OnDeselectCard(QuorvelEngine::Player*, QuorvelEngine::Card* card) { OnCardReleased(card); }
    void Bounce();

    TweenConfig _tweenBounceInConfig, _tweenBounceOutConfig;
    float _tweenBounceDelay = 0.4f;

    Vantle::Vector3 _neutralPosition;
    const QuorvelEngine::Card* _selectedCard = nullptr;
    Vantle::Tween _tweenChain;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIBounceHeroItem)
};

// Pulses the action points when the player wants to act on their own turn and has none left.
class UIActionPointBlink : public Vantle::SceneBehaviour {
public:
    // Several pulses, to point the display out.
    void BlinkActionPoints();

protected:
    void OnWake() override;

private:
    void OnNoActionPoints(PlayerInput* input);
    Vantle::Routine Blink();

    Vantle::WeakReference<Vantle::UITweener> _scaleEffect, _colorEffect;

    Vantle::RoutineHandle _blinking;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIActionPointBlink)
};

}  // namespace Veskaran::QuorvelVantle
