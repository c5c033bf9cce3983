#pragma once

#include "client/fx/TweenConfig.h"
#include "client/match/GameState.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class UICardController;

// Shows the local player a card that acts on their hero, and has the rules wait for each step. Pushed without
// any call, it shows the card that is about to be played on the hero.
class CardAffectingPlayerState : public GameState {
public:
    struct Message {
        struct Awake : Common::IMessage<Awake, void(CardAffectingPlayerState* state)> {};
        // The card is gone; the state finishes when the transaction is complete.
        struct StateFinished
            : Common::IMessage<StateFinished, void(QuorvelEngine::TransactionPtr transaction)> {};
    };

    float ShowSeconds = 1;
    TweenConfig FlightConfig{0.5f, Vantle::EaseType::QuintInOut};
    // The states that show what a card takes away. Without one, the card just burns.
    Vantle::Prefab VisualizeCardsStolenFromShelfStatePrefab, VisualizeCardsStolenFromHandStatePrefab,
        VisualizeCardsLostFromShelfStatePrefab, VisualizeSpiritStoneStolenStatePrefab;

    GameStateModes Modes() const override {
        return {.HeroShelfMode = Allow,
                .ChatMode = Disable,
                .AllowWorldToolTips = true,
                .IsInterruptible = _isEquipped};
    }

    // After a failed peril: takes over the widget from the peril's screen. The portrait may be null.
    void PrepareToApplyPerilEffect(UICardController& perilCard, const Vantle::UISprite* ownerPortrait);
    void ForceEquipCard(QuorvelEngine::Card* card, int slotIndex, QuorvelEngine::ForceEquipCardSource source,
                        QuorvelEngine::TransactionPtr onCompleteTransaction);
    void FickleCardUnequipped(QuorvelEngine::Card* card, int slotIndex,
                              QuorvelEngine::TransactionPtr unequipTransaction);
    // A card that a rival has played before leads the hero astray now. What waits for him there waits until
    // it can be read whose it was.
    void ShowWhoMisled(const QuorvelEngine::StatusEffect& effect);
    // Burns the card, and finishes.
    void PlayConsumeEffect();
    void FinishState() override;

protected:
    void OnWake() override;

private:
    void OnPrepareToApplyEffect(QuorvelEngine::PlayedCardData* playedCardData,
                                QuorvelEngine::TransactionPtr transaction);
    void OnApplyEffect(QuorvelEngine::PlayedCardData* playedCardData,
                       QuorvelEngine::TransactionPtr transaction);
    void OnMoveEnd(QuorvelEngine::Creature* mover, QuorvelEngine::TransactionPtr transaction);
    Vantle::Prefab VisualizationOf(const QuorvelEngine::PlayedCardData& playedCardData) const;

    void TakeCameraAndInput();
    Vantle::Routine PlayCardVisualization(Vantle::Tween arrival);
    Vantle::Routine ShowBeforeEffect(Vantle::Tween arrival, float secondsToRead);
    Vantle::Routine Consume(float delay);
    Vantle::Routine OpenShelf();
    Vantle::Routine Equip(QuorvelEngine::CardAction kind, int slotIndex);
    Vantle::Routine Leave(QuorvelEngine::Card* card, int slotIndex);

    Vantle::WeakReference<UICardController> _uiCard;
    bool _isShelfOpen = false, _isConsuming = false;
    bool _isEquipped = false;  // so the rules have gone on, maybe to a fight, while the card comes to rest
    QuorvelEngine::HeldTransaction _prepareToApplyEffectTransaction, _completeVisualizationTransaction;

    SAVED_RECORD(CardAffectingPlayerState)
};

}  // namespace Veskaran::QuorvelVantle
