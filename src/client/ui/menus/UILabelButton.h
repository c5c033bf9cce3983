#pragma once

#include <string>

#include "client/ui/widgets/UILongPressIndicator.h"
#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIControllerSelectionItem;

// An entry of a menu.
class UILabelButton : public Vantle::SceneBehaviour, public ILongPressTarget {
public:
    // The entry's click, for a subscriber that has many entries.
    Common::WeakEvent<UILabelButton*> Chosen;

    Vantle::WeakReference<Vantle::UIText> Label;
    Vantle::WeakReference<Vantle::UIButton> Button;
    std::string TooltipStringTableId;
    int Id = 0;  // whatever the screen knows it by

    bool IsInteractive() const { return _isInteractive && !_isFolded; }
    void SetInteractive(bool isInteractive);
    // In a closed group the entry is out of reach, whatever its screen has said.
    void SetFolded(bool isFolded);
    void Refresh();
    // Back to the sizes that it had at the first call.
    void ResetScale();
    // Null for an entry that a gamepad can't select.
    UIControllerSelectionItem* SelectionItem() const;

protected:
    void OnWake() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void OnClicked() { Chosen.Raise(this); }

    float _fontSize = 0;
    Vantle::Vector3 _buttonScale;
    bool _isInteractive = true;
    bool _isFolded = false;

    SAVED_RECORD(UILabelButton)
};

}  // namespace Veskaran::QuorvelVantle
