#include "client/dice/DiceFlickArrow.h"

#include "stage/tween/UITweener.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(DiceFlickArrow, PS4RollDiceControllerIcon, PCRollDiceControllerIcon, _prompt, _button, _tweener)

void DiceFlickArrow::OnWake() {
    PS4RollDiceControllerIcon->SetActive(false);
    PCRollDiceControllerIcon->SetActive(false);
    _button->Clicked.Add(this, &DiceFlickArrow::OnRollClicked);
    SetVisible(_isVisible);
}

void DiceFlickArrow::SetVisible(bool isVisible) {
    _isVisible = isVisible;
    _prompt->SetActive(isVisible);
    if (isVisible && _tweener) _tweener->Restart();
}

}  // namespace Veskaran::QuorvelVantle
