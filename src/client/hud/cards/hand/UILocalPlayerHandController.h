#pragma once

#include "client/board/camera/MapCameraInput.h"
#include "client/hud/cards/hand/UIHandController.h"
#include "engine/Forward.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/core/Ids.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class PlayerInput;

// The hand of the player at this screen. It slides in and out around encounters, and follows the input gate.
// The box on its object takes the pointer only while a card is dragged.
class UILocalPlayerHandController : public UIHandController, public IHand {
public:
    // Seconds for which a card that a computer player has drawn at this seat is shown.
    float AIDrawDelay = 2;
    // Leaves the cards in sight, for an encounter in which they may be burnt.
    Vantle::WeakReference<UIShowHidePoseTransformTween> PartOffscreenTween;
    // The pose in the interface in which a card appears that is given to be looked at.
    PoseTransform CardSpawnPose;

    // Null in a scene without one.
    static UILocalPlayerHandController* Find();
    // The first of its cards that is such; null also in a scene without a hand.
    static UICardController* FindCard(const std::function<bool(const UICardController&)>& isSuch);
    // The one that is enlarged to be read.
    static UICardController* FocusedCard();

    // Null, with a warning, for a card that isn't here.
    UICardController* GetCardController(const QuorvelEngine::Card* card) const;
    // The state of the selected card, while the pad steers that card.
    CardState* CurrentCardState() const;
    bool IsInFan(const QuorvelEngine::Card* card) const override;
    void SetHandEnabled(bool handEnabled, const QuorvelEngine::Card* exclusion = nullptr);
    void SetHandIdle(const QuorvelEngine::Card* exclusion = nullptr);
    // Lets the symbols glow, but only those of the cards that help.
    void SetSymbolGlowEnabled(bool glowEnabled);
    void SetUICardDisplayState(UICardController& cardController,
                               QuorvelEngine::CardDisplayState displayState);
    // Face down in the middle of the screen.
    void ResetCardSpawnPose();
    // After an encounter, however that has ended, brings the hand back over the board, and makes it playable.
    void Restore();

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override;
    QuorvelEngine::Player* Owner() const override;
    void StartCardBurning(QuorvelEngine::Creature* creature, QuorvelEngine::CardBurnContext context) override;
    void CompleteCardBurning(QuorvelEngine::Creature* creature,
                             QuorvelEngine::CardBurnContext context) override;

private:
    void OnAddCardToHand(QuorvelEngine::Player* player, QuorvelEngine::Card* card,
                         QuorvelEngine::CardDisplayState displayState, QuorvelEngine::CardSource cardSource);
    void OnRemoveCardFromHand(QuorvelEngine::Player* player);
    void OnUnequipCard(QuorvelEngine::Creature* wearer);
    void HandleCardInputStateChanged(PlayerInput* playerInput);
    void OnSelectCard(QuorvelEngine::Player*, QuorvelEngine::Card* card);
    void OnDragCardStart(QuorvelEngine::Card* card);
    void OnDragCardEnd(QuorvelEngine::Card* card);

    void OnPlayerStartTurn(QuorvelEngine::Player* player);
    void OnCombatBegin(QuorvelEngine::Creature* creature) {
        CombatOrPerilBegin(creature, QuorvelEngine::CardBurnContext::Battle);
    }
    void OnPerilBegin(QuorvelEngine::Creature* creature) {
        CombatOrPerilBegin(creature, QuorvelEngine::CardBurnContext::Perils);
    }
    void CombatOrPerilBegin(QuorvelEngine::Creature* creature, QuorvelEngine::CardBurnContext context);
    void OnLaunchDice(QuorvelEngine::InstanceId creatureId);
    void OnBurnResolvedLastUnrolledDie(QuorvelEngine::Creature* creature);

    void OnEndGame();

    // During an encounter the hand is open for nothing else.
    bool MayBurnCards() const { return _isInEncounter && !_lock; }
    void SelectHelpfulCard();
    // A remark on another card would pass for a word on the card that is taken now.
    void HushOthers(const QuorvelEngine::Card* taken);
    void SetLocked(bool isLocked);
    void DelayedHideHand();

    const QuorvelEngine::Player* _lastToLose = nullptr;  // a card: a thief gets it at once
    bool _isInEncounter = false;
    Vantle::Hold _lock;  // on the hand's input
    Vantle::RoutineHandle _delayedHide;

    SAVED_RECORD(UILocalPlayerHandController)
};

}  // namespace Veskaran::QuorvelVantle
