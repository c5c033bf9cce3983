#pragma once

#include "client/hud/cards/UICardController.h"
#include "client/ui/UIShowHidePoseTransformTween.h"
#include "engine/Forward.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// The cards of one player's hand, in the fan on its object.
class UIHandController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UIShowHidePoseTransformTween> FullOffscreenTween;

    static bool IsHandheld();

    // In the order in which they came, which isn't the fan's. A copy, since what is done to one card may
    // change the hand.
    std::vector<UICardController*> CardControllers() const;
    UIFanLayout& FanLayout() const;
    // Null only while the hand is empty.
    UICardController* SelectedCardController() const;
    // A card of another hand selects the first.
    void SetSelectedCardController(UICardController* cardController) {
        _selectedCardController = cardController;
    }
    QuorvelVantle::CardLayer CardLayer() const { return _cardLayer; }
    void SetCardLayer(QuorvelVantle::CardLayer layer);

    UICardController* AddCard(QuorvelEngine::Card* card, bool backOnly);
    void AddCard(UICardController* cardController);
    // The widget is then the caller's. Null for a card that isn't here.
    UICardController* RemoveCard(const QuorvelEngine::Card* card);
    void ClearHand();
    // While it is held, the widgets of cards that the rules take stay in the hand.
    [[nodiscard]] Vantle::Hold KeepRemovedCards() { return _keepsRemovedCards.Take(); }

    // A card's neighbours in the fan, wrapping around; the card itself when it isn't in the fan.
    UICardController* GetNextCardController(UICardController* card) const {
        return GetOffsetCardController(card, 1);
    }
    UICardController* GetPreviousCardController(UICardController* card) const {
        return GetOffsetCardController(card, -1);
    }
    UICardController* GetOffsetCardController(UICardController* card, int offset) const;

    // On a touch screen, the first touch after a drag doesn't reach the board.
    void OnUICardControllerDragged(UICardController*) { _dismissal.Release(); }
    void OnUICardControllerDragEnd(UICardController*);

protected:
    void OnWake() override;

    // The player whose hand it is; may be null.
    virtual QuorvelEngine::Player* Owner() const = 0;
    virtual void StartCardBurning(QuorvelEngine::Creature* creature,
                                  QuorvelEngine::CardBurnContext context) = 0;
    virtual void CompleteCardBurning(QuorvelEngine::Creature* creature,
                                     QuorvelEngine::CardBurnContext context);

    bool IsOwners(const QuorvelEngine::Creature* creature) const;
    UICardController* FindCardController(const QuorvelEngine::Card* card) const;

    Common::MessageRegister _messageRegister;

private:
    void RemoveCardInternal(QuorvelEngine::Player* player, QuorvelEngine::Card* card);

    std::vector<Vantle::WeakReference<UICardController>> _cardControllers;
    Vantle::WeakReference<UICardController> _selectedCardController;
    QuorvelVantle::CardLayer _cardLayer = QuorvelVantle::CardLayer::World;
    Vantle::HoldCounter _keepsRemovedCards;
    Vantle::Hold _dismissal;

    SAVED_RECORD(UIHandController)
};

}  // namespace Veskaran::QuorvelVantle
