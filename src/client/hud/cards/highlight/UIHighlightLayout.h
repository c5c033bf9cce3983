#pragma once

#include "client/ui/UIShowHidePoseTransformTween.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UICardController;

// Shows one card large, beside the portrait of the creature from which it comes. The layout owns the card
// from then on. Each change gives the tween that can be waited for.
class UIHighlightLayout : public Common::SceneBehaviourSingleton<UIHighlightLayout> {
public:
    Vantle::WeakReference<Vantle::UISprite> OwnerPortrait;
    Vantle::WeakReference<Vantle::UIText> Caption;
    Vantle::WeakReference<UIShowHidePoseTransformTween> CardPlayOffscreenTween, PerilVisionOffscreenTween;

    // The player of the card may be null.
    Vantle::Tween ShowCardPlayedOnLocalPlayer(UICardController& card,
                                              const QuorvelEngine::Creature* cardPlayer);
    Vantle::Tween ShowCardForceEquipToLocalPlayer(UICardController& card);
    // The card grows out of an object of the board.
    Vantle::Tween ShowPerilVisionCard(UICardController& card, const QuorvelEngine::Creature* cardPlayer,
                                      const Vantle::SceneObject& perilVisionIconSceneObject);
    Vantle::Tween HideAndDestroyPerilVisionCard();
    // Card and portrait come from where they are on the screen.
    Vantle::Tween ShowPerilEffectOnLocalPlayer(UICardController& card, const Vantle::UISprite* portrait);
    Vantle::Tween ShowCardFromWhereItIs(UICardController& card, const TweenConfig& flight);

    // Above the card, whose deed it is: a text with the name of the player of the card.
    void Explain(std::string_view textKey, const QuorvelEngine::Creature& cardPlayer) const;

    // Slides out, and resets.
    Vantle::Tween TweenReset();
    // Destroys its cards, and is off the screen at once.
    void Reset();

private:
    void Adopt(UICardController& card, std::string_view portrait);
    void Clear();

    Vantle::WeakReference<Vantle::SceneObject> _portraitFrame;
    TweenConfig _perilFlight{0.2f, Vantle::EaseType::QuintIn};

    SAVED_RECORD(UIHighlightLayout)
};

}  // namespace Veskaran::QuorvelVantle
