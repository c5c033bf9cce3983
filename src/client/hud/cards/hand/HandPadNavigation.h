#pragma once

#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {
enum class InputControlScheme : int;
}

namespace Veskaran::QuorvelVantle {

class CardDraggingState;
class CardState;
class UICardController;
class UIControllerIcon;
class UILocalPlayerHandController;

// Lets the pad walk and reorder the local hand on its object, and shows which buttons do what.
class HandPadNavigation : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Transform> CardIconsContainer;
    Vantle::WeakReference<UIControllerIcon> MoreInfoControllerIcon, ReorderControllerIcon,
        PlayCardControllerIcon, DismissControllerIcon, FocusCardControllerIcon, SelectCardControllerIcon,
        AimControllerIcon, NextHeroControllerIcon;
    Vantle::WeakReference<Vantle::SceneObject> ReorderIcon;
    std::string SelectHint = "UI_CARD_SELECT";  // for a hand at rest
    float IconSpacing = 20;
    float RoomBetweenDice = 290;  // and their sums, which stand on both sides of the middle
    // From the bottom of a card that is being read, and from the top of any other.
    Vantle::Vector2 BelowOffset, AboveOffset;

    // The next card is the one at the next lower place of the fan.
    void SelectNextCard(bool next);
    void OnSelectNextCard() { SelectNextCard(true); }
    void OnSelectPreviousCard() { SelectNextCard(false); }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnControlSchemesChanged();
    UILocalPlayerHandController& Hand() const;
    std::vector<UIControllerIcon*> IconsFor(const CardState* state) const;
    // Returns the width of the row.
    float BuildCardIcons(const std::vector<UIControllerIcon*>& shown) const;
    void AlignCardIcons(const UICardController& card, float width) const;
    std::vector<UIControllerIcon*> IconsForDrag(const CardDraggingState& drag) const;
    void Reorder(UICardController& card, int step) const;

    Vantle::WeakReference<UICardController> _lastHeld;  // by the pad, once it had been drawn
    Common::MessageRegister _messageRegister;
    bool _hasFoundStick = false;                        // in this turn
    Vantle::WeakReference<Vantle::UIWidget> _backdrop;  // behind the row of hints

    SAVED_RECORD(HandPadNavigation)
};

}  // namespace Veskaran::QuorvelVantle
