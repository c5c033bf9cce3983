#pragma once

#include <functional>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// Stands between a panel's cards and its choice. On a touch screen a tap only selects a card, and the button
// makes the choice; elsewhere the button stays away and a click chooses at once.
class ChoiceConfirmation : public Vantle::SceneBehaviour {
public:
    void Open();
    void Close();
    void Offer(Vantle::SceneObject& card, std::function<void()> choose);
    // Fades the panel while the player, who has yet to choose, looks something up on the shelf or the board.
    // True for the board.
    bool GiveWay(Vantle::UIPanel& panel, bool isChoosing);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void OnConfirm();
    void Drop();

    Vantle::WeakReference<Vantle::UIButton> _button;
    Vantle::WeakReference<Vantle::SceneObject> _dim, _selectedCard;
    Vantle::Hold _look;
    std::function<void()> _delayedAction;

    SAVED_RECORD(ChoiceConfirmation)
};

// The confirmation of the rumours, whose cards also stand further apart under fingers.
class UIQuestRumoursPanelMobile : public ChoiceConfirmation {
public:
    float CardSpacingAdjustmentTablet = 15, CardSpacingAdjustmentPhone = 44;

protected:
    void OnWake() override;

    SAVED_RECORD(UIQuestRumoursPanelMobile)
};

// The confirmation of the King's declarations.
class UIKingsDecPrestigeLeaderPanelMobile : public ChoiceConfirmation {};

}  // namespace Veskaran::QuorvelVantle
