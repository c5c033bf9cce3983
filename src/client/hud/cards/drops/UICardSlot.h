#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/cards/drops/DropContainer.h"
#include "client/input/CursorShapes.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// One place for an item or a follower on the hero shelf. It asks the rules to equip what is dropped on it,
// and holds the widget that the shelf then gives it.
class UICardSlot : public DropContainer, public ICursorTarget {
public:
    struct Message {
        struct StartEquipCard : Common::IMessage<StartEquipCard, void(QuorvelEngine::Card* card)> {};
        // Follows every start, also of a card that is cleared on its way. The slot completes the transaction
        // afterwards, unless a listener has.
        struct EndEquipCard
            : Common::IMessage<EndEquipCard,
                               void(QuorvelEngine::Card* card, QuorvelEngine::TransactionPtr transaction)> {};
    };

    // Drag: a card for the slot is held over it. Notify: such a card is being dragged anywhere.
    INNER_ENUM(HighlightTypeFlag, int, Drag = 1, Notify = 2)

    int Index = 0;
    QuorvelEngine::CardAction DroppableType = QuorvelEngine::CardAction::Equip;
    float CardScale = 0.5f;
    Vantle::Vector3 CardQueueOffset;  // where a card waits while the one that it replaces burns
    float CardMoveTime = 0.3f, CardScaleUpTime = 0.3f, DropDelayTime = 1, CardDropTime = 0.3f,
          EndDropDelayTime = 0.3f;
    float CardBurnDurationModifier = 0.5f;
    float HoldToReplaceTime = 3;
    Vantle::WeakReference<ParticleSystemController> CardDroppedParticle;

    std::optional<CursorType> CursorShape(const CursorDrag& drag) const override;
    UICardController* UICard() const;
    // Whether the slot has no card, and none is on its way. While others fight, a card that was dropped here
    // comes only afterwards.
    bool IsFree() const;
    // Only the local hero's card flies in, and only then is the transaction taken. It may be null.
    void GiveUICard(UICardController* uiCard, QuorvelEngine::TransactionPtr onCompleteTransaction,
                    bool animate);
    // The widget is then the caller's.
    UICardController* TakeUICard();
    void GiveCardToHandController();
    void ClearUICard(bool animate);
    bool IsFlyingIn() const { return _flyingCard != nullptr; }

    void SetHighlightFlag(HighlightTypeFlag flag) { UpdateHighlights(_activeHighlightFlags | int(flag)); }
    void ClearHighlightFlag(HighlightTypeFlag flag) { UpdateHighlights(_activeHighlightFlags & ~int(flag)); }
    int GetParentPanelDepth() const;

    // The shelf tells its slots.
    void OnShelfOpenBegin();
    void OnShelfCloseEnd();

    bool CanDrop(UICardController& item) override;
    bool DropRequiresConfirmation(UICardController&) const override { return true; }
    void OnDragEnter(UICardController& item) override;
    void OnDragExit(UICardController& item) override;
    void DropItem(UICardController& item) override;

protected:
    void OnDisable() override;

private:
    Vantle::Routine FlyIn();
    void PlaceCard();
    void GiveUICardComplete();
    void CleanUpBurningCards();
    void UpdateHighlights(int flags);
    void SetToolTipEnabled(bool isEnabled);
    UICardSlot& Receiver();
    void OfferReplacement(UICardController& item);

    FMODAudioEvent _dropAudio;
    Vantle::WeakReference<Vantle::UITweener> _dragHighlight, _notifyHighlight;
    Vantle::WeakReference<Vantle::SceneBehaviour> _toolTipController;  // of an empty slot

    Vantle::WeakReference<UICardController> _uiCard, _awaitedCard;
    QuorvelEngine::Card* _flyingCard = nullptr;
    Vantle::RoutineHandle _addCardCoroutine;
    QuorvelEngine::HeldTransaction _onCompleteTransaction;
    int _activeHighlightFlags = 0;
    bool _replaces = false;  // the card above has been held there for long enough
    Vantle::RoutineHandle _offer;
    std::vector<Vantle::WeakReference<UICardController>> _burningCardList;

    SAVED_RECORD(UICardSlot)
};

}  // namespace Veskaran::QuorvelVantle
